// Timers on the simulated clock.
#include "includes/qvhavr/tWaitTimeout.h"
#include "platform/qvvunp/simulation.h"

#include <gtest/gtest.h>

using nSimulation::now;

namespace {
void sleep(u64 nanoseconds)
{
    tTimerTimeWaster::sleep(nanoseconds, nullptr);
}

TEST(Timers, AStopwatchAddsUpItsRuns)
{
    i32 status = 0;
    tStopwatch watch;
    for (u32 run = 0; run < 2; ++run) {
        watch.start(&status);
        sleep(5'000'000);
        watch.stop(&status);
        // The pause between runs is not counted, so the total is 5 + 5 = 10 ms and not 17 or more.
        sleep(7'000'000);
    }
    EXPECT_EQ(watch.getElapsedTime(kMilliseconds, &status), 10u);
    EXPECT_EQ(status, 0);
    watch.stop(&status);
    EXPECT_EQ(status, -50006);
    status = 0;
    watch.start(nullptr);
    watch.start(&status);
    EXPECT_EQ(status, -50006);
}

TEST(Timers, ATimeOutIsNeverEarlyAndCanBeStartedAgain)
{
    i32 status = 0;
    tTimeoutTimer timer;
    // A timer that was never started has nothing to wait for and reports an error instead of
    // sleeping.
    EXPECT_FALSE(timer.sleepUntilExpired(&status));
    EXPECT_EQ(status, -50104);
    status = 0;
    for (u32 run = 0; run < 2; ++run) {
        const u64 before = now();
        timer.restart(250, kMicroseconds, &status);
        EXPECT_FALSE(timer.hasExpired(&status));
        EXPECT_TRUE(timer.sleepUntilExpired(&status));
        EXPECT_GE(now() - before, 250'000u);
        EXPECT_LT(now() - before, 260'000u);
        EXPECT_EQ(timer.getRemainingTime(kNanoseconds, &status), 0u);
    }
    // An expired timer still counts as running, so a new timeout is refused here while restart()
    // is accepted.
    timer.setTimeout(1, kSeconds, &status);
    EXPECT_EQ(status, -50006) << "it still runs";
    // A full second remains, but status still holds the error from above.
    timer.restart(1, kSeconds, nullptr);
    EXPECT_TRUE(timer.hasExpired(&status)) << "on an error, so that polling ends";
}

TEST(Timers, NothingSleepsAtInterruptLevel)
{
    i32 status = 0;
    tTimeoutTimer timer;
    timer.restart(1, kMilliseconds, &status);
    // In force until the end of the scope; the timer is started before it.
    nSimulation::tInterruptLevel level;
    EXPECT_FALSE(timer.sleepUntilExpired(&status));
    EXPECT_EQ(status, -50006);
}

TEST(Timers, AWaitTakesTheCallersNumber)
{
    // 0 expires at once and 0xFFFFFFFF never does, with its remaining time unchanged.
    constexpr struct {
        u32 timeout;
        bool expiredAtOnce, expiredLater;
        u32 remaining;
    } kCases[] = {{0, true, true, 0},
                  {0xFFFFFFFF, false, false, 0xFFFFFFFF},
                  {10, false, true, 10},
                  {1, false, true, 1}};
    i32 status = 0;
    tWaitTimeout wait;
    for (const auto& it : kCases) {
        wait.set(it.timeout, kMilliseconds, &status);
        for (u32 run = 0; run < 2; ++run) {
            wait.start(&status);
            const u64 before = now();
            EXPECT_EQ(wait.hasExpired(&status), it.expiredAtOnce);
            EXPECT_GT(now(), before) << "a polling loop must move the clock";
            // The clock has already moved a little, so the remaining time must be rounded up to
            // read 10 or 1 again.
            EXPECT_EQ(wait.getRemainingTime(kMilliseconds, &status), it.remaining);
            // Longer than the longest finite timeout, 10 ms.
            sleep(11'000'000);
            EXPECT_EQ(wait.hasExpired(&status), it.expiredLater);
        }
    }
    wait.set(0xFFFFFFFE, kSeconds, &status); // too many milliseconds for 32 bits
    wait.start(&status);
    // The product does not fit, so the wait becomes endless instead of wrapping to a short one.
    EXPECT_EQ(wait.getRemainingTime(kMilliseconds, &status), tWaitTimeout::kForever);
    EXPECT_EQ(status, 0);
    status = -1;
    wait.set(0xFFFFFFFF, kMilliseconds, nullptr);
    // Even an endless wait counts as expired on an error status, so a polling loop ends.
    EXPECT_TRUE(wait.hasExpired(&status));
}
}
