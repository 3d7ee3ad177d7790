// Time that passes on request, for benches.
#pragma once

#include "platform/qvvunp/time.h"

#include <gtest/gtest.h>

struct tSimulatedTime {
    static constexpr u64 kMicrosecond = 1000, kMillisecond = 1'000'000;

    static void wait(u64 nanoseconds)
    {
        i32 code = 0;
        tTimerTimeWaster::sleep(nanoseconds, &code);
        EXPECT_EQ(code, 0);
    }
};
