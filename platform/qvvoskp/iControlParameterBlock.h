// Parameter blocks of control codes: packed little-endian values.
#pragma once

#include "platform/qvvoskp/names.h"

namespace nQVDOSK100 {
class iControlParameterBlock { // one concrete class: nobody else implements it
public:
    u32 getSize() const; // bytes
    u8* getBufferPtr();
    u8 readU8(tStatus2&);
    u16 readU16(tStatus2&);
    u32 readU32(tStatus2&);
    i32 readI32(tStatus2&);
    u64 readU64(tStatus2&);
    double readDouble(tStatus2&);
    std::u16string readWString(tStatus2&);
    void writeU8(u8, tStatus2&);
    void writeU16(u16, tStatus2&);
    void writeU32(u32, tStatus2&);
    void writeI32(i32, tStatus2&);
    void writeU64(u64, tStatus2&);
    void writeDouble(double, tStatus2&);
    void writeWString(const std::u16string&, tStatus2&);
    iObjectReader& getObjectReader();
    iObjectWriter& getObjectWriter();
};
class tFixedSizeControlParameterBlock : public iControlParameterBlock {
public:
    explicit tFixedSizeControlParameterBlock(u32 size);      // own bytes, all 0
    tFixedSizeControlParameterBlock(void* buffer, u32 size); // over the caller's buffer
};
}
