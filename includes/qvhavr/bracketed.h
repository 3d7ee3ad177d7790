// Runs steps between two that belong together:
//
//     bracketed(status, [&](tStatus2& scratch) { eeprom.beginReadAccess(scratch); },
//               [&](tStatus2& scratch) { eeprom.endAccess(scratch); },
//               [&] { eeprom.readBytes(address, buffer, count, status); });
//
// On an error status nothing happens. Otherwise the closing one always comes, also when the opening one has
// failed half way, or memory has run out in the steps; the first error stays.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

template <class Open, class Close, class Steps>
void bracketed(tStatus2& status, Open&& open, Close&& close, Steps&& steps)
{
    if (status.code < 0) return;
    allocating(status.code, [&] {
        open(status);
        if (status.code >= 0) steps();
    });
    merged(status, close);
}
