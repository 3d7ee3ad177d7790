// The one road from a double to an integer: it saturates at the bounds of the type, and NaN becomes 0, where
// a plain cast would be undefined and its result programmed as a divisor or a code.
#pragma once

#include "platform/crt/types.h"

#include <cmath>
#include <limits>

template <class Integer> Integer saturated(double value)
{
    using tLimits = std::numeric_limits<Integer>;
    if (std::isnan(value)) return 0;
    if (value <= static_cast<double>(tLimits::min())) return tLimits::min();
    if (value >= static_cast<double>(tLimits::max())) return tLimits::max();
    return static_cast<Integer>(value);
}

// Values this close below (or above) a whole number count as that number.
inline constexpr double kWholeNumberTolerance = 1e-7;

inline u32 floorToU32(double value)
{
    return saturated<u32>(std::floor(value));
}
inline u32 floorToU32WithTolerance(double value)
{
    return floorToU32(value + kWholeNumberTolerance);
}
inline u32 ceilToU32(double value)
{
    return saturated<u32>(std::ceil(value));
}
inline u32 ceilToU32WithTolerance(double value)
{
    return ceilToU32(value - kWholeNumberTolerance);
}
inline u32 roundToU32(double value)
{
    return saturated<u32>(std::round(value));
}
