// Analog-output tasks, from the settings of their parts to what leaves the board.
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvr/iWaitForNextSampleClockSupervisor.h"
#include "tests/support/tOutputTask.h"

#include <algorithm>
#include <cmath>

using namespace nQVUJR100;

namespace {
// Runs each test once per transfer mode. The board is a member and the tasks are locals of the
// tests, so a task is gone before its board.
class WaveformTask : public testing::TestWithParam<nQVUJP100::tAOTransferMode> {
protected:
    // Compares at least this many recorded updates with the waveform, which repeats after a
    // period. Samples of the two channels alternate and 3200 steps make a volt: with a period of
    // 300, set 301 on channel 1 is sample 1 * 2 + 1 = 3. More updates than asked for are accepted,
    // so callers check the exact number themselves where it matters.
    void expectWaveform(u32 sets, u32 period)
    {
        ASSERT_GE(bench.board.outputs.size(), sets);
        for (u32 i = 0; i < sets; ++i)
            for (u32 channel = 0; channel < 2; ++channel)
                ASSERT_EQ(std::lround(bench.board.outputs[i].values[channel] * 3200),
                          getSample(i % period * 2 + channel))
                    << "set " << i;
    }

    tDrivenBoard bench{kModelQ318};
};
// The test names take a mode of zero as DMA and any other as interrupt. A third mode needs a name
// of its own, because GoogleTest wants them unique.
INSTANTIATE_TEST_SUITE_P(By, WaveformTask, testing::Values(nQVUJP100::kAOByDMA, nQVUJP100::kAOByInterrupt),
                         [](const auto& info) { return info.param ? "Interrupt" : "DMA"; });

TEST_P(WaveformTask, PlaysWhatWasWrittenAndTellsItsEnd)
{
    constexpr u32 kSets = 10000; // more than the FIFO holds
    const std::vector<i16> waveform = makeWaveform(kSets);
    tWaveformTask task(GetParam(), kSets, false);
    task.deploy();
    // Two runs in each of two commits: a task has to start again after a mere stop as well as
    // after an uncommit.
    for (u32 commit = 0; commit < 2; ++commit) {
        task.commit();
        for (u32 run = 0; run < 2; ++run) {
            // The board keeps adding to its record, and expectWaveform counts from the first
            // entry.
            bench.board.outputs.clear();
            EXPECT_EQ(task.write(task.stream, kSets, waveform.data()), kSets);
            task.start();
            EXPECT_EQ(task.getActions().waitUntilDone(1000, task.status), 1u);
            // Exact, so an update beyond the end of the waveform fails here.
            ASSERT_EQ(bench.board.outputs.size(), kSets);
            expectWaveform(kSets, kSets);
            task.stop();
        }
        task.uncommit();
    }
    task.end();
    EXPECT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
}

TEST_P(WaveformTask, ACancelledOneLeavesTheBoardToTheNext)
{
    constexpr u32 kPeriod = 300;
    const std::vector<i16> waveform = makeWaveform(kPeriod);
    // The second task meets the board as the first one left it.
    for (u32 run = 0; run < 2; ++run) {
        tWaveformTask task(GetParam(), kPeriod, true);
        task.deploy();
        task.commit();
        bench.board.outputs.clear();
        task.write(task.stream, kPeriod, waveform.data());
        task.start();
        bench.wait(1000 * kUpdate);
        // One set fewer than the updates waited for, as the wait need not line up with them. 999
        // sets are three full periods of 300 and 99 sets of a fourth.
        expectWaveform(999, kPeriod);
        // The task is still playing; ending it without a stop or an uncommit is the point of the
        // test.
        task.end();
        EXPECT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();

        // After the end the board must stay still for another 100 updates and leave no interrupt
        // asserted.
        const std::size_t atEnd = bench.board.outputs.size();
        bench.wait(100 * kUpdate);
        EXPECT_EQ(bench.board.outputs.size(), atEnd);
        EXPECT_FALSE(bench.board.isInterruptAsserted());
    }
}

// Answers one object under every key, and none under the missing one.
struct tPartnerMap : nQVDOSK100::iPrimitiveSupervisorMap {
    nQVBRQ100::tObject* getSupervisor(u32 key, tStatus2& status) override
    {
        if (key == missing) status.code = -50004;
        return key == missing ? nullptr : partner;
    }
    nQVBRQ100::tObject* partner = nullptr;
    // Stays 0 for the first half of expectWrongPartner, where the partner's own key has to be
    // answered.
    u32 missing = 0;
};

// Whether a partner is there shows in the link, whether it is the right one when it is first asked.
void expectWrongPartner(iPrimitiveSupervisor& supervisor, u32 someKey)
{
    tStatus2 status;
    // Undoes the three steps in the reverse of the order in which they are made below.
    const auto tearDown = [&] {
        supervisor.unlinkResource(status);
        supervisor.releaseResource(status);
        supervisor.unlink(status);
    };
    // Initializing the runtime has already linked the supervisor to its real partners, so that
    // comes off first.
    tearDown();
    tPartnerMap map;
    map.partner = &supervisor;
    supervisor.link(&map, status);
    supervisor.reserveResource(status);
    EXPECT_EQ(status.code, 0);
    supervisor.linkResource(status);
    EXPECT_EQ(status.code, -89000);
    status.clear();
    tearDown();
    map.missing = someKey;
    supervisor.link(&map, status);
    EXPECT_EQ(status.code, -50004);
}

TEST_P(WaveformTask, ChecksItsPartners)
{
    tOutputTask task;
    task.fifo.sourceKey = task.fifo.dmaChannelKey = task.addDAC(0);
    // This is the key the map will not answer, which makes link fail on this partner while the
    // others are found.
    task.fifo.secondKey = 77;
    const u32 fifo = task.addFIFO(GetParam());
    task.runtime->initializeRuntime(task.status);
    expectWrongPartner(task.find<iPrimitiveSupervisor>(fifo), task.fifo.secondKey);
}

struct AnalogOutputTask : testing::Test {
    // Declared before the task, so the board is built first and destroyed last.
    tDrivenBoard bench{kModelQ318};
    tOutputTask task;
};

TEST_F(AnalogOutputTask, WritesSingleValues)
{
    tAO_DACTransferSettings settings;
    // The order of the keys is the order of samples in a set: the first sample goes to output 1,
    // the second to output 0. The last set below, 3200 and 6400, therefore leaves 2 V on output 0
    // and 1 V on output 1.
    settings.dacSupervisorKeys = {task.addDAC(1), task.addDAC(0)};
    settings.notifyDone = 1;
    settings.updateTimingPerSet = 1;
    settings.timingSupervisorKey = task.addTiming();
    const u32 transfer = task.add(settings, "nQVUJR100::tBaseAO_DACTransferSupervisor");
    task.deploy();
    for (const u32 key : settings.dacSupervisorKeys) task.control({{key, kCommit}});
    task.control({{transfer, kCommit}});

    const auto expectOutputs = [&](double first, double second) {
        EXPECT_DOUBLE_EQ(bench.board.getOutput(0), first);
        EXPECT_DOUBLE_EQ(bench.board.getOutput(1), second);
    };
    const i16 volts[] = {0, 0, 3200, 6400};
    EXPECT_EQ(task.write(transfer, 2, volts), 2u);
    expectOutputs(2, 1);
    EXPECT_EQ(bench.board.outputs.size(), 2u) << "one update for each set";

    // A mask has one entry per channel and applies to each set. With the second channel alone,
    // 16000 / 3200 = 5 V reaches output 0 and output 1 stays at 1 V; two of the four samples are
    // written, which counts as one set.
    constexpr u16 kOnlySecond[] = {0, 1}, kNone[] = {0, 0};
    const i16 more[] = {9600, 12800, 9600, 16000};
    EXPECT_EQ(task.write(transfer, 2, more, kOnlySecond), 1u); // half of the samples
    expectOutputs(5, 1);
    EXPECT_EQ(task.write(transfer, 2, volts, kNone), 0u);
    expectOutputs(5, 1);

    task.control({{transfer, kStop}});
    // With a timeout of 0 the stop itself must already have reported the end.
    EXPECT_EQ(task.getActions().waitUntilDone(0, task.status), 1u);
    EXPECT_EQ(task.status.code, 0);
}

TEST_F(AnalogOutputTask, ChecksThePartnersOfSingleValues)
{
    tAO_DACTransferSettings settings;
    settings.dacSupervisorKeys = {task.addDAC(0)};
    const u32 transfer = task.add(settings, "nQVUJR100::tBaseAO_DACTransferSupervisor");
    task.runtime->initializeRuntime(task.status);
    expectWrongPartner(task.find<iPrimitiveSupervisor>(transfer), settings.dacSupervisorKeys[0]);
}

// The caller's samples wait in the FIFO until a voltage rises.
TEST_F(AnalogOutputTask, StartsWithTheAnalogTrigger)
{
    constexpr u32 kTriggerOutput = 30, kSets = 100;
    tAnalogTriggerSettings settings;
    settings.identifier = {kDevice, nPrimitiveName::AnalogTrigger, 0};
    settings.triggerSource = 2; // APFI0
    settings.triggerMode = 1;   // above
    settings.levelA = 768;      // 5 V
    const u32 trigger = task.add(settings, "nQVUJR100::tBaseAnalogTriggerSupervisor");
    task.timing.startTriggerSelect = kTriggerOutput;
    // A single pass of all samples lets the output finish by itself once triggered, so the wait
    // for its end can return.
    task.timing.firstPassSamples = kSets;
    task.timing.passCount = 1;
    const u32 engine = task.addTiming();
    const u32 fifo = task.addFIFO(nQVUJP100::kAOByCaller);
    task.deploy();

    task.control({{trigger, kCommit}, {trigger, kArm}, {fifo, kCommit}, {engine, kCommit}, {fifo, kArm}});
    // Nothing but the caller fills the FIFO in this mode, so the samples go in after it is armed
    // and before the engine starts.
    EXPECT_EQ(task.write(fifo, kSets, makeWaveform(kSets).data()), kSets);
    task.control({{fifo, kStart}, {engine, kStart}});
    // Everything is started, yet a millisecond passes without an update because the input is still
    // below the level.
    bench.wait(tDrivenBoard::kMillisecond);
    EXPECT_EQ(bench.board.outputs.size(), 0u);
    // 6 V crosses the level of 5 V and releases the waiting samples.
    bench.board.setAPFI(0, 6);
    EXPECT_EQ(task.getActions().waitUntilDone(10, task.status), 1u);
    EXPECT_EQ(bench.board.outputs.size(), kSets);

    task.control({{trigger, kUncommit}, {engine, kUncommit}, {fifo, kUncommit}});
    EXPECT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
}

TEST_F(AnalogOutputTask, FollowsTheSampleClockUntilItIsCancelled)
{
    constexpr u32 kPFI0 = 1, kGetWaitInterface = 402;
    constexpr u64 kPeriod = 100 * tDrivenBoard::kMicrosecond;
    task.timing.sampleMode = nQVUJP100::kAOSinglePoint;
    task.timing.updateSelectA = kPFI0;
    task.timing.withoutFIFO = 1;
    const u32 engine = task.addTiming();
    task.deploy();
    task.control({{engine, kCommit}, {engine, kStart}});

    // The request holds one 32-bit timeout, the answer a pointer passed as a 64-bit number.
    nQVDOSK100::tFixedSizeControlParameterBlock timeout(4), answer(8);
    timeout.writeU32(1000, task.status);
    task.runtime->control({engine, kGetWaitInterface}, &timeout, &answer, task.status);
    // The cast adjusts nothing, so the supervisor has to put a pointer to exactly this interface
    // into the answer.
    auto* loop = reinterpret_cast<iWaitForNextSampleClockSupervisor*>(answer.readU64(task.status));
    ASSERT_EQ(task.status.code, 0);

    // Ten edges serve ten waits, so the loop must take 10 * 100 = 1000 microseconds, give or take
    // 10.
    bench.board.clockSignal(kPFI0, kPeriod, 10);
    const u64 start = nSimulation::now();
    for (u32 i = 0; i < 10; ++i) loop->waitForNextSampleClock(task.status);
    EXPECT_NEAR(nSimulation::now() - start, 10 * kPeriod, kPeriod / 10);
    EXPECT_EQ(task.status.code, 0);

    // The ten edges are used up and the next wait blocks this thread, so the cancel has to come
    // from another one.
    nSimulation::tHostThread other([&] {
        bench.wait(tDrivenBoard::kMillisecond);
        // The cancel reports into a scratch status and leaves task.status to the wait that it
        // interrupts.
        dropped([&](tStatus2& scratch) { task.find<iPrimitiveSupervisor>(engine).requestCancel(scratch); });
    });
    loop->waitForNextSampleClock(task.status);
    EXPECT_EQ(task.status.code, -224608);

    // Without an engine there is no clock, unless the task runs without hardware.
    tStatus2 status;
    // The interface pointer is used again after the engine has been given back, as the supervisor
    // object itself lives on. The results go to a new status because task.status still holds the
    // cancel.
    auto& supervisor = task.find<iPrimitiveSupervisor>(engine);
    supervisor.commitCancel(status);
    supervisor.unlinkResource(status);
    supervisor.releaseResource(status);
    loop->waitForNextSampleClock(status);
    EXPECT_EQ(status.code, -50004);
    status.clear();
    task.timing.withoutHardware = 1;
    supervisor.deploy(task.timing, status);
    loop->waitForNextSampleClock(status);
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogOutputTask, ARefusedUpdateDoesNotChangeTheSizeOfASet)
{
    constexpr u32 kSets = 10, kFIFO = 0xA4;
    const u32 fifo = task.addFIFO(nQVUJP100::kAOByCaller);
    task.deploy();
    task.control({{fifo, kCommit}, {fifo, kArm}});
    task.fifo.channels = {0, 1, 0, 1, 0};
    tStatus2 refused;
    // The refusal gets a status of its own, so the task's status can still show that the write
    // succeeded.
    task.find<iPrimitiveSupervisor>(fifo).deploy(task.fifo, refused);
    EXPECT_EQ(refused.code, -50003);
    bench.board.clearWrites();
    EXPECT_EQ(task.write(fifo, kSets, makeWaveform(kSets).data()), kSets);
    // Ten sets of two samples make 20 writes to the FIFO. Had the refused list of five channels
    // been kept, the sets would have another size.
    EXPECT_EQ(std::ranges::count(bench.board.writes, kFIFO, &tSimulatedBoard::tWrite::offset), 2 * kSets);
    EXPECT_EQ(task.status.code, 0);
}

TEST_F(AnalogOutputTask, OutputsTheSameFrequencyAfterEachCommit)
{
    constexpr u32 kRegister = 0x170, kOn = 1 << 15, kSlow = 1 << 14;
    tDravikFREQOUTPrimitiveSettings settings;
    settings.identifier = {kDevice, nPrimitiveName::FREQ_OUT, 0};
    settings.timebaseSelect = 1;
    settings.divisor = 5;
    const u32 output = task.add(settings, "nQVUJR100::tDravikFREQOUTSupervisor");
    // Looks at the two control bits and the four divisor bits and ignores the rest of the
    // register.
    const auto getOutput = [&] { return *bench.board.lastWrite(kRegister) & (kOn | kSlow | 0xF); };
    task.deploy();
    for (u32 run = 0; run < 2; ++run) {
        // Otherwise the end reported in the first run would satisfy the wait in the second.
        task.getActions().reset();
        task.control({{output, kCommit}, {output, kStart}});
        EXPECT_EQ(getOutput(), kOn | kSlow | 5);
        task.control({{output, kStop}});
        // Stopping clears the on bit and leaves the timebase and the divisor alone.
        EXPECT_EQ(getOutput(), kSlow | 5);
        EXPECT_EQ(task.getActions().waitUntilDone(0, task.status), 1u);
        task.control({{output, kUncommit}});
        // Uncommit leaves a divisor of 1 with both bits off, so the second commit has to write the
        // settings again.
        EXPECT_EQ(getOutput(), 1u);
    }
    EXPECT_EQ(task.status.code, 0);
}
}
