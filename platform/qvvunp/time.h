// Time units, timebases and waits.
#pragma once

#include "platform/crt/types.h"

enum tTimeUnit : u32 { kNanoseconds = 1, kMicroseconds = 2, kMilliseconds = 3, kSeconds = 4 };
struct tTimerUtility {
    static u64 convert(u64 value, u32 fromUnit, u32 toUnit, i32* status);
};

struct tTimerTimebase {
    static constexpr u64 kResolution = 1; // one count = 1 ns
    static constexpr u32 kResolutionUnit = kNanoseconds;
    static u64 getCount(); // moves the clock by 1 µs
};
using tTimerTimebaseEfficient = tTimerTimebase; // on a simulated clock they cannot differ
using tTimerTimebasePrecise = tTimerTimebase;

struct tTimerTimeWaster {
    static constexpr u32 kResolutionUnit = kNanoseconds;
    static u32 canSleepNow();                 // 0 at interrupt level
    static void sleep(u64 time, i32* status); // blocks; never returns early
};
using tTimerTimeWasterSleep = tTimerTimeWaster;
using tTimerTimeWasterSpin = tTimerTimeWaster;
