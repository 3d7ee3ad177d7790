#include "platform/qvvoskp/iControlParameterBlock.h"

#include <cstring>

namespace nQVDOSK100 {
namespace {
constexpr i32 kWarning = 88800;
constexpr i32 kError = -50150;
}

template <class T> T iControlParameterBlock::get(i32& code, i32 pastEnd)
{
    T value = 0;
    if (code < 0) return value;
    if (size - readPosition < sizeof value) {
        code = mergeStatusCode(code, pastEnd);
        return value;
    }
    std::memcpy(&value, buffer + readPosition, sizeof value);
    readPosition += sizeof value;
    return value;
}

template <class T> void iControlParameterBlock::put(T value, i32& code, i32 pastEnd)
{
    if (code < 0) return;
    if (size - writePosition < sizeof value) {
        code = mergeStatusCode(code, pastEnd);
        return;
    }
    std::memcpy(buffer + writePosition, &value, sizeof value);
    writePosition += sizeof value;
}

// A text is its length in units, then the units. One that does not fit whole is not touched.
template <class Text> Text iControlParameterBlock::getText(i32& code, i32 pastEnd)
{
    Text text;
    if (code < 0) return text;
    const u32 start = readPosition;
    i32 ended = 0;
    const u64 length = get<u32>(ended, pastEnd);
    const u64 bytes = length * sizeof(typename Text::value_type);
    if (ended || size - readPosition < bytes) {
        readPosition = start;
        code = mergeStatusCode(code, pastEnd);
        return text;
    }
    if (bytes && allocating(code, [&] { text.resize(length); }))
        std::memcpy(text.data(), buffer + readPosition, bytes);
    readPosition += static_cast<u32>(bytes);
    return text;
}

template <class Text> void iControlParameterBlock::putText(const Text& text, i32& code, i32 pastEnd)
{
    if (code < 0) return;
    const u64 bytes = u64{text.size()} * sizeof(typename Text::value_type);
    if (size - writePosition < sizeof(u32) + bytes) {
        code = mergeStatusCode(code, pastEnd);
        return;
    }
    put(static_cast<u32>(text.size()), code, pastEnd);
    if (bytes) std::memcpy(buffer + writePosition, text.data(), bytes);
    writePosition += static_cast<u32>(bytes);
}

u32 iControlParameterBlock::getSize() const
{
    return size;
}
u8* iControlParameterBlock::getBufferPtr()
{
    return buffer;
}

// clang-format off
u8     iControlParameterBlock::readU8(tStatus2& status)     { return get<u8>(status.code, kWarning); }
u16    iControlParameterBlock::readU16(tStatus2& status)    { return get<u16>(status.code, kWarning); }
u32    iControlParameterBlock::readU32(tStatus2& status)    { return get<u32>(status.code, kWarning); }
i32    iControlParameterBlock::readI32(tStatus2& status)    { return get<i32>(status.code, kWarning); }
u64    iControlParameterBlock::readU64(tStatus2& status)    { return get<u64>(status.code, kWarning); }
double iControlParameterBlock::readDouble(tStatus2& status) { return get<double>(status.code, kWarning); }
std::u16string iControlParameterBlock::readWString(tStatus2& status) { return getText<std::u16string>(status.code, kWarning); }

void iControlParameterBlock::writeU8(u8 value, tStatus2& status)         { put(value, status.code, kWarning); }
void iControlParameterBlock::writeU16(u16 value, tStatus2& status)       { put(value, status.code, kWarning); }
void iControlParameterBlock::writeU32(u32 value, tStatus2& status)       { put(value, status.code, kWarning); }
void iControlParameterBlock::writeI32(i32 value, tStatus2& status)       { put(value, status.code, kWarning); }
void iControlParameterBlock::writeU64(u64 value, tStatus2& status)       { put(value, status.code, kWarning); }
void iControlParameterBlock::writeDouble(double value, tStatus2& status) { put(value, status.code, kWarning); }
void iControlParameterBlock::writeWString(const std::u16string& text, tStatus2& status) { putText(text, status.code, kWarning); }

std::string iControlParameterBlock::tReader::readString(i32& code) { return block.getText<std::string>(code, kError); }
i16 iControlParameterBlock::tReader::readI16(i32& code) { return block.get<i16>(code, kError); }
u16 iControlParameterBlock::tReader::readU16(i32& code) { return block.get<u16>(code, kError); }
i32 iControlParameterBlock::tReader::readI32(i32& code) { return block.get<i32>(code, kError); }
u32 iControlParameterBlock::tReader::readU32(i32& code) { return block.get<u32>(code, kError); }
u64 iControlParameterBlock::tReader::readU64(i32& code) { return block.get<u64>(code, kError); }

void iControlParameterBlock::tWriter::writeString(const std::string& text, i32& code) { block.putText(text, code, kError); }
void iControlParameterBlock::tWriter::writeI16(i16 value, i32& code) { block.put(value, code, kError); }
void iControlParameterBlock::tWriter::writeU16(u16 value, i32& code) { block.put(value, code, kError); }
void iControlParameterBlock::tWriter::writeI32(i32 value, i32& code) { block.put(value, code, kError); }
void iControlParameterBlock::tWriter::writeU32(u32 value, i32& code) { block.put(value, code, kError); }
void iControlParameterBlock::tWriter::writeU64(u64 value, i32& code) { block.put(value, code, kError); }
// clang-format on

tFixedSizeControlParameterBlock::tFixedSizeControlParameterBlock(u32 wanted)
{
    if (wanted > few.size()) many.reset(new (std::nothrow) u8[wanted]());
    buffer = wanted > few.size() ? many.get() : few.data();
    size = buffer ? wanted : 0;
}

tFixedSizeControlParameterBlock::tFixedSizeControlParameterBlock(void* given, u32 length)
{
    buffer = static_cast<u8*>(given);
    size = given ? length : 0;
}
}
