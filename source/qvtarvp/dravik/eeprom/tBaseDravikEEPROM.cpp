/*
 * Copies bytes between a caller's buffer and the image in memory, without touching the chip;
 * written bytes are marked for a later flush.
 */
#include "source/qvtarvp/dravik/eeprom/tBaseDravikEEPROM.h"

namespace nQVUJP100 {
void tBaseDravikEEPROM::readCachedBytes(u32 address, u32 count, void* buffer, tStatus2& status, u32 byteOrder)
{
    if (!isInside(address, count)) reportCode(&status.code, -50010);
    if (status.code < 0) return;
    u8* bytes = static_cast<u8*>(buffer);
    // In reverse order with a count of 4, the byte at `address` lands in bytes[3].
    for (u32 i = 0; i < count; ++i) bytes[inBuffer(i, count, byteOrder)] = image[address + i];
}

void tBaseDravikEEPROM::writeCachedBytes(u32 address, u32 count, const void* data, tStatus2& status,
                                         u32 byteOrder)
{
    if (!isInside(address, count)) reportCode(&status.code, -50013);
    if (status.code < 0) return;
    const u8* bytes = static_cast<const u8*>(data);
    for (u32 i = 0; i < count; ++i) {
        image[address + i] = bytes[inBuffer(i, count, byteOrder)];
        // Marked even if the value is the same.
        changedAddresses[address + i] = true;
    }
}
}
