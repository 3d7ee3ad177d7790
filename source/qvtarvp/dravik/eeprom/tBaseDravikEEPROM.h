// The image of a board's EEPROM, and the cached access to it.
#pragma once

#include "source/qvtarvp/eeprom/iBaseEEPROM.h"

#include <vector>

namespace nQVUJP100 {
class tBaseDravikEEPROM : public iBaseEEPROM {
public:
    void readCachedBytes(u32 address, u32 count, void* buffer, tStatus2& status, u32 byteOrder) override;
    void writeCachedBytes(u32 address, u32 count, const void* data, tStatus2& status, u32 byteOrder) override;

protected:
    bool isInside(u32 address, u32 count) const
    {
        return address < image.size() && count <= image.size() - address;
    }

    // Where the byte at a place in the EEPROM stands in the caller's buffer.
    static u32 inBuffer(u32 index, u32 count, u32 byteOrder)
    {
        return byteOrder == kReverseBytes ? count - 1 - index : index;
    }

    std::vector<u8> image;
    std::vector<bool> changedAddresses; // bytes of the image that the chip does not have yet
};
}
