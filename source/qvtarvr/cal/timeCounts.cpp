/*
 * Converts between times, kept as 128-bit seconds with 64 fraction bits, and whole counts of a
 * unit. Both directions take the unit's factors from one table, so a new unit needs a row there
 * beside its number in tCountUnit. toCount rounds as the caller asks, while fromCount cuts off
 * what is finer than one tick. A status that has already failed keeps its code.
 */
#include "source/qvtarvr/cal/timeCounts.h"

#include <algorithm>
#include <limits>

namespace nQVUJR100 {
namespace {
struct tUnitFactor {
    u32 unit;
    i64 perSecond;   // of the finer units
    i64 seconds = 1; // of the coarser ones
};
// No row has both factors above 1, so a product that overflows in toCount is not divided
// afterwards.
constexpr tUnitFactor kUnits[] = {
    {kCountAttoseconds, 1'000'000'000'000'000'000},
    {kCountFemtoseconds, 1'000'000'000'000'000},
    {kCountPicoseconds, 1'000'000'000'000},
    {kCountNanoseconds, 1'000'000'000},
    {kCount100Nanoseconds, 10'000'000},
    {kCountMicroseconds, 1'000'000},
    {kCountMilliseconds, 1000},
    {kCountSeconds, 1},
    {kCountMinutes, 1, 60},
    {kCountHours, 1, 3600},
    {kCountDays, 1, 86400},
};
constexpr i32 kUnknown = -50003, kOutOfRange = -50175;

const tUnitFactor* findUnit(u32 unit, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    const auto* found = std::ranges::find(kUnits, unit, &tUnitFactor::unit);
    if (found != std::end(kUnits)) return found;
    status.code = kUnknown;
    return nullptr;
}

// The whole part of a fixed-point number, and whether the fraction takes it one further.
bool roundsUp(i128 whole, u64 fraction, bool isNegative, u32 rounding, tStatus2& status)
{
    constexpr u64 kHalf = u64{1} << 63;
    switch (rounding) {
    // 2.5 stays 2 and 3.5 becomes 4; -1.5 arrives as the even -2 and stays there.
    case kHalfToEven: return fraction > kHalf || (fraction == kHalf && (whole & 1) != 0);
    // The whole part is already rounded down, so -1.5 arrives as -2 and must go up to -1.
    case kTowardZero: return isNegative && fraction != 0;
    case kUpwards: return fraction != 0;
    case kDownwards: return false;
    default: status.code = kUnknown; return false;
    }
}
}

i64 toCount(const tSSTimeAbsolute& time, u32 unit, u32 rounding, tStatus2& status)
{
    const tUnitFactor* factor = findUnit(unit, status);
    if (!factor) return 0;
    i128 scaled = 0;
    const bool isTooLarge = __builtin_mul_overflow(time.ticks, i128{factor->perSecond}, &scaled);
    scaled /= factor->seconds;
    i128 count = scaled >> 64; // downwards
    if (roundsUp(count, static_cast<u64>(scaled), scaled < 0, rounding, status)) ++count;
    // The sum is done in 128 bits, so a count rounded up to 2^63 is still caught here. An unknown
    // rounding keeps its own error.
    if (status.code >= 0 && (isTooLarge || count != static_cast<i64>(count))) status.code = kOutOfRange;
    return status.code < 0 ? 0 : static_cast<i64>(count);
}

tSSTimeAbsolute fromCount(i64 count, u32 unit, tStatus2& status)
{
    tSSTimeAbsolute time;
    const tUnitFactor* factor = findUnit(unit, status);
    if (!factor) return time;
    // 1 ms is cut to slightly less than 1 ms: toCount gives 1 again with kHalfToEven, but 0 with
    // kTowardZero.
    const i128 seconds = static_cast<i128>(static_cast<u128>(count) << 64) / factor->perSecond;
    time.ticks =
        static_cast<i128>(static_cast<u128>(seconds) * static_cast<u64>(factor->seconds)); // may wrap
    return time;
}
}
