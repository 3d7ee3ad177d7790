// Arguments and results of control codes, one call each:
//
//     u32 index, value;
//     if (!readArgs(in, status, index, value)) return;
//     ...
//     writeResults(out, status, answer);
//
// -50004 without a block, -50150 when it is too short. Pointers to interfaces take 8 bytes. requireBlock asks
// for a block that is used later, or as a whole.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvvoskp/iControlParameterBlock.h"

#include <type_traits>

namespace nParameterBlock {
inline constexpr tErrorSource kSource{"source/qvtarvr/tParameterBlockValidateHelper"};

inline void readValue(iControlParameterBlock& block, double& value, tStatus2& status)
{
    value = block.readDouble(status);
}
inline void readValue(iControlParameterBlock& block, std::u16string& text, tStatus2& status)
{
    text = block.readWString(status);
}
template <class T> void readValue(iControlParameterBlock& block, T& value, tStatus2& status)
{
    if constexpr (std::is_pointer_v<T>)
        value = reinterpret_cast<T>(block.readU64(status));
    else if constexpr (sizeof(T) == 8)
        value = static_cast<T>(block.readU64(status));
    else if constexpr (sizeof(T) == 4)
        value = static_cast<T>(block.readU32(status));
    else if constexpr (sizeof(T) == 2)
        value = static_cast<T>(block.readU16(status));
    else
        value = static_cast<T>(block.readU8(status));
}

inline void writeValue(iControlParameterBlock& block, double value, tStatus2& status)
{
    block.writeDouble(value, status);
}
inline void writeValue(iControlParameterBlock& block, const std::u16string& text, tStatus2& status)
{
    block.writeWString(text, status);
}
template <class T> void writeValue(iControlParameterBlock& block, T value, tStatus2& status)
{
    if constexpr (std::is_pointer_v<T>)
        block.writeU64(reinterpret_cast<u64>(value), status);
    else if constexpr (sizeof(T) == 8)
        block.writeU64(static_cast<u64>(value), status);
    else if constexpr (sizeof(T) == 4)
        block.writeU32(static_cast<u32>(value), status);
    else if constexpr (sizeof(T) == 2)
        block.writeU16(static_cast<u16>(value), status);
    else
        block.writeU8(static_cast<u8>(value), status);
}

inline bool requireBlock(iControlParameterBlock* block, tStatus2& status)
{
    if (status.code >= 0 && !block) kSource.report(status, -50004, 29);
    return status.code >= 0;
}

template <class F> bool useBlock(iControlParameterBlock* block, tStatus2& status, F&& work)
{
    constexpr i32 kPastEnd = 88800;
    if (!requireBlock(block, status)) return false;
    tStatus2 blockStatus;
    work(*block, blockStatus);
    if (blockStatus.code < 0)
        status.merge(blockStatus);
    else if (blockStatus.code == kPastEnd)
        kSource.report(status, -50150, 47);
    return status.code >= 0;
}
}
using nParameterBlock::requireBlock;

template <class... T> bool readArgs(iControlParameterBlock* in, tStatus2& status, T&... values)
{
    return nParameterBlock::useBlock(in, status, [&](iControlParameterBlock& block, tStatus2& blockStatus) {
        (nParameterBlock::readValue(block, values, blockStatus), ...);
    });
}
template <class... T> bool writeResults(iControlParameterBlock* out, tStatus2& status, T... values)
{
    return nParameterBlock::useBlock(out, status, [&](iControlParameterBlock& block, tStatus2& blockStatus) {
        (nParameterBlock::writeValue(block, values, blockStatus), ...);
    });
}
