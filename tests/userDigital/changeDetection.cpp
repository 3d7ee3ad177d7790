// Snapshots of the lines whenever chosen ones rise or fall.
#include "tests/userDigital/tLinesTask.h"

// Moves the lines of a simulated board by hand and checks which edges yield a snapshot and what
// becomes of snapshots that nobody reads. Both tests work without a buffer and run the same task
// repeatedly, so anything left over from one run would show in the next. The finite task is done
// only when its third snapshot has been read, not when the third edge has come. The single-point
// task keeps just the newest snapshot and reports the loss of others as an overflow.
TEST(ChangeDetection, IsDoneWithTheLastSnapshot)
{
    tDrivenBoard bench(kModelQ325);
    tLinesTask task(u"Dev1/port0", kDigitalInputChannel, 4);
    task.expectGood(task.setTiming(kSampleTimingType, kChangeDetection));
    task.expectGood(task.setTiming(kAcquisitionType, kFinite));
    task.expectGood(task.setTiming(kSamplesPerChannel, u64{3}));
    task.expectGood(task.setTiming(kRisingEdgeLines, tNames{u"Dev1/port0/line0"}));
    task.expectGood(task.setDevice(kInputBufferSize, 0u));
    // The run in the middle leaves one snapshot unread; the third shows that the task recovers
    // from this.
    for (const u32 snapshotsRead : {3, 2, 3}) {
        const bool isComplete = snapshotsRead == 3;
        ASSERT_EQ(task.start(), 0) << task.report();
        for (u32 i = 0; i < 3; ++i) {
            EXPECT_EQ(task.waitUntilDone(0), -200474);
            bench.board.setLines(~0u, 0);
            bench.board.setLines(~0u, 1);
            if (i == snapshotsRead) break; // nobody takes the last one
            EXPECT_EQ(task.get(1), std::vector{1u}) << task.report();
        }
        EXPECT_EQ(task.waitUntilDone(0), isComplete ? 0 : -200474) << task.report();
        EXPECT_EQ(task.stop(), isComplete ? 0 : 200010) << task.report();
        // After the stop, waiting repeats the code that stop() gave, including the warning about
        // the incomplete run.
        EXPECT_EQ(task.waitUntilDone(), isComplete ? 0 : 200010) << task.report();
    }
}

// Lines 0 and 1 are the task's; 1 rises unseen. Line 5 is not in the task, but its changes count.
TEST(ChangeDetection, TakesSnapshotsWithoutABuffer)
{
    constexpr u32 kLevels[] = {0x01, 0x03, 0x01, 0x00, 0x20, 0x21, 0x00};
    const std::vector<u32> seen = {1, 1, 0, 1};
    tDrivenBoard bench(kModelQ325);
    const auto set = [&](u32 levels) {
        bench.board.setLines(~0u, levels);
        bench.wait(tDrivenBoard::kMillisecond);
    };
    tLinesTask task(u"Dev1/port0/line0:1", kDigitalInputChannel, 4);
    task.expectGood(task.setTiming(kSampleTimingType, kChangeDetection));
    task.expectGood(task.setTiming(kAcquisitionType, kHardwareTimedSinglePoint));
    task.expectGood(task.setTiming(kRisingEdgeLines, tNames{u"Dev1/port0/line0", u"Dev1/line5"}));
    task.expectGood(task.setTiming(kFallingEdgeLines, tNames{u"Dev1/port0/line1"}));
    for (u32 run = 0; run < 2; ++run) {
        ASSERT_EQ(task.start(), 0) << task.report();
        std::vector<u32> snapshots;
        for (const u32 levels : kLevels) {
            set(levels);
            // Levels without a chosen edge must give an empty answer, so seven levels leave four
            // entries.
            const std::vector<u32> snapshot = task.get(1, 0);
            snapshots.insert(snapshots.end(), snapshot.begin(), snapshot.end());
        }
        EXPECT_EQ(snapshots, seen);
        EXPECT_EQ(task.getTiming<u32>(kChangeOverflow), 0u);
        // The same four edges pass unread this time; only the newest snapshot survives.
        for (const u32 levels : kLevels) set(levels);
        EXPECT_EQ(task.get(1), std::vector{seen.back()}) << "nobody has read the others";
        EXPECT_EQ(task.getTiming<u32>(kChangeOverflow), 1u);
        EXPECT_EQ(task.stop(), 0) << task.report();
    }
    EXPECT_EQ(task.uncommit(), 0);
    // Read only for its status: once uncommitted, the task has no overflow state to report.
    task.getTiming<u32>(kChangeOverflow);
    EXPECT_EQ(task.status.code, -200973) << "nobody knows";
}
