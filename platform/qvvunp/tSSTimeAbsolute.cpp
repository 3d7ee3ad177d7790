/*
 * Converts seconds, 32-bit words and the simulated clock to and from 2^-64 s ticks, working
 * unsigned where signed arithmetic could overflow.
 */
#include "platform/qvvunp/tSSTimeAbsolute.h"

#include "platform/qvkwalp/statusCode.h"
#include "platform/qvvunp/time.h"

#include <cmath>

tSSTimeAbsolute::tSSTimeAbsolute(double seconds)
{
    if (std::abs(seconds) < 0x1p63) ticks = static_cast<i128>(std::ldexp(seconds, 64)); // false for a NaN too
}

void tSSTimeAbsolute::setWord(u32 index, u32 value)
{
    const u32 shift = 32 * index;
    // Index must be 0 to 3. Index 1 clears bits 32 to 63 and leaves the other words alone.
    ticks =
        static_cast<i128>((static_cast<u128>(ticks) & ~(u128{0xFFFFFFFF} << shift)) | u128{value} << shift);
}

tSSTimeAbsolute tSSTimeAbsolute::operator*(u32 count) const
{
    tSSTimeAbsolute product;
    product.ticks = static_cast<i128>(static_cast<u128>(ticks) * count);
    return product;
}

tSSTimeAbsolute tVUNSysInfo::getTime(i32* status)
{
    constexpr i32 kStart = 1'700'000'000; // never 0, which means "no time"
    if (hasFailed(status)) return {};
    tSSTimeAbsolute time(kStart);
    // Shifting before dividing keeps the fraction: 500,000,000 ns become 2^63 ticks, half a
    // second.
    time.ticks += static_cast<i128>((u128{tTimerTimebase::getCount()} << 64) / 1'000'000'000);
    return time;
}
