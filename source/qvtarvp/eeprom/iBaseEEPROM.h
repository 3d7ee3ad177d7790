// Access to the bytes of a board's EEPROM. The object keeps an image of them, which cached writes change and
// flushCache writes back:
//
//     eeprom.beginWriteAccess(status);
//     eeprom.writeCachedBytes(address, sizeof value, &value, status);
//     eeprom.flushCache(status);
//     merged(status, [&](tStatus2& scratch) { eeprom.endAccess(scratch); });
//
// Access that was opened must always be ended. Tasks may run meanwhile. On an error status nothing happens.
// Calls that would leave the EEPROM do nothing and report -50010 when reading, -50013 when writing.
#pragma once

#include "platform/qvbrqp/tObject.h"
#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJP100 {
// The EEPROM holds values with the most significant byte first.
enum tEEPROMByteOrder : u32 {
    kReverseBytes = 0, // between the order of the EEPROM and that of the processor
    kKeepBytes = 1,
};

class iBaseEEPROM {
public:
    QV_CLASS_ID(iBaseEEPROM)
    virtual ~iBaseEEPROM() = default;

    // Straight from and to the chip.
    virtual void readBytes(u32 address, u32 count, void* buffer, tStatus2& status,
                           u32 byteOrder = kReverseBytes) = 0;
    virtual void writeBytes(u32 address, u32 count, const void* data, tStatus2& status,
                            u32 byteOrder = kReverseBytes) = 0;

    virtual void readCachedBytes(u32 address, u32 count, void* buffer, tStatus2& status,
                                 u32 byteOrder = kReverseBytes) = 0;
    virtual void writeCachedBytes(u32 address, u32 count, const void* data, tStatus2& status,
                                  u32 byteOrder = kReverseBytes) = 0;
    virtual void loadCache(tStatus2& status) = 0;  // drops the cached writes; needs read access
    virtual void flushCache(tStatus2& status) = 0; // needs write access

    virtual void beginReadAccess(tStatus2& status) = 0;
    virtual void beginWriteAccess(tStatus2& status) = 0; // also after beginReadAccess
    virtual void endAccess(tStatus2& status) = 0;
};
}
