// One thread reads while another has plans of its own for the task, and what a read finds of earlier runs.
#include "tests/userAnalogInput/tInputTask.h"

namespace {
// Both inputs hold this voltage, so a delivered sample that was not measured, such as a zero,
// stands out.
constexpr double kVolts = 1.5;
constexpr i32 kTimeout = -200474, kNotStarted = -200475;

struct tWay {
    i32 mechanism;
    bool isBuffered;
};
constexpr tWay kWays[] = {{kTransferByDMA, true},
                          {kTransferByDMA, false},
                          {kTransferByInterrupt, true},
                          {kTransferImmediate, false}};

// Two channels at 1000 scans a second: a scan is a millisecond and counts as two samples, while
// read() is asked for scans.
struct tTravellingTask : tInputTask {
    tTravellingTask(const tWay& way, i32 acquisition, u64 scans) : tInputTask(u"Dev1/ai0:1")
    {
        setClock(acquisition, 1000, scans);
        setMechanism(way.mechanism);
        // A buffer size of 0 makes the task unbuffered. It is set last, after the clock and the
        // mechanism.
        if (!way.isBuffered) expectGood(setDevice(kInputBufferSize, 0u));
    }
};

struct tInterruption {
    const char* name;
    // Runs on the other thread and gets a separate status, since the reader is writing to that of
    // the task wrapper.
    void (*interrupt)(nQVTEQ100::tTask&, tStatus2&);
    // Whether a read that is waiting must come back with an error and fewer samples than it asked
    // for.
    bool endsRead;
};
const tInterruption kInterruptions[] = {
    {"verify",
     [](nQVTEQ100::tTask& task, tStatus2& status) {
         task.setNotVerified(status);
         task.verify(status);
     },
     false},
    {"stop", [](nQVTEQ100::tTask& task, tStatus2& status) { task.stop(status); }, true},
    {"restart",
     [](nQVTEQ100::tTask& task, tStatus2& status) {
         // The task runs again right away, but the waiting read belonged to the run before and
         // must end all the same.
         task.stop(status);
         task.start(status);
     },
     true},
    {"uncommit", [](nQVTEQ100::tTask& task, tStatus2& status) { task.uncommit(status); }, true},
};
}

TEST(InputTaskOfTwoThreads, DeliversItsDataOrAnError)
{
    constexpr u32 kScans = 100;
    tDrivenBoard bench(kModelQ318);
    bench.board.setInput(0, kVolts);
    bench.board.setInput(1, kVolts);
    for (const tWay& way : kWays) {
        tTravellingTask task(way, kContinuous, kScans);
        for (const tInterruption& row : kInterruptions) {
            SCOPED_TRACE(testing::Message() << row.name << ", " << way.mechanism << ' ' << way.isBuffered);
            ASSERT_EQ(task.start(), 0) << task.report();
            tStatus2 ofOther;
            std::vector<double> values;
            {
                nSimulation::tHostThread other([&] {
                    // The read needs 100 ms for its 100 scans, so the interruption finds it half
                    // way, with about 50 scans there.
                    bench.wait(kScans / 2 * bench.kMillisecond);
                    row.interrupt(task.task, ofOther);
                });
                values = task.read(kScans);
            }
            EXPECT_EQ(task.status.code < 0, row.endsRead) << task.report();
            // Without a buffer the code is fixed; for buffered ways it is enough that the read
            // fails.
            if (row.endsRead && !way.isBuffered) {
                EXPECT_EQ(task.status.code, kNotStarted) << task.report();
            }
            EXPECT_EQ(ofOther.code, 0);
            // Some 50 scans of two samples had come when the read was cut off, about 100 samples.
            // One scan, that is two samples, may be missing at the moment of the interruption.
            EXPECT_GE(values.size(), kScans - 2) << "what had come before is lost";
            // A full read has 200 samples. Fewer are right if the interruption ends the read, and
            // wrong if it does not.
            EXPECT_EQ(values.size() < 2 * kScans, row.endsRead);
            for (const double value : values) ASSERT_NEAR(value, kVolts, 1e-3);
            // The next interruption starts from a task that is not committed, whatever state this
            // one has left.
            EXPECT_EQ(task.uncommit(), 0) << task.report();
        }
    }
}

TEST(FiniteRun, EndsALoopThatReadsUntilAnError)
{
    tDrivenBoard bench(kModelQ318);
    for (const tWay& way : kWays) {
        SCOPED_TRACE(testing::Message() << way.mechanism << ' ' << way.isBuffered);
        tTravellingTask task(way, kFinite, 50);
        // The second run shows that the end of the first is not carried over into it.
        for (u32 run = 0; run < 2; ++run) {
            ASSERT_EQ(task.start(), 0) << task.report();
            std::size_t samples = 0, reads = 0;
            // The 50 scans make 100 samples and are no multiple of 20 scans, so a last, short
            // piece of 20 samples has to be delivered too. The count of reads stops the loop if
            // the error should not come.
            do samples += task.read(20).size();
            while (task.status.code == 0 && ++reads < 10);
            EXPECT_EQ(samples, 100u);
            EXPECT_EQ(task.status.code, -200278) << task.report();
            // Once the run has been read to its end, each further read repeats the error and
            // brings nothing.
            EXPECT_TRUE(task.read(1).empty());
            EXPECT_EQ(task.status.code, -200278) << task.report();
            EXPECT_EQ(task.stop(), 0) << task.report();
        }
    }
}

