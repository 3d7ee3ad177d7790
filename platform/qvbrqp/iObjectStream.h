// Streams that carry settings: fixed-width little-endian values without type marks.
#pragma once

#include "platform/crt/types.h"

#include <string>

namespace nQVBRQ100 {
// Nothing in the stream tells a value's type or width, so each write needs its counterpart in a
// reader, in the same order.
class iObjectWriter {
public:
    virtual ~iObjectWriter() = default;
    virtual void writeString(const std::string& value, i32& code) = 0;
    virtual void writeI16(i16 value, i32& code) = 0;
    virtual void writeU16(u16 value, i32& code) = 0;
    virtual void writeI32(i32 value, i32& code) = 0;
    virtual void writeU32(u32 value, i32& code) = 0;
    virtual void writeU64(u64 value, i32& code) = 0;
};
// Reading a U32 where a U16 was written would take two bytes of the next value and shift all that
// follow.
class iObjectReader {
public:
    virtual ~iObjectReader() = default;
    virtual std::string readString(i32& code) = 0;
    virtual i16 readI16(i32& code) = 0;
    virtual u16 readU16(i32& code) = 0;
    virtual i32 readI32(i32& code) = 0;
    virtual u32 readU32(i32& code) = 0;
    virtual u64 readU64(i32& code) = 0;
};
}
