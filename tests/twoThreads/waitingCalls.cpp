// One thread waits for data or for a clock, another ends the run. Nothing of the call reaches the next run.
#include "platform/qvbevfp/attributeIDs.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tLineClock.h"
#include "tests/support/tUserTask.h"

using namespace nQVBEVA100;

namespace {
constexpr u32 kLong = 10'000; // milliseconds

// Asks for one scan of a clock that never ticks, so only the end of the run or the timeout can
// bring the call back.
void read(tUserTask& task)
{
    u8 scans[64];
    task.task.read(scans, 1, kLong, task.status);
}
void waitForClock(tUserTask& task)
{
    // The timeout is passed in seconds here: 10'000 / 1000 = 10.
    task.task.waitForNextSampleClock(kLong / 1000, task.status);
}
void write(tUserTask& task) // more than buffer and FIFO take
{
    // begin has already filled the buffer with 3000 scans. Without regeneration and without a
    // clock no room is made, so this call has to wait.
    const std::vector<u32> scans(20'000);
    task.task.write(scans.data(), 20'000, kLong, task.status);
}

// A row names the task to build, the attributes that select its way of waiting, and the call that
// another thread will cut short.
struct tCall {
    const char* name;
    const char16_t* channel;
    i32 channelType, acquisition;
    i32 mechanismID, mechanism, waitModeID, waitMode; // 0: no such attribute
    void (*wait)(tUserTask&);
};
// GoogleTest finds this overload through the argument's namespace and prints the name; otherwise
// it would show the bytes of the row.
void PrintTo(const tCall& call, std::ostream* stream)
{
    *stream << call.name;
}
constexpr char16_t kAI[] = u"Dev1/ai0:1", kAO[] = u"Dev1/ao0", kLines[] = u"Dev1/port0";
constexpr i32 kAIn = kAnalogInputChannel, kAOut = kAnalogOutputChannel, kDIn = kDigitalInputChannel,
              kDOut = kDigitalOutputChannel;
constexpr i32 kPoint = kHardwareTimedSinglePoint;
// clang-format off
constexpr tCall kCalls[] = {
    {"ReadByDMA",               kAI, kAIn, kContinuous, kAITransferMechanism, kTransferByDMA,       0, 0, read},
    {"ReadByInterrupts",        kAI, kAIn, kContinuous, kAITransferMechanism, kTransferByInterrupt, 0, 0, read},
    {"ReadPolled",              kAI, kAIn, kContinuous, kAITransferMechanism, kTransferImmediate, kReadWaitMode, kPoll, read},
    {"ReadBlocked",             kAI, kAIn, kContinuous, kAITransferMechanism, kTransferImmediate, kReadWaitMode, kWaitForInterrupt, read},
    {"ReadOfASinglePoint",      kAI, kAIn, kPoint,      kAITransferMechanism, kTransferByDMA,       0, 0, read},
    {"InputClockPolled",        kAI, kAIn, kPoint,      0, 0, kClockWaitMode, kPoll, waitForClock},
    {"InputClockBlocked",       kAI, kAIn, kPoint,      0, 0, kClockWaitMode, kWaitForInterrupt, waitForClock},
    {"WriteByDMA",              kAO, kAOut, kContinuous, kAOTransferMechanism, kTransferByDMA,       0, 0, write},
    {"WriteByInterrupts",       kAO, kAOut, kContinuous, kAOTransferMechanism, kTransferByInterrupt, 0, 0, write},
    {"OutputClockPolled",       kAO, kAOut, kPoint,      0, 0, kClockWaitMode, kPoll, waitForClock},
    {"OutputClockBlocked",      kAO, kAOut, kPoint,      0, 0, kClockWaitMode, kWaitForInterrupt, waitForClock},
    {"ReadOfLinesByDMA",        kLines, kDIn, kContinuous, kDITransferMechanism, kTransferByDMA,       0, 0, read},
    {"ReadOfLinesByInterrupts", kLines, kDIn, kContinuous, kDITransferMechanism, kTransferByInterrupt, 0, 0, read},
    {"ReadOfLinesAtOnce",       kLines, kDIn, kContinuous, kDITransferMechanism, kTransferImmediate,   0, 0, read},
    {"WriteToLinesByDMA",       kLines, kDOut, kContinuous, kDOTransferMechanism, kTransferByDMA,       0, 0, write},
    {"WriteToLinesByInterrupts", kLines, kDOut, kContinuous, kDOTransferMechanism, kTransferByInterrupt, 0, 0, write},
};
// clang-format on

struct WaitingCall : testing::TestWithParam<tCall> {
    WaitingCall()
    {
        const tCall& call = GetParam();
        set(task.setTiming(kSampleTimingType, kSampleClock));
        set(task.setTiming(kAcquisitionType, call.acquisition));
        set(task.setTiming(kSampleRate, 1000.0));
        set(task.setTiming<tWString>(kSampleClockSource, u"/Dev1/PFI4")); // never comes
        if (call.mechanismID) set(task.setChannel(call.mechanismID, call.mechanism));
        // The id also decides where the value goes: the wait mode of the clock is an attribute of
        // the timing, that of reading one of the device.
        if (call.waitModeID == kClockWaitMode) set(task.setTiming(kClockWaitMode, call.waitMode));
        if (call.waitModeID == kReadWaitMode) set(task.setDevice(kReadWaitMode, call.waitMode));
        if (isWrite()) {
            set(task.setDevice(kRegenerationMode, kDoNotRegenerate));
            set(task.setDevice(kOutputBufferSize, kScans));
        }
    }
    // A positive code is a warning and passes; only a negative one fails. The check must not be an
    // ASSERT, which cannot return from the constructor that calls this.
    void set(i32 code) { EXPECT_GE(code, 0) << task.report(); }
    // Goes by the function of the row, not by its channel: rows that wait for an output clock
    // count as no writers and get neither a buffer size nor data in advance.
    bool isWrite() const { return GetParam().wait == write; }

    void begin()
    {
        // The whole buffer is filled with a timeout of 0, so all 3000 scans must fit at once. In
        // the second and third round this also shows that the run before left nothing behind.
        if (isWrite()) {
            const std::vector<u32> scans(kScans);
            task.status.clear();
            EXPECT_EQ(task.task.write(scans.data(), kScans, 0, task.status), kScans) << task.report();
        }
        // A failing ASSERT leaves begin only; the test that called it goes on.
        ASSERT_EQ(task.start(), 0) << task.report();
    }

    static constexpr u32 kScans = 3000; // of an output buffer
    // Declared before the task, so that the board is there when the task creates its channels and
    // is still there when the task is destroyed.
    tDrivenBoard bench{kModelQ318};
    tUserTask task{GetParam().channel, GetParam().channelType};
};
}

TEST_P(WaitingCall, EndsWithItsRun)
{
    using tEnd = void (nQVTEQ100::tTask::*)(tStatus2&);
    // stop comes twice, so that a run follows one that was stopped under a waiting call; the third
    // run is ended by uncommit instead.
    for (const tEnd end : {&nQVTEQ100::tTask::stop, &nQVTEQ100::tTask::stop, &nQVTEQ100::tTask::uncommit}) {
        begin();
        const u64 start = nSimulation::now();
        tStatus2 ofOther;
        {
            // The pause gives the call below a millisecond to get into its wait. The thread object
            // ends with this block, before the status it fills is read.
            nSimulation::tHostThread other([&] {
                bench.wait(bench.kMillisecond);
                (task.task.*end)(ofOther);
            });
            // The functions of the table use the inner task and clear nothing themselves, unlike
            // the methods of tUserTask.
            task.status.clear();
            GetParam().wait(task);
        }
        // The waiting call must report an error, while the one who ended the run may get a warning
        // at most.
        EXPECT_LT(task.status.code, 0);
        EXPECT_GE(ofOther.code, 0);
        // 50 ms against a timeout of 10'000 ms: the call was woken by the end of the run and did
        // not just time out.
        EXPECT_LT(nSimulation::now() - start, 50 * bench.kMillisecond);
    }
}

// The name of a row becomes part of the test's name, so it must be unique and consist of letters,
// digits or underscores.
INSTANTIATE_TEST_SUITE_P(Each, WaitingCall, testing::ValuesIn(kCalls),
                         [](const auto& info) { return info.param.name; });

TEST(WaitingWriter, LeavesNothingToTheNextRun)
{
    constexpr u32 kBuffer = 5000;
    tDrivenBoard bench(kModelQ318);
    tUserTask task(kAO, kAnalogOutputChannel);
    const auto set = [&](i32 code) { EXPECT_GE(code, 0) << task.report(); };
    set(task.setChannel(kHighLimit, 10.0));
    set(task.setTiming(kSampleTimingType, kSampleClock));
    set(task.setTiming(kAcquisitionType, kContinuous));
    set(task.setTiming(kSampleRate, 10000.0));
    set(task.setDevice(kRegenerationMode, kDoNotRegenerate));
    set(task.setDevice(kOutputBufferSize, kBuffer));
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
        SCOPED_TRACE(mechanism);
        set(task.setChannel(kAOTransferMechanism, mechanism));
        // Each round has its own voltage, which makes leftovers visible: 1.0 among the outputs of
        // the second round could only come from the first.
        for (const double volts : {1.0, 2.0, 3.0}) {
            set(task.write(std::vector<double>(kBuffer, volts)));
            bench.board.outputs.clear();
            ASSERT_EQ(task.start(), 0) << task.report();
            {
                nSimulation::tHostThread other([&] {
                    bench.wait(20 * bench.kMillisecond);
                    // The stop goes to the inner task with a scratch status, because
                    // tUserTask::stop would clear and overwrite the status that the writer is
                    // using.
                    dropped([&](tStatus2& scratch) { task.task.stop(scratch); });
                });
                // At 10000 scans a second these 50'000 keep the writer busy for over four seconds,
                // so the stop after 20 ms finds it still waiting for room.
                EXPECT_EQ(task.write(std::vector<double>(10 * kBuffer, volts)), -200475) << task.report();
            }
            // 20 ms at 10000 Hz make about 200 updates. Without this check the loop below would
            // also pass on an empty list.
            EXPECT_GT(bench.board.outputs.size(), 100u);
            for (const auto& update : bench.board.outputs) ASSERT_NEAR(update.values[0], volts, 1e-3);
        }
    }
}

namespace {
constexpr u32 kFiniteScans = 100;

struct tRun {
    const char16_t* channel;
    i32 channelType, mechanismID, mechanism;
};
constexpr tRun kRuns[] = {
    {kAI, kAIn, kAITransferMechanism, kTransferByDMA},
    {kAI, kAIn, kAITransferMechanism, kTransferByInterrupt},
    {kAI, kAIn, kAITransferMechanism, kTransferImmediate},
    {kAO, kAOut, kAOTransferMechanism, kTransferByDMA},
    {kAO, kAOut, kAOTransferMechanism, kTransferByInterrupt},
    {kLines, kDIn, kDITransferMechanism, kTransferByDMA},
    {kLines, kDIn, kDITransferMechanism, kTransferByInterrupt},
    {kLines, kDIn, kDITransferMechanism, kTransferImmediate},
    {kLines, kDOut, kDOTransferMechanism, kTransferByDMA},
    {kLines, kDOut, kDOTransferMechanism, kTransferByInterrupt},
};

// A task of 100 scans clocked from PFI4. While that line has no clock, a started run does not
// finish by itself, so the tests decide who ends it and when.
struct tFiniteTask : tUserTask {
    explicit tFiniteTask(const tRun& run) : tUserTask(run.channel, run.channelType)
    {
        const auto set = [&](i32 code) { EXPECT_GE(code, 0) << report(); };
        set(setTiming(kSampleTimingType, kSampleClock));
        set(setTiming(kAcquisitionType, kFinite));
        set(setTiming(kSampleRate, 1e9 / kClockPeriod));
        set(setTiming(kSamplesPerChannel, u64{kFiniteScans}));
        set(setTiming<tWString>(kSampleClockSource, u"/Dev1/PFI4"));
        set(setChannel(run.mechanismID, run.mechanism));
        const bool isOutput = run.channelType == kAOut || run.channelType == kDOut;
        // Outputs need their record before the start. The member samples is already zeroed here,
        // since members are initialised before the constructor's body.
        if (isOutput) task.write(samples, kFiniteScans, kLong, status);
    }
    // Room for the two channels of kAI: 2 * 100 values.
    u32 samples[2 * kFiniteScans] = {};
};
}

// Two wait for the end of a run. A third stops it early, begins the next one at once, and stops that, too.
TEST(WaitForTheEnd, TellsWhatBecameOfItsRun)
{
    tDrivenBoard bench(kModelQ318);
    for (const tRun& row : kRuns) {
        // Minus binds tighter than <<, so this prints the index of the row.
        SCOPED_TRACE(testing::Message() << "row " << &row - kRuns);
        tFiniteTask task(row);
        ASSERT_EQ(task.start(), 0) << task.report();
        tStatus2 outcomes[2];
        {
            // Each waiter has a status of its own; task.waitUntilDone would share one with the
            // stops and starts below.
            const auto wait = [&](tStatus2& outcome) { task.task.waitUntilDone(kLong, outcome); };
            nSimulation::tHostThread first([&] { wait(outcomes[0]); }), second([&] { wait(outcomes[1]); });
            bench.wait(bench.kMillisecond);
            EXPECT_EQ(task.stop(), 200010) << task.report();
            // The next run may be up before the waiters get their turn. They must still answer for
            // the run they waited for, and not wait on for this one.
            EXPECT_EQ(task.start(), 0) << task.report();
            EXPECT_EQ(task.stop(), 200010) << task.report();
        }
        for (const tStatus2& outcome : outcomes) EXPECT_EQ(outcome.code, 200010);

        // Only now does the line get a clock, so this run can complete and the codes below are 0
        // instead of the warning.
        const tLineClock clock(bench.board);
        ASSERT_EQ(task.start(), 0) << task.report();
        // An immediate transfer has no buffer, so the test fetches the 100 scans itself before it
        // waits for the end.
        if (row.mechanism == kTransferImmediate)
            task.task.read(task.samples, kFiniteScans, kLong, task.status);
        for (u32 attempt = 0; attempt < 2; ++attempt) { // before and after the stop
            EXPECT_EQ(task.waitUntilDone(), 0) << task.report();
            EXPECT_EQ(task.stop(), 0) << task.report();
        }
    }
}

TEST(WaitForTheEnd, IsOverBeforeItsTaskIsGone)
{
    tDrivenBoard bench(kModelQ318);
    auto task = std::make_unique<tFiniteTask>(kRuns[0]);
    ASSERT_EQ(task->start(), 0) << task->report();
    tStatus2 outcome;
    // The reference to the inner task is taken here, before the thread runs, so the thread does
    // not touch the pointer that reset empties meanwhile.
    nSimulation::tHostThread other([&, &waiting = task->task] { waiting.waitUntilDone(kLong, outcome); });
    bench.wait(bench.kMillisecond);
    task.reset();
    // outcome may be read only after the waiting thread has finished with it.
    other.join();
    EXPECT_EQ(outcome.code, 200010);
}

// A watchdog stops the task. Its owner hears of that from his call, while the other is still at it.
TEST(EndByAnother, IsOverBeforeTheNextStart)
{
    using tEnd = void (nQVTEQ100::tTask::*)(tStatus2&);
    tDrivenBoard bench(kModelQ318);
    for (const tRun& row : kRuns) {
        // The owner's call in this test is a read, so rows with outputs are left out.
        if (row.channelType != kAIn && row.channelType != kDIn) continue;
        for (const tEnd end : {&nQVTEQ100::tTask::stop, &nQVTEQ100::tTask::uncommit}) {
            SCOPED_TRACE(testing::Message() << "row " << &row - kRuns);
            auto task = std::make_unique<tFiniteTask>(row);
            const auto readUntilTheEnd = [&] {
                task->status.clear();
                task->task.read(task->samples, kFiniteScans, kLong, task->status);
                EXPECT_LT(task->status.code, 0);
            };
            ASSERT_EQ(task->start(), 0) << task->report();
            nSimulation::tHostThread watchdog([&, &watched = task->task] {
                // The two ends are a millisecond apart: the first is for the run below, the second
                // for the one the owner starts after his read has failed.
                for (u32 run = 0; run < 2; ++run) {
                    bench.wait(bench.kMillisecond);
                    dropped([&](tStatus2& scratch) { (watched.*end)(scratch); });
                }
            });
            readUntilTheEnd();
            ASSERT_EQ(task->start(), 0) << task->report();
            const u64 start = nSimulation::now();
            readUntilTheEnd();
            // The second end comes about a millisecond after the first. A read that returns in
            // less than half of that has met the end of the run before, not its own.
            EXPECT_GE(nSimulation::now() - start, bench.kMillisecond / 2) << "its own run has not ended yet";
            task.reset();
        }
    }
}

// It comes while the owner stops the task himself, who then goes on at once.
TEST(EndByAnother, LeavesTheNextRunAlone)
{
    using tEnd = void (nQVTEQ100::tTask::*)(tStatus2&);
    tDrivenBoard bench(kModelQ318);
    for (const tEnd end : {&nQVTEQ100::tTask::stop, &nQVTEQ100::tTask::uncommit})
        for (const bool isNextRun : {true, false}) {
            auto task = std::make_unique<tFiniteTask>(kRuns[0]);
            ASSERT_EQ(task->start(), 0) << task->report();
            // isMet tells whether the watchdog got its turn while stop was still at work. If it
            // came later, the two ends would not overlap and the test would show nothing.
            bool isStopping = true, isMet = false;
            nSimulation::tHostThread watchdog([&, &watched = task->task] { // at the first turn it gets
                isMet = isStopping;
                if (isMet) dropped([&](tStatus2& scratch) { (watched.*end)(scratch); });
            });
            task->stop();
            isStopping = false;
            EXPECT_TRUE(isMet);
            if (isNextRun) {
                ASSERT_EQ(task->start(), 0) << task->report();
                // After the join the watchdog's late call is over, so a new run that is still
                // deployed was not touched by it.
                watchdog.join();
                EXPECT_TRUE(dropped([&](tStatus2& scratch) { return task->task.isDeployed(scratch); }));
            }
            task.reset(); // the other may still be in its call
        }
}