// Register reads take time, and so do those of a thread beside it that polls.
TEST(BlockedReader, LeavesTheTimeToOthersInEachRun)
{
    // The reads of the other thread take 100 µs by themselves. The limit below is 125 µs, so a
    // quarter may be added by the reader beside it.
    constexpr u64 kReads = 1000, kReadTime = 100; // ns
    tDrivenBoard bench(kModelQ318);
    tInputTask task(u"Dev1/ai0:1");
    task.setClock(kContinuous, 100, 100);
    task.setMechanism(kTransferImmediate);
    // The reader is to sleep until an interrupt comes. If it polled, its own register reads would
    // take time as well and stretch the duration that the other thread measures.
    task.expectGood(task.setDevice(kReadWaitMode, kWaitForInterrupt));
    for (u32 run = 0; run < 3; ++run) {
        ASSERT_EQ(task.start(), 0) << task.report();
        u64 duration = 0;
        {
            nSimulation::tHostThread other([&] {
                // Scans are 10 ms apart, so at 25 ms the reader is in the middle of a wait and no
                // scan falls into the measurement.
                bench.wait(25 * bench.kMillisecond); // after the second scan
                const u64 begin = nSimulation::now();
                for (u64 read = 0; read < kReads; ++read) nSimulation::passRegisterRead();
                duration = nSimulation::now() - begin;
            });
            EXPECT_EQ(task.read(5).size(), 10u) << task.report();
        }
        EXPECT_LT(duration, kReads * kReadTime * 5 / 4) << "run " << run;
        EXPECT_EQ(task.stop(), 0) << task.report();
    }
}

TEST(StoppedInputTask, DeliversNoShortRecordAsAWholeOne)
{
    tDrivenBoard bench(kModelQ318);
    for (const tWay& way : kWays) {
        SCOPED_TRACE(testing::Message() << way.mechanism << ' ' << way.isBuffered);
        tTravellingTask task(way, kContinuous, 100);
        ASSERT_EQ(task.start(), 0) << task.report();
        // About 5 scans have come when the task stops, but the read asks for 20.
        bench.wait(5 * bench.kMillisecond);
        EXPECT_EQ(task.stop(), 0) << task.report();
        const std::size_t samples = task.read(20).size();
        // How many of the early samples are delivered is left open. What counts is that the read
        // stays below its 40 samples and says so with an error.
        EXPECT_TRUE(samples < 40 && task.status.code < 0) << samples << ' ' << task.report();
    }
}

// Each time the read of the task before has ended within a scan, which was longer.
TEST(CommittedInputTask, HasNoDataOfAnEarlierOne)
{
    tDrivenBoard bench(kModelQ318);
    // Conversions are 10 ms apart, so the eight channels of the first task need about 80 ms for
    // one scan. Timeouts of 15, 35 and 55 ms cut it off after a different number of channels.
    const auto makeSlow = [](tInputTask& task) {
        task.setClock(kFinite, 10, 5);
        task.expectGood(task.setTiming(kConvertRate, 100.0));
        task.setMechanism(kTransferImmediate);
    };
    for (const u32 timeoutMs : {15, 35, 55}) {
        tInputTask first(u"Dev1/ai0:7"), second(u"Dev1/ai0");
        makeSlow(first);
        makeSlow(second);
        ASSERT_EQ(first.start(), 0) << first.report();
        EXPECT_TRUE(first.read(1, timeoutMs).empty());
        EXPECT_EQ(first.status.code, kTimeout) << first.report();
        // The first task gives up the board before the second commits, as both use the same
        // device. Samples of its unfinished scan must not turn up there.
        first.uncommit();
        for (u32 run = 0; run < 2; ++run) {
            ASSERT_EQ(second.commit(), 0) << second.report();
            // A task that is committed but not started has nothing to deliver. If samples of the
            // first task were left over, they would show here or as wrong counts below.
            EXPECT_TRUE(second.read(1).empty());
            EXPECT_EQ(second.status.code, kNotStarted) << second.report();
            ASSERT_EQ(second.start(), 0) << second.report();
            EXPECT_EQ(second.read(5).size(), 5u) << second.report();
            EXPECT_EQ(second.uncommit(), 0) << second.report();
        }
    }
}

TEST(CommittedInputTask, HasNoDataBeforeItsStart)
{
    constexpr struct {
        i32 timing, acquisition, mechanism;
    } kTasks[] = {
        {kSampleClock, kContinuous, kTransferByDMA},
        {kSampleClock, kContinuous, kTransferByInterrupt},
        {kSampleClock, kContinuous, kTransferImmediate},
        {kSampleClock, kHardwareTimedSinglePoint, kTransferByDMA},
        {kOnDemand, kFinite, kTransferImmediate},
    };
    tDrivenBoard bench(kModelQ318);
    for (const auto& row : kTasks) {
        SCOPED_TRACE(testing::Message() << row.timing << ' ' << row.acquisition << ' ' << row.mechanism);
        tInputTask task(u"Dev1/ai0:1");
        task.setClock(row.acquisition, 1000);
        // The timing type follows setClock, so the choice of the row is the one that stands, also
        // for the task on demand.
        task.expectGood(task.setTiming(kSampleTimingType, row.timing));
        task.setMechanism(row.mechanism);
        for (u32 run = 0; run < 2; ++run) {
            ASSERT_EQ(task.commit(), 0) << task.report();
            const u64 begin = nSimulation::now();
            EXPECT_TRUE(task.read(1).empty());
            EXPECT_EQ(task.status.code, kNotStarted) << task.report();
            // The read has to fail at once. It must not wait for samples that cannot come before
            // the start.
            EXPECT_LT(nSimulation::now() - begin, bench.kMillisecond);
            ASSERT_EQ(task.start(), 0) << task.report();
            EXPECT_EQ(task.read(5).size(), 10u) << task.report();
            bench.wait(5 * bench.kMillisecond); // nobody reads these
            EXPECT_EQ(task.uncommit(), 0) << task.report();
        }
    }
}
