// Points in time and intervals in 128-bit fixed point.
#pragma once

#include "platform/crt/types.h"

#include <compare>

__extension__ typedef __int128 i128;
__extension__ typedef unsigned __int128 u128;

struct tSSTimeAbsolute {
    i128 ticks = 0; // units of 2^-64 s, two's complement
    tSSTimeAbsolute() = default;
    explicit tSSTimeAbsolute(i32 seconds) : ticks(static_cast<i128>(seconds) << 64) {}
    explicit tSSTimeAbsolute(double seconds); // not finite or out of range: 0
    u32 getWord(u32 index) const { return static_cast<u32>(ticks >> (32 * index)); } // 0 = least significant
    void setWord(u32 index, u32 value);
    tSSTimeAbsolute& operator+=(const tSSTimeAbsolute& other)
    {
        ticks = static_cast<i128>(static_cast<u128>(ticks) + static_cast<u128>(other.ticks)); // may wrap
        return *this;
    }
    tSSTimeAbsolute operator*(u32 count) const; // interval x samples
    auto operator<=>(const tSSTimeAbsolute&) const = default;
};
struct tVUNSysInfo {
    static tSSTimeAbsolute getTime(i32* status); // 1 700 000 000 s + the clock; zero time on an error
};
