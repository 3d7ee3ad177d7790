// A time-out that several waits share.
#pragma once

#include "platform/qvvunp/simulation.h"

class tDeadline {
public:
    explicit tDeadline(u32 timeoutMs)
        : time(timeoutMs == kForever ? ~0ull : nSimulation::now() + timeoutMs * 1'000'000ull)
    {
    }
    bool hasPassed() const { return nSimulation::now() >= time; }
    u32 getRemainingMs() const // rounded up; what `iSync` and the streams take
    {
        if (time == ~0ull) return kForever;
        return hasPassed() ? 0 : static_cast<u32>((time - nSimulation::now() + 999'999) / 1'000'000);
    }

private:
    static constexpr u32 kForever = 0xFFFFFFFF;
    u64 time;
};
