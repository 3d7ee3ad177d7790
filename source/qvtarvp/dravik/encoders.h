// From values of the configuration to the codes that the chip's fields take. A value that a field must not
// receive becomes a harmless code.
#pragma once

#include "platform/crt/types.h"

namespace nQVUJP100 {
// The sources of a five-bit selector: all 32 but those listed. The others give `otherwise`.
template <u32... refused> constexpr u32 selectorCode(u32 value, u32 otherwise)
{
    return value < 32 && ((value != refused) && ...) ? value : otherwise;
}
template <u32 count> constexpr u32 tableCode(const u32 (&codes)[count], u32 value, u32 otherwise)
{
    return value < count ? codes[value] : otherwise;
}

// clang-format off
constexpr u32 encodeStartSelect(u32 value)        { return selectorCode<>(value, 0); }
constexpr u32 encodeTimebaseDivisor(u32 value)    { return selectorCode<28, 29>(value, 0); }
constexpr u32 encodeTimebaseDivisorAlt(u32 value) { return selectorCode<18, 19, 28, 29>(value, 0); }
constexpr u32 encodeAOSourceSelect(u32 value)     { return selectorCode<18, 28, 29>(value, 0); }
constexpr u32 encodeConvertSelect(u32 value)      { return selectorCode<0, 18, 28>(value, 28); }

constexpr u32 encodeTwoBitCode(u32 value) { return value < 4 ? value : 0; }
constexpr u32 isNonZeroOne(u32 value)     { return value == 1; }
constexpr u32 isPolarityActive(u32 value) { return value == 1 || value == 2; }
// clang-format on

// The analog trigger's source and mode.
constexpr u32 encodeAnalogTriggerValue2(u32 source)
{
    return tableCode({1, 0, 1, 2}, source, 1);
}
constexpr u32 encodeAnalogTriggerValue3(u32 mode)
{
    return tableCode({0, 1, 2, 4, 6}, mode, 0);
}

constexpr u32 encodePLLReferenceSelect(u32 reference)
{
    return tableCode({11, 11, 12, 13, 14, 15, 16, 17, 27, 20, 29}, reference, 11);
}
}
