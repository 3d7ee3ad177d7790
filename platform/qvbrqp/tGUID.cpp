#include "platform/qvbrqp/tGUID.h"

#include "platform/qvbrqp/iObjectStream.h"

#include <cstdio>

namespace nQVBRQ100 {
// The first three groups are numbers, so they print with their most significant byte first; the rest are
// bytes in memory order.
std::string tGUID::toString() const
{
    const auto byte = [this](u32 index) { return words[index / 4] >> (8 * (index % 4)) & 0xFF; };
    char text[37];
    std::snprintf(text, sizeof text, "%08x-%04x-%04x-%02x%02x-%02x%02x%02x%02x%02x%02x", words[0],
                  words[1] & 0xFFFF, words[1] >> 16, byte(8), byte(9), byte(10), byte(11), byte(12), byte(13),
                  byte(14), byte(15));
    return text;
}

void tGUID::writeExternal(iObjectWriter& writer, i32& code) const
{
    for (u32 word : words) writer.writeU32(word, code);
}

void tGUID::readExternal(iObjectReader& reader, i32& code)
{
    if (code < 0) return;
    for (u32& word : words) word = reader.readU32(code);
}
}
