/*
 * Turns a packed version into text: 0x14508003 gives 20.5.0b3.
 */
#include "platform/qvvunp/tSSVersion.h"

#include <cstdio>

void tSSVersion::toString(char (&text)[16]) const
{
    // The longest result, 255.15.15f16383, just fills the 16 bytes with its terminator.
    std::snprintf(text, sizeof text, "%u.%u.%u%c%u", packed >> 24, packed >> 20 & 0xF, packed >> 16 & 0xF,
                  "dabf"[packed >> 14 & 3], packed & 0x3FFF);
}
