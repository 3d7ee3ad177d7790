// Clocks from outside, and readers that come too late.
#include "tests/userAnalogInput/tInputTask.h"

namespace {
// Feeds tasks from a simulated PFI3 line, as a slow clock, a fast one and a timebase to be
// divided, and then lets a continuous task run far ahead of its reader. The edges are sent only
// once the task has started, because a set number of them is sent and the read depends on their
// arriving. Where an input counts its own conversions, the voltage read tells which conversion it
// came from, so lost, doubled or old samples show in the values.
constexpr u32 kPFI3 = 4; // as a signal
}

TEST(AnalogInputClocks, FromOutsideGiveAScanAtEachEdge)
{
    constexpr u32 kScans = 40;
    tDrivenBoard bench(kModelQ318);
    u32 conversions = 0;
    // The first conversion gives 0.01 V and the fortieth 0.4 V.
    bench.board.setInput(0, [&](u64) { return ++conversions * 0.01; });
    tInputTask task(u"Dev1/ai0");
    task.setClock(kFinite, 0, kScans);
    task.expectGood(task.setTiming(kSampleClockSource, tWString(u"PFI3")));
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt, kTransferImmediate})
        for (const i32 acquisition : {kFinite, kContinuous, kHardwareTimedSinglePoint}) {
            if (acquisition == kHardwareTimedSinglePoint && mechanism == kTransferByInterrupt) continue;
            SCOPED_TRACE(testing::Message() << mechanism << ' ' << acquisition);
            task.setClock(acquisition);
            task.setMechanism(mechanism);
            ASSERT_EQ(task.start(), 0) << task.report();
            conversions = 0;
            // A started task must wait for the edges: a millisecond without any may not bring a
            // conversion.
            bench.wait(bench.kMillisecond);
            EXPECT_EQ(conversions, 0u);
            // Exactly as many edges as scans, so a single one missed would leave the read short.
            bench.board.clockSignal(kPFI3, 100 * bench.kMicrosecond, kScans);
            const std::vector<double> values = task.read(kScans);
            ASSERT_EQ(task.status.code, 0) << task.report();
            for (u32 scan = 0; scan < kScans; ++scan) ASSERT_NEAR(values[scan], (scan + 1) * 0.01, 1e-3);
            // One conversion for each edge and none besides, also in the modes that have no end of
            // their own.
            EXPECT_EQ(conversions, kScans);
            EXPECT_EQ(task.stop(), 0) << task.report();
        }
}

// Many of its edges come while an interrupt handler empties half the FIFO.
TEST(AnalogInputClocks, FromOutsideMayBeFast)
{
    constexpr u32 kScans = 5000;
    tDrivenBoard bench(kModelQ318);
    tInputTask task(u"Dev1/ai0:4");
    task.setClock(kContinuous, 20000, kScans);
    task.setMechanism(kTransferByInterrupt);
    task.expectGood(task.setTiming(kSampleClockSource, tWString(u"PFI3")));
    ASSERT_EQ(task.start(), 0) << task.report();
    // At 50 µs these are the 20000 edges a second that the task was told to expect. There are
    // twice as many as the read needs, so the clock goes on while the last scans are fetched.
    bench.board.clockSignal(kPFI3, 50 * bench.kMicrosecond, 2 * kScans);
    EXPECT_EQ(task.read(kScans).size(), 5 * kScans) << task.report();
}

TEST(AnalogInputClocks, FromOutsideMayBeDividedFastOnes)
{
    constexpr u32 kScans = 3000, kDivisor = 10;
    tDrivenBoard bench(kModelQ318);
    tInputTask task(u"Dev1/ai0");
    task.setClock(kFinite, 1e5, kScans);
    task.setMechanism(kTransferByInterrupt);
    task.expectGood(task.setTiming(kTimebaseSource, tWString(u"PFI3")));
    // The timebase is 1 MHz and the sample rate 100 kHz, so the board has to divide by 10.
    task.expectGood(task.setTiming(kTimebaseRate, 1e5 * kDivisor));
    ASSERT_EQ(task.start(), 0) << task.report();
    // 3000 scans take 30000 edges, and one more period of 10 is sent on top.
    bench.board.clockSignal(kPFI3, bench.kMicrosecond, (kScans + 1) * kDivisor);
    EXPECT_EQ(task.read(kScans).size(), kScans) << task.report();
}

TEST(AnalogInputClocks, OutrunASlowReader)
{
    tDrivenBoard bench(kModelQ318);
    u32 conversions = 0;
    bench.board.setInput(0, [&](u64) { return ++conversions * 0.001; });
    tInputTask task(u"Dev1/ai0");
    task.setClock(kContinuous, 1000);
    // Room for one second at 1000 scans a second, so the wait of 9 seconds below fills it many
    // times over.
    task.expectGood(task.setDevice(kInputBufferSize, 1000u));
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
        SCOPED_TRACE(mechanism);
        task.setMechanism(mechanism);
        for (const i32 mode : {kDoNotOverwrite, kOverwrite}) {
            task.expectGood(task.setDevice(kOverwriteMode, mode));
            ASSERT_EQ(task.start(), 0) << task.report();
            conversions = 0;
            EXPECT_EQ(task.read(100).size(), 100u) << task.report();
            bench.wait(9000 * bench.kMillisecond);
            const std::vector<double> late = task.read(1000);
            if (mode == kOverwrite) {
                EXPECT_EQ(task.status.code, 0) << task.report();
                // After some 9100 conversions the newest 1000 begin near 8.1 V. Scans kept from
                // just after the first read would begin at 0.101 V.
                EXPECT_GT(late[0], 5.0);
            } else {
                // The first late read may still be served from what the buffer holds, so the error
                // is required only after a second one.
                task.read(1000);
                EXPECT_LT(task.status.code, 0);
            }
            task.stop();
        }
    }
}
