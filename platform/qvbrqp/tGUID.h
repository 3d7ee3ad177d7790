// Identifier of devices and classes: 16 bytes as four little-endian words.
#pragma once

#include "platform/crt/types.h"

#include <string>

namespace nQVBRQ100 {
class iObjectWriter;
class iObjectReader;
struct tGUID {
    u32 words[4] = {0, 0, 0, 0};
    bool operator==(const tGUID&) const = default;
    std::string toString() const; // 01234567-89ab-cdef-0123-456789abcdef
    void writeExternal(iObjectWriter& writer, i32& code) const;
    void readExternal(iObjectReader& reader, i32& code);
};
}
using nQVBRQ100::tGUID, nQVBRQ100::iObjectReader, nQVBRQ100::iObjectWriter;
