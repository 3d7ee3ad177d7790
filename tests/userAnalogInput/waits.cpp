// A loop that takes one scan at each sample clock.
#include "tests/userAnalogInput/tInputTask.h"

#include <limits>

namespace {
// The positive code is the warning; the same number with a minus sign is the error.
constexpr i32 kLate = 209802;

struct tLoop : tInputTask {
    explicit tLoop(double rate) : tInputTask(u"Dev1/ai0") { setClock(kHardwareTimedSinglePoint, rate); }
    // The status is cleared first, so that an error of the wait before does not carry over into
    // this result. The timeout is in seconds, and isLate keeps the answer for the test to check.
    i32 wait(double timeout = 1.0)
    {
        status.clear();
        isLate = task.waitForNextSampleClock(timeout, status);
        return status.code;
    }
    u32 isLate = 0;
};
}

TEST(SampleClockWaits, GiveEachScanItsTurn)
{
    tDrivenBoard bench(kModelQ318);
    u32 scans = 0;
    // The voltage counts the conversions: the seventh gives 0.07 V. A scan that is lost, repeated
    // or delivered at the wrong turn changes the value.
    bench.board.setInput(0, [&](u64) { return ++scans * 0.01; });
    tLoop loop(1000);
    for (const i32 mechanism : {kTransferByDMA, kTransferImmediate})
        for (const i32 mode : {kWaitForInterrupt, kPoll}) {
            SCOPED_TRACE(testing::Message() << mechanism << ' ' << mode);
            loop.setMechanism(mechanism);
            loop.expectGood(loop.setTiming(kClockWaitMode, mode));
            ASSERT_EQ(loop.start(), 0) << loop.report();
            // The count starts anew after the start of the loop, so that the first scan of each
            // run gives 0.01 V.
            scans = 0;
            for (u32 scan = 1; scan <= 100; ++scan) {
                // Every tenth wait has another timeout, which must not disturb the sequence in the
                // middle of a run.
                ASSERT_EQ(loop.wait(scan % 10 ? 1.0 : 2.0), 0) << loop.report();
                EXPECT_EQ(loop.isLate, 0u);
                const std::vector<double> values = loop.read(1);
                ASSERT_EQ(loop.status.code, 0) << loop.report();
                ASSERT_NEAR(values[0], scan * 0.01, 1e-3);
            }
            loop.stop();
        }
}

// Devices that the framework simulates have no calibration, and some no routes.
TEST(SampleClockWaits, WorkOnSimulatedDevices)
{
    for (const u32 kind : {0u, 0x2073696Du}) { // " sim"
        SCOPED_TRACE(kind);
        tStatus2 status;
        tSimulatedDevice device(kModelQ318, kDevice, status, nullptr, 10, kind);
        // This changes the last member of the list, so it has to follow the construction of the
        // device, with nothing else added in between.
        nSimulation::getHolqStore()->lists[kHolqMembers].back()->numbers[kHolqIsAlternateDevice] = 1;
        // Channel 0 gives 1 V, channel 1 gives 2 V and channel 2 gives 3 V, so channels in the
        // wrong order are noticed.
        for (u32 channel = 0; channel < 3; ++channel) device.board.setInput(channel, channel + 1.0);
        tInputTask task(u"Dev10/ai0:2");
        task.setClock(kHardwareTimedSinglePoint, 1000);
        ASSERT_EQ(task.start(), 0) << task.report();
        for (u32 scan = 0; scan < 20; ++scan) {
            const std::vector<double> values = task.read(1);
            ASSERT_EQ(task.status.code, 0) << task.report();
            for (u32 channel = 0; channel < 3; ++channel) ASSERT_NEAR(values[channel], channel + 1.0, 1e-3);
        }
    }
}

TEST(SampleClockWaits, TellALateLoop)
{
    tDrivenBoard bench(kModelQ318);
    tLoop loop(1000);
    loop.expectGood(loop.setTiming(kInitialSamples, 3u)); // 10 is the least
    for (const u32 isWarning : {0u, 1u}) {
        loop.expectGood(loop.setTiming(kLateIsWarning, isWarning));
        ASSERT_EQ(loop.start(), 0) << loop.report();
        // While the task runs, the attribute shows the 10 that is in force and not the 3 that was
        // asked for.
        EXPECT_EQ(loop.getTiming<u32>(kInitialSamples), 10u);
        // Twenty waits bring the loop well past its 10 initial samples before it is made late.
        for (u32 scan = 0; scan < 20; ++scan) EXPECT_EQ(loop.wait(), 0) << loop.report();
        bench.wait(5 * bench.kMillisecond);
        // The pause of 5 ms lets several clocks of 1 ms go by. The wait reports that as a warning
        // or an error, as chosen, and sets isLate in both cases.
        EXPECT_EQ(loop.wait(), isWarning ? kLate : -kLate);
        EXPECT_EQ(loop.isLate, 1u);
        // Lateness is told once. The next wait is in time again, without a restart, even if the
        // one before returned an error.
        EXPECT_EQ(loop.wait(), 0) << loop.report();
        EXPECT_EQ(loop.isLate, 0u);
        loop.stop();
    }
    loop.setClock(kFinite); // no loop any more
    EXPECT_EQ(loop.verify(), 0) << loop.report();
    // The raised minimum has not replaced the user's value, which comes back when the task is no
    // loop any more.
    EXPECT_EQ(loop.getTiming<u32>(kInitialSamples), 3u);
}

TEST(SampleClockWaits, RefuseEachTimeWhatIsNoTime)
{
    tDrivenBoard bench(kModelQ318);
    tLoop loop(10);
    ASSERT_EQ(loop.start(), 0) << loop.report();
    EXPECT_EQ(loop.wait(), 0);
    constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();
    // The same wrong value comes twice, as the second refusal must not depend on the first. NaN
    // needs a case of its own because each ordering comparison with it is false, so it can slip
    // through a check of limits.
    for (const double wrong : {-0.5, -0.5, 1e7, kNaN}) EXPECT_EQ(loop.wait(wrong), -200453) << wrong;
    // The clock comes every 100 ms, and this wait gives up after 10 ms.
    EXPECT_EQ(loop.wait(0.01), -200474) << loop.report(); // the clock comes later
    // Unlike -0.5, the value -1 is accepted and means to wait without a limit. It also shows that
    // the refusals and the timeout have left the loop intact.
    EXPECT_EQ(loop.wait(-1.0), 0) << loop.report();
    loop.uncommit();
    EXPECT_EQ(loop.wait(), -200475);

    // Another task without a sample clock has nothing to wait for.
    loop.setClock(kFinite);
    loop.expectGood(loop.setTiming(kSampleTimingType, kOnDemand));
    ASSERT_EQ(loop.start(), 0) << loop.report();
    EXPECT_LT(loop.wait(), 0);
}
