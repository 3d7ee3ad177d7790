// What a user can ask of analog outputs, beyond playing a waveform.
#include "includes/qvhavr/createAs.h"
#include "platform/qvkwalp/reportKeys.h"
#include "tests/userAnalogOutput/tOutputBench.h"

using namespace nQVBEVA100;

namespace {
// Gives a test its own simulated board and a one-channel task that spans the board's whole range.
// The task is a pointer because many tests replace it with a clocked or two-channel one. It must
// stay declared after the bench: members are destroyed in reverse order, so the task goes while
// its board still exists.
struct OutputTask : testing::Test {
    tOutputBench bench{kModelQ318}; // references of 5 and 10 V
    std::unique_ptr<tUserTask> task = bench.makeTask(1);

    template <class T> void set(i32 id, const T& value)
    {
        // A failed expectation here does not end the test, so a wrong return code shows up
        // together with what it leads to later. The report tells why the task refused.
        EXPECT_EQ(task->setChannel(id, value), 0) << task->report();
    }
    // The setters take limits that no range holds and still return 0; the check comes with
    // verify() or write(). That is why a pair may pass through an odd state between the two calls,
    // and why tests look for the refusal afterwards.
    void setLimits(double lower, double upper)
    {
        set(kLowLimit, lower);
        set(kHighLimit, upper);
    }
    // The rate of 1e4 gives one update per 100 microseconds, on which the waits and expected
    // periods below are reckoned: 10 ms are 100 updates. The new task is built before the
    // assignment destroys the old one, so both exist for a moment.
    void makeClocked(i32 acquisition, u64 samples)
    {
        task = bench.makeClockedTask(1, acquisition, 1e4, samples);
    }
    template <class T> void setTiming(i32 id, const T& value)
    {
        EXPECT_EQ(task->setTiming(id, value), 0) << task->report();
    }
};

// Returns the stored object itself, not a copy, so a test that changes its numbers changes what
// the store holds. The result is null if no member has the device's guid.
std::shared_ptr<tHolqObject> findStoredBoard()
{
    for (const auto& member : nSimulation::getHolqStore()->lists[kHolqMembers])
        if (member->guid == kDevice) return member;
    return nullptr;
}

// --- ranges

TEST_F(OutputTask, UsesTheSmallestRangeThatHoldsTheLimits)
{
    // Limits of 4 V fit the 5 V reference. The tolerance is the step of that range, 10 V / 65536 =
    // 5 / 32768, about 0.15 mV; the bench's own tolerance belongs to the 20 V span and is four
    // times smaller in number of steps, so it would prove less here.
    setLimits(-4.0, 4.0);
    ASSERT_EQ(task->write({1.0}), 0) << task->report();
    EXPECT_NEAR(bench.board.getOutput(0), 1.0, 5.0 / 32768);
    EXPECT_EQ(task->getChannel<double>(kReferenceValue, u"Dev1/ao0"), 5.0);

    // An upper limit of 6 V is beyond 5 V, so the same task has to move to the 10 V reference
    // without being made anew.
    setLimits(-4.0, 6.0);
    ASSERT_EQ(task->write({6.0}), 0) << task->report();
    EXPECT_NEAR(bench.board.getOutput(0), 6.0, bench.tolerance);
    EXPECT_EQ(task->getChannel<double>(kReferenceValue, u"Dev1/ao0"), 10.0);
}

TEST_F(OutputTask, RefusesLimitsThatNoRangeHolds)
{
    // 12 V is above the largest range, and -11 V lies below the lower limit of -10 V as well as
    // outside the range. After each refusal, good limits must make the same task work again.
    for (const double upper : {12.0, -11.0}) {
        setLimits(-10.0, upper);
        EXPECT_LT(task->write({1.0}), 0) << upper;
        setLimits(-10.0, 10.0);
        EXPECT_EQ(task->write({1.0}), 0) << task->report();
    }
}

// The limit of 10.5 V is set for the second channel alone, so an answer that just names the first
// channel, or the whole list, fails the test.
TEST_F(OutputTask, NamesTheChannelThatItRefuses)
{
    task = bench.makeTask(2);
    const std::vector<tWString> refused{u"Dev1/ao1"};
    EXPECT_EQ(task->setChannel(kHighLimit, 10.5, refused), 0) << task->report();
    EXPECT_EQ(task->verify(), -200077);
    // The status hands out a general description; the lines with keys belong to the derived type.
    // The cast gives null for another type, hence the fatal check before it is used.
    const auto* const description =
        dynamic_cast<const nQVKWAL100::tStatus2Description*>(task->status.getDescription());
    ASSERT_TRUE(description);
    using tLine = nQVKWAL100::tStatus2Description::tLine;
    // Looks the line up by its key, not by its position. The fatal comparison with the end must
    // come before the value is read through the iterator.
    const auto found = std::ranges::find(description->getLines(), nQVKWAL100::kChannelItem, &tLine::key);
    ASSERT_NE(found, description->getLines().end());
    EXPECT_EQ(std::get<std::u16string>(found->value), refused[0].str());
}

// The output is a fraction of the reference. With 4 V declared and present, 2 V is half of it;
// when the terminal drops to 2 V without a new write, the same half gives 1 V. The task still
// believes in 4 V, which shows that the halving happens on the board.
TEST_F(OutputTask, MultipliesAnExternalReference)
{
    bench.board.setAPFI(0, 4.0);
    set(kReferenceSource, kExternal);
    EXPECT_EQ(task->verify(), -200540) << "the user must say how high the reference is";
    set(kReferenceValue, 4.0);
    set(kReferenceTerminal, tWString(u"APFI0"));
    setLimits(-4.0, 4.0);
    ASSERT_EQ(task->write({2.0}), 0) << task->report();
    EXPECT_NEAR(bench.board.getOutput(0), 2.0, 0.05);
    const double before = bench.board.getOutput(0);
    bench.board.setAPFI(0, 2.0);
    EXPECT_DOUBLE_EQ(bench.board.getOutput(0), before / 2);
}

// The offset moves the middle of the range: with 3 V added, limits of 1 and 5 V need a swing of 2
// V either way. The two values lie on both sides of the offset, 1.5 = 3 - 1.5 and 4.5 = 3 + 1.5,
// so a wrong sign would show. It has its own bench because it needs another model than the
// fixture's.
TEST(OutputOffset, AddsAnExternalOne)
{
    tOutputBench bench(kModelQ325);
    const auto task = bench.makeTask(1);
    bench.board.setAPFI(1, 3.0);
    EXPECT_EQ(task->setChannel(kOffsetSource, kExternal), 0) << task->report();
    EXPECT_EQ(task->setChannel(kOffsetTerminal, tWString(u"APFI1")), 0) << task->report();
    EXPECT_EQ(task->setChannel(kOffsetValue, 3.0), 0) << task->report();
    EXPECT_EQ(task->setChannel(kLowLimit, 1.0), 0) << task->report();
    EXPECT_EQ(task->setChannel(kHighLimit, 5.0), 0) << task->report();
    for (const double volts : {1.5, 4.5}) {
        ASSERT_EQ(task->write({volts}), 0) << task->report();
        EXPECT_NEAR(bench.board.getOutput(0), volts, 0.05);
    }
}

TEST_F(OutputTask, ConnectsTheGroundOnceItIsCommitted)
{
    set(kGroundReference, u32{1});
    set(kGroundReferenceSwitch, u32{1});
    // Turning the switch on before the first commit is an error in itself, so it is turned off
    // again before the loop.
    EXPECT_EQ(task->write({1.0}), -200971) << "nothing is there yet that could connect it";
    set(kGroundReferenceSwitch, u32{0});
    for (u32 run = 0; run < 2; ++run) {
        ASSERT_EQ(task->write({1.0}), 0) << task->report();
        for (const u32 isOn : {0, 1}) {
            bench.board.clearWrites();
            set(kGroundReferenceSwitch, isOn);
            // Counts the register writes that the switch alone causes, since the list is cleared
            // just before. In the first run it is already 0, so setting 0 writes nothing and
            // setting 1 writes once. It stays 1 across the uncommit, so in the second run both
            // settings are changes and write once each.
            EXPECT_EQ(bench.board.writes.size(), run || isOn ? 1u : 0u);
        }
        EXPECT_EQ(task->uncommit(), 0) << task->report();
    }
}

// --- channels

// An expert without a task that would begin anew after a refusal.
struct OutputExpert : testing::Test {
    OutputExpert() { expert->initialize(&task, board, status); }

    // Takes the code and clears it in one step, so that the next call starts with a status free of
    // the expected error and the next check sees just what came after this one.
    i32 takeCode() { return std::exchange(status.code, 0); }
    // Builds a chain with a single channel of the test's device and passes an iterator at its
    // start. The iterator is given the shared pointer to the chain.
    void create(const tWString& name)
    {
        const auto chain = std::make_shared<nQVJUV200::tPhysicalChannelConfigurationItr::tChain>();
        chain->emplace_back(std::vector{name}, 1, u"Dev1", kDevice);
        expert->createChannel(name, {chain, 0}, status);
    }

    // The order of these members counts. The bench comes before the lookup of the stored board,
    // the status before the expert whose creation reports into it, and the task before the expert,
    // which is given its address and so is destroyed first.
    const tDrivenBoard bench{kModelQ318};
    const std::shared_ptr<tHolqObject> board = findStoredBoard();
    tStatus2 status;
    nQVTEQ100::tTask task;
    std::unique_ptr<nQVJUV200::iDeviceExpert> expert =
        createAs<nQVJUV200::iDeviceExpert>("nQVUJX100::tAODeviceExpert", status);
};

TEST_F(OutputExpert, NeedsAChannel)
{
    // The first check proves that creating and initializing the expert went well, so the codes
    // that follow come from the missing channel. Analysis and compilation must each find that out.
    EXPECT_EQ(takeCode(), 0);
    expert->analyzeChannels(status);
    EXPECT_EQ(takeCode(), -213705);
    expert->compile(status);
    EXPECT_EQ(takeCode(), -213705);
}

// The same expert is used after the refusal, and the same channel name is created a second time.
// This must go through to a compiled result, so the failed attempt may not leave the name taken or
// the expert unusable.
TEST_F(OutputExpert, AsksForTheCalibrationUntilItIsThere)
{
    board->numbers[kHolqIsAvailable] = 0;
    create(u"ao0");
    EXPECT_EQ(takeCode(), -200324);
    board->numbers[kHolqIsAvailable] = 1;
    create(u"ao0");
    expert->analyzeChannels(status);
    expert->compile(status);
    EXPECT_EQ(takeCode(), 0) << status.getFile() << ' ' << status.getLine();
}

// --- clocks

TEST_F(OutputTask, TakesANewRateWhileItRuns)
{
    constexpr u32 kScans = 100;
    makeClocked(kContinuous, kScans);
    ASSERT_EQ(task->write(bench.makeSine(kScans, 1)), 0) << task->report();
    ASSERT_EQ(task->start(), 0) << task->report();
    // Waits long enough for the last two updates to belong to the new rate: 10 ms hold 100 updates
    // at 1e4 and 400 at 4e4. The periods follow as 1e9 / 1e4 = 100'000 ns and 1e9 / 4e4 = 25'000
    // ns.
    const auto getPeriod = [&] {
        bench.wait(10 * tDrivenBoard::kMillisecond);
        return bench.getUpdatePeriod();
    };
    EXPECT_EQ(getPeriod(), 100'000u);
    setTiming(kSampleRate, 4e4);
    EXPECT_EQ(getPeriod(), 25'000u);
    // 2e7 would mean 50 ns per update. The refusal must change neither the running clock nor the
    // rate that the task reports, which is what the next two checks hold on to.
    EXPECT_EQ(task->setTiming(kSampleRate, 2e7), -200077) << "faster than any clock";
    EXPECT_EQ(getPeriod(), 25'000u);
    EXPECT_EQ(task->getTiming<double>(kSampleRate), 4e4);

    // The changed rate outlasts a stop, with or without a new commit. After a plain stop the
    // samples are still there; after an uncommit the test writes them again before it starts.
    for (const bool isCommittedAnew : {false, true}) {
        EXPECT_EQ(task->stop(), 0) << task->report();
        if (isCommittedAnew) {
            EXPECT_EQ(task->uncommit(), 0) << task->report();
            ASSERT_EQ(task->write(bench.makeSine(kScans, 1)), 0) << task->report();
        }
        ASSERT_EQ(task->start(), 0) << task->report();
        EXPECT_EQ(getPeriod(), 25'000u) << isCommittedAnew;
    }
}

// Each new rate counts from the first update on, and the samples that were written stay.
TEST_F(OutputTask, TakesANewRateWhileItWaitsForItsTrigger)
{
    constexpr u32 kPFI0 = 1, kScans = 100;
    makeClocked(kContinuous, kScans);
    setTiming(kStartTriggerType, kDigitalEdge);
    setTiming(kStartTriggerDigitalSource, tWString(u"/Dev1/PFI0"));
    const std::vector<double> sine = bench.makeSine(kScans, 1);
    ASSERT_EQ(task->write(sine), 0) << task->report();
    // The sine is written once before the loop, so each start has to play it from its beginning
    // again. The rate is left at half of the last one by the end of a pass, and then changed twice
    // while the task waits for the trigger.
    for (const double rate : {4e4, 2e4, 1e5}) {
        SCOPED_TRACE(rate);
        const double next = rate / 2;
        bench.board.outputs.clear();
        ASSERT_EQ(task->start(), 0) << task->report();
        // A detour over 5e3 shows that the last change before the trigger wins. Had it stuck
        // there, 10 ms would give about 50 updates and the check for more than 100 would fail.
        setTiming(kSampleRate, 5e3);
        setTiming(kSampleRate, rate);
        EXPECT_EQ(task->getTiming<double>(kSampleRate), rate);
        bench.board.pulse(kPFI0);
        bench.wait(10 * tDrivenBoard::kMillisecond);
        ASSERT_GT(bench.board.outputs.size(), kScans);
        // The first interval may be off by 200 ns, later ones must be exact. For 4e4 that is
        // 25'000 ns, then 50'000 ns once the rate is halved during the run.
        EXPECT_NEAR(bench.board.outputs[1].time - bench.board.outputs[0].time, 1e9 / rate, 200);
        EXPECT_EQ(bench.getUpdatePeriod(), 1e9 / rate);
        setTiming(kSampleRate, next); // it runs now
        bench.wait(tDrivenBoard::kMillisecond);
        EXPECT_EQ(bench.getUpdatePeriod(), 1e9 / next);
        bench.expectWaveform(sine, 1, kScans);
        EXPECT_EQ(task->stop(), 0) << task->report();
    }
}

// Without edges on the terminal nothing may come out, whatever the task's own rate says. The 50
// edges given afterwards are just enough for the 50 samples, so a lost edge would keep the task
// from finishing. The period of 7'000 ns, not 100'000, shows whose clock it was.
TEST_F(OutputTask, FollowsAClockFromOutside)
{
    constexpr u32 kPFI3 = 4, kScans = 50;
    makeClocked(kFinite, kScans);
    setTiming(kSampleClockSource, tWString(u"/Dev1/PFI3"));
    const std::vector<double> sine = bench.makeSine(kScans, 1);
    ASSERT_EQ(task->write(sine), 0) << task->report();
    ASSERT_EQ(task->start(), 0) << task->report();
    bench.wait(tDrivenBoard::kMillisecond);
    EXPECT_TRUE(bench.board.outputs.empty());
    bench.board.clockSignal(kPFI3, 7'000, kScans);
    EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
    bench.expectWaveform(sine, 1, kScans);
    EXPECT_EQ(bench.getUpdatePeriod(), 7'000u);
    EXPECT_EQ(task->stop(), 0) << task->report();

    // Going back to the onboard clock brings back the rate set at the start, 1e4, though it was of
    // no use in between. The samples are written again for this run.
    setTiming(kSampleClockSource, tWString(u"OnboardClock"));
    ASSERT_EQ(task->write(sine), 0) << task->report();
    ASSERT_EQ(task->start(), 0) << task->report();
    EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
    EXPECT_EQ(bench.getUpdatePeriod(), 100'000u);
}

TEST_F(OutputTask, SharesAClockWithAnInput)
{
    constexpr u32 kPFI3 = 4, kScans = 50;
    // Wires the first output back to the first input, so that what the input reads is what the
    // output puts out at that time.
    bench.board.setInput(0, [&](u64) { return bench.board.getOutput(0); });
    makeClocked(kFinite, kScans);
    tUserTask input(u"Dev1/ai0", kAnalogInputChannel);
    for (tUserTask* one : {task.get(), &input}) {
        EXPECT_EQ(one->setTiming(kSampleTimingType, kSampleClock), 0) << one->report();
        EXPECT_EQ(one->setTiming(kAcquisitionType, kFinite), 0) << one->report();
        EXPECT_EQ(one->setTiming(kSamplesPerChannel, u64{kScans}), 0) << one->report();
        EXPECT_EQ(one->setTiming(kSampleClockSource, tWString(u"/Dev1/PFI3")), 0) << one->report();
    }
    EXPECT_EQ(input.setChannel(kMaximum, 10.0), 0) << input.report();
    EXPECT_EQ(input.setChannel(kMinimum, -10.0), 0) << input.report();
    const std::vector<double> sine = bench.makeSine(kScans, 1);
    // Both tasks must be started before the clock runs: a task started later would miss edges and
    // the 50 edges would not fill it. The second run shows that both give up and take the shared
    // terminal properly.
    for (u32 run = 0; run < 2; ++run) {
        ASSERT_EQ(task->write(sine), 0) << task->report();
        ASSERT_EQ(task->start(), 0) << task->report();
        ASSERT_EQ(input.start(), 0) << input.report();
        bench.board.clockSignal(kPFI3, 20'000, kScans);
        const std::vector<double> seen = input.read(kScans);
        ASSERT_EQ(seen.size(), kScans) << input.report();
        // Sample i of the input must be sample i of the output, with no shift by a scan. The
        // tolerance is doubled because the value is converted twice, once on its way out and once
        // on its way in.
        for (u32 i = 0; i < kScans; ++i) EXPECT_NEAR(seen[i], sine[i], 2 * bench.tolerance) << i;
        EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
        EXPECT_EQ(task->stop(), 0) << task->report();
        EXPECT_EQ(input.stop(), 0) << input.report();
    }
}

// --- triggers

// It would miss its interrupts if the end of the other task kept them off for long.
TEST_F(OutputTask, RunsOnWhileAnInputEnds)
{
    // At 5e5 an update is due every 2 microseconds, so the interrupts have little time to spare.
    // The waveform of 100'000 samples lasts 0.2 s.
    task = bench.makeClockedTask(1, kContinuous, 5e5, 100'000);
    set(kAOTransferMechanism, kTransferByInterrupt);
    ASSERT_EQ(task->write(bench.makeSine(100'000, 1)), 0) << task->report();
    ASSERT_EQ(task->start(), 0) << task->report();
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt, kTransferImmediate}) {
        tUserTask input(u"Dev1/ai0", kAnalogInputChannel);
        EXPECT_EQ(input.setTiming(kSampleTimingType, kSampleClock), 0);
        EXPECT_EQ(input.setTiming(kSampleClockSource, tWString(u"PFI3")), 0);
        EXPECT_EQ(input.setChannel(kAITransferMechanism, mechanism), 0);
        ASSERT_EQ(input.start(), 0) << input.report();
        EXPECT_EQ(input.stop(), 0) << input.report();
        // The expected code says that the wait ran out, which for a continuous task means that it
        // still runs. Missed interrupts would end the task with another error, so the exact code
        // matters here.
        EXPECT_EQ(task->waitUntilDone(50), -200474) << mechanism << ": " << task->report();
    }
}

TEST_F(OutputTask, StartsWithADigitalEdge)
{
    constexpr u32 kPFI0 = 1, kScans = 100;
    makeClocked(kFinite, kScans);
    setTiming(kStartTriggerType, kDigitalEdge);
    setTiming(kStartTriggerDigitalSource, tWString(u"/Dev1/PFI0"));
    const std::vector<double> sine = bench.makeSine(kScans, 1);
    // The second run proves that the trigger is armed anew by each start. Recorded outputs are
    // cleared after the write and before the start, so that the check for emptiness covers just
    // the time of waiting.
    for (u32 run = 0; run < 2; ++run) {
        ASSERT_EQ(task->write(sine), 0) << task->report();
        bench.board.outputs.clear();
        ASSERT_EQ(task->start(), 0) << task->report();
        bench.wait(tDrivenBoard::kMillisecond);
        EXPECT_TRUE(bench.board.outputs.empty());
        bench.board.pulse(kPFI0);
        EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
        bench.expectWaveform(sine, 1, kScans);
        EXPECT_EQ(task->stop(), 0) << task->report();
    }
    ASSERT_EQ(task->write(sine), 0) << task->report();
    ASSERT_EQ(task->start(), 0) << task->report();
    // A stop before the trigger yields a positive code, a warning and not an error, as the finite
    // task has not put out its samples. The wait afterwards repeats it.
    EXPECT_EQ(task->stop(), 200010) << "it never began";
    EXPECT_EQ(task->waitUntilDone(), 200010);
}

TEST_F(OutputTask, StartsWhenAVoltageRises)
{
    constexpr u32 kScans = 100;
    makeClocked(kFinite, kScans);
    setTiming(kStartTriggerType, kAnalogEdge);
    setTiming(kStartTriggerAnalogSource, tWString(u"APFI0"));
    setTiming(kStartTriggerLevel, 50.0);
    EXPECT_LT(task->verify(), 0) << "no voltage that the terminal can have";
    setTiming(kStartTriggerLevel, 4.0);
    // The start level is valid again by now, so the refusal can come from the pause level alone.
    // Taking the pause trigger away afterwards makes its bad level irrelevant.
    setTiming(kPauseTriggerType, kAnalogLevel);
    setTiming(kPauseTriggerLevel, 50.0);
    EXPECT_LT(task->verify(), 0) << "only the pause trigger is wrong";
    setTiming(kPauseTriggerType, kNone);
    setTiming(kStartTriggerLevel, 5.0);
    const std::vector<double> sine = bench.makeSine(kScans, 1);
    for (u32 run = 0; run < 2; ++run) {
        // The voltage has to be back below the level of 5 V before the start, as the trigger wants
        // a rise. Left at 6 V from the run before, it would give none.
        bench.board.setAPFI(0, 0.0);
        ASSERT_EQ(task->write(sine), 0) << task->report();
        bench.board.outputs.clear();
        ASSERT_EQ(task->start(), 0) << task->report();
        bench.wait(tDrivenBoard::kMillisecond);
        EXPECT_TRUE(bench.board.outputs.empty());
        bench.board.setAPFI(0, 6.0);
        EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
        bench.expectWaveform(sine, 1, kScans);
        EXPECT_EQ(task->stop(), 0) << task->report();
    }
}

TEST_F(OutputTask, RestsWhileALevelHolds)
{
    constexpr u32 kPFI1 = 1 << 1;
    makeClocked(kContinuous, 100);
    setTiming(kPauseTriggerType, kDigitalLevel);
    setTiming(kPauseTriggerDigitalSource, tWString(u"/Dev1/PFI1"));
    ASSERT_EQ(task->write(bench.makeSine(100, 1)), 0) << task->report();
    ASSERT_EQ(task->start(), 0) << task->report();
    // The high level is the bit of the terminal itself, so the values are 0 and 2. At 1e4 updates
    // per second, 10 ms hold 100 of them, give or take one at the edges; the third pass shows that
    // the task goes on without a restart.
    for (const u32 level : {0u, kPFI1, 0u}) {
        bench.board.setPFI(kPFI1, level);
        bench.board.outputs.clear();
        bench.wait(10 * tDrivenBoard::kMillisecond);
        EXPECT_NEAR(bench.board.outputs.size(), level ? 0 : 100, 1);
    }
}

// The input wants three terminals that the output uses in three ways: PFI0 as trigger source, PFI5
// for the exported trigger and PFI6 for the exported clock. After the change to on-demand writes
// all three must be free, or the input's commit still fails. The export settings stay on the
// output task, so the second pass can claim the terminals again.
TEST_F(OutputTask, LeavesTheTerminalsOfItsClockedRuns)
{
    tUserTask input(u"Dev1/ai0", kAnalogInputChannel);
    EXPECT_EQ(input.setTiming(kSampleClockExport, std::vector<tWString>{u"PFI0", u"PFI5", u"PFI6"}), 0);
    makeClocked(kFinite, 100);
    setTiming(kSampleClockExport, std::vector<tWString>{u"PFI6"});
    for (u32 run = 0; run < 2; ++run) {
        setTiming(kSampleTimingType, kSampleClock);
        setTiming(kStartTriggerType, kDigitalEdge);
        setTiming(kStartTriggerDigitalSource, tWString(u"/Dev1/PFI0"));
        setTiming(kStartTriggerExport, std::vector<tWString>{u"PFI5"});
        EXPECT_EQ(task->commit(), 0) << task->report();
        EXPECT_EQ(input.commit(), -50103);

        setTiming(kSampleTimingType, kOnDemand);
        setTiming(kStartTriggerType, kNone);
        EXPECT_EQ(task->write({1.0}), 0) << task->report();
        EXPECT_EQ(input.commit(), 0) << input.report();
        EXPECT_EQ(input.uncommit(), 0) << input.report();
    }
}

// --- ways of the samples

TEST_F(OutputTask, ForgetsTheBufferThatItChose)
{
    // The 1000 comes from the samples per channel, not from the user. It must go when the
    // mechanism changes to one without a buffer; kept like a user's wish, it would stand in the
    // way of the second verify().
    makeClocked(kContinuous, 1000);
    set(kAOTransferMechanism, kTransferByDMA);
    EXPECT_EQ(task->verify(), 0) << task->report();
    EXPECT_EQ(task->getDevice<u32>(kOutputBufferSize), 1000u);
    set(kAOTransferMechanism, kTransferImmediate);
    EXPECT_EQ(task->verify(), 0) << task->report();

    // What is written first makes a buffer only where one is of use.
    EXPECT_EQ(task->write({1, 2, 3}), 0) << task->report();
    EXPECT_EQ(task->getDevice<u32>(kOutputBufferSize), 0u);
    EXPECT_EQ(task->start(), 0) << task->report();
    bench.wait(tDrivenBoard::kMillisecond);
    EXPECT_NEAR(bench.board.getOutput(0), 3, bench.tolerance);
}

TEST_F(OutputTask, CountsTheSamplesOfLargeBuffers)
{
    // Two channels times 0x80000000 samples are 2^32, which wraps to 0 in 32 bits. The count has
    // to be made in a wider type for the task to reach the right refusal.
    task = bench.makeClockedTask(2, kFinite, 1e4, 1);
    EXPECT_EQ(task->setDevice(kOutputBufferSize, 0x80000000), 0);
    EXPECT_EQ(task->verify(), -200077) << "one sample is no waveform";
}

TEST_F(OutputTask, ChangesHowItsSamplesTravel)
{
    constexpr u32 kScans = 300;
    const std::vector<double> sine = bench.makeSine(kScans, 1);
    // Fatal checks inside these lambdas leave just the lambda, so the test goes on with the next
    // mechanism after a failure.
    const auto play = [&] {
        ASSERT_EQ(task->write(sine), 0) << task->report();
        bench.board.outputs.clear();
        ASSERT_EQ(task->start(), 0) << task->report();
        EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
        EXPECT_EQ(task->stop(), 0) << task->report();
        bench.expectWaveform(sine, 1, kScans);
    };
    // Switches to on-demand timing for one value and back to the sample clock, so that the calls
    // around it find the clocked task as they left it.
    const auto writeOnce = [&] {
        setTiming(kSampleTimingType, kOnDemand);
        ASSERT_EQ(task->write({2.0}), 0) << task->report();
        EXPECT_NEAR(bench.board.getOutput(0), 2.0, bench.tolerance);
        setTiming(kSampleTimingType, kSampleClock);
    };
    makeClocked(kFinite, kScans);
    play();
    set(kIsMemoryMapped, u32{1}); // which no buffer goes with
    writeOnce();
    EXPECT_EQ(task->write(sine), -200169);
    set(kIsMemoryMapped, u32{0});
    set(kAOTransferMechanism, kTransferByInterrupt);
    play();
    set(kAOTransferMechanism, kTransferByDMA);
    play();
    set(kAOTransferMechanism, kTransferImmediate);
    writeOnce();
}

TEST_F(OutputTask, StreamsUntilNothingIsLeft)
{
    constexpr u32 kScans = 300, kWrites = 20;
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
        makeClocked(kContinuous, kScans);
        set(kAOTransferMechanism, mechanism);
        EXPECT_EQ(task->setDevice(kRegenerationMode, kDoNotRegenerate), 0) << task->report();
        const std::vector<double> sine = bench.makeSine(kScans, 1);
        ASSERT_EQ(task->write(sine), 0) << task->report();
        bench.board.outputs.clear();
        ASSERT_EQ(task->start(), 0) << task->report();
        // Counts from 1 because the first of the 20 writes came before the start. Together they
        // make 6000 updates, and as old samples may not be repeated, the wait ends in an error
        // once the last is out. The same sine each time lets the comparison run over all of them.
        for (u32 i = 1; i < kWrites; ++i) ASSERT_EQ(task->write(sine), 0) << task->report();
        EXPECT_LT(task->waitUntilDone(), 0) << "the outputs want more";
        bench.expectWaveform(sine, 1, kWrites * kScans);
    }
}

TEST_F(OutputTask, PutsOutNothingOfAnEarlierWaveform)
{
    makeClocked(kContinuous, 100);
    ASSERT_EQ(task->write(bench.makeSine(100, 1)), 0) << task->report();
    ASSERT_EQ(task->start(), 0) << task->report();
    // 1 ms plays about 10 of the 100 samples, so most of the waveform is still unplayed at the
    // stop. None of it may come out in place of the single value.
    bench.wait(tDrivenBoard::kMillisecond);
    EXPECT_EQ(task->stop(), 0) << task->report();

    setTiming(kAcquisitionType, kHardwareTimedSinglePoint);
    ASSERT_EQ(task->write({3.0}), 0) << task->report();
    ASSERT_EQ(task->start(), 0) << task->report();
    bench.wait(tDrivenBoard::kMillisecond);
    EXPECT_NEAR(bench.board.getOutput(0), 3.0, bench.tolerance);
}

// Whatever was written for and during the last run, and however much.
TEST_F(OutputTask, BeginsEachRunWithTheWaveformWrittenForIt)
{
    constexpr u32 kTotal = 20;
    for (const i32 acquisition : {kContinuous, kFinite})
        for (const u32 ownBuffer : {0, 60}) {
            SCOPED_TRACE(testing::Message() << acquisition << ", buffer " << ownBuffer);
            makeClocked(acquisition, kTotal);
            if (ownBuffer) {
                EXPECT_EQ(task->setDevice(kOutputBufferSize, ownBuffer), 0) << task->report();
            }
            // Waveforms as long as the total, shorter and longer follow each other on one task.
            // With 10 scans the 20 compared updates show it twice; with 30 they show its first 20.
            for (const u32 scans : {20, 20, 10, 30}) {
                const std::vector<double> sine = bench.makeSine(scans, 1);
                ASSERT_EQ(task->write(sine), 0) << task->report();
                bench.board.outputs.clear();
                ASSERT_EQ(task->start(), 0) << task->report();
                bench.wait(tDrivenBoard::kMillisecond);
                // These 7 samples arrive after about 10 updates. They may alter neither the first
                // 20 updates of this run nor the start of the next one.
                EXPECT_EQ(task->write(bench.makeSine(7, 1)), 0) << task->report();
                bench.wait(3 * tDrivenBoard::kMillisecond);
                EXPECT_GE(task->stop(), 0) << task->report();
                bench.expectWaveform(sine, 1, kTotal);
            }
        }
}

// The buffer of the commit stays where it holds all that is written.
TEST_F(OutputTask, PlaysAWaveformThatIsWrittenAfterACommit)
{
    constexpr i32 kLeftOpen = 0;
    constexpr struct {
        i32 mechanism;
        u32 scans, pieces;
    } kCases[] = {{kLeftOpen, 300, 1}, {kTransferByDMA, 300, 3}, {kTransferByDMA, 3000, 1}};
    for (const auto& row : kCases) {
        SCOPED_TRACE(&row - kCases);
        makeClocked(kFinite, row.scans);
        if (row.mechanism != kLeftOpen) set(kAOTransferMechanism, row.mechanism);
        EXPECT_EQ(task->commit(), 0) << task->report();
        const std::vector<double> sine = bench.makeSine(row.scans, 1);
        // The scans must divide evenly by the pieces, or the iterator would step past the end.
        // Three pieces of 300 are 100 samples each, written one after the other into the buffer of
        // the commit.
        for (auto at = sine.begin(); at != sine.end(); at += row.scans / row.pieces)
            ASSERT_EQ(task->write({at, at + row.scans / row.pieces}), 0) << task->report();
        bench.board.outputs.clear();
        ASSERT_EQ(task->start(), 0) << task->report();
        EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
        bench.expectWaveform(sine, 1, row.scans);
    }
}

// But no buffer stays that a longer waveform has had, whatever came of that.
TEST_F(OutputTask, RepeatsWhatIsWrittenAfterALaterCommit)
{
    constexpr u32 kScans = 50, kStillOnTheirWay = 8200; // at most a FIFO of old samples
    for (const bool wasRefused : {true, false})
        for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
            SCOPED_TRACE(testing::Message() << mechanism << ", refused " << wasRefused);
            makeClocked(kContinuous, kScans);
            set(kAOTransferMechanism, mechanism);
            // Either way the task has met 100 samples, twice its own count: once refused, because
            // 11 V is out of range, and once played. A buffer kept at that length would still hold
            // other values beside the 50 new ones.
            if (wasRefused) {
                EXPECT_EQ(task->write(std::vector<double>(2 * kScans, 11)), -200077);
            } else {
                ASSERT_EQ(task->write(bench.makeSine(2 * kScans, 1)), 0) << task->report();
                ASSERT_EQ(task->start(), 0) << task->report();
                EXPECT_EQ(task->stop(), 0) << task->report();
            }
            setTiming(kSampleRate, 2e4);
            EXPECT_EQ(task->commit(), 0) << task->report();
            ASSERT_EQ(task->write(std::vector<double>(kScans, 1)), 0) << task->report();
            ASSERT_EQ(task->start(), 0) << task->report();
            bench.board.outputs.clear();
            ASSERT_EQ(task->write(std::vector<double>(kScans, 2)), 0) << task->report();
            // At 2e4 an update takes 50 microseconds, so the wait covers 8200 + 150 updates. From
            // number 8200 on, 100 updates must all be 2; a leftover 1 or an old sine sample would
            // show.
            bench.wait((kStillOnTheirWay + 3 * kScans) * 50 * tDrivenBoard::kMicrosecond);
            bench.expectWaveform({2}, 1, 2 * kScans, kStillOnTheirWay);
        }
}

TEST_F(OutputTask, TakesAStreamInPiecesAfterALaterCommit)
{
    constexpr u32 kScans = 1000;
    const std::vector<double> sine = bench.makeSine(kScans, 1);
    makeClocked(kFinite, kScans);
    EXPECT_EQ(task->setDevice(kRegenerationMode, kDoNotRegenerate), 0) << task->report();
    ASSERT_EQ(task->write(sine), 0) << task->report();
    setTiming(kSampleRate, 2e4);
    EXPECT_EQ(task->commit(), 0) << task->report();
    // After the later commit the samples come in two halves of 500. The full waveform written
    // before that commit may neither count toward the 1000 nor be put out ahead of them.
    for (const u32 first : {0u, kScans / 2})
        ASSERT_EQ(task->write({&sine[first], &sine[first] + kScans / 2}), 0) << task->report();
    bench.board.outputs.clear();
    ASSERT_EQ(task->start(), 0) << task->report();
    EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
    bench.expectWaveform(sine, 1, kScans);
}

// The board goes round its whole memory.
TEST_F(OutputTask, RepeatsFromOnboardMemoryWhatIsWrittenAfterACommit)
{
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
        makeClocked(kContinuous, 300);
        set(kAOUseOnlyOnboardMemory, u32{1});
        set(kAOTransferMechanism, mechanism);
        for (const u32 scans : {300, 70}) {
            SCOPED_TRACE(testing::Message() << mechanism << ", " << scans);
            // The rate differs between the passes, so each commit has a change to take up. At
            // 10'070 updates per second, 110 ms give about 1107, just over the 1100 that are
            // compared; at 10'300 there are some more.
            setTiming(kSampleRate, 1e4 + scans);
            EXPECT_EQ(task->commit(), 0) << task->report();
            const std::vector<double> sine = bench.makeSine(scans, 1);
            ASSERT_EQ(task->write(sine), 0) << task->report();
            bench.board.outputs.clear();
            ASSERT_EQ(task->start(), 0) << task->report();
            bench.wait(110 * tDrivenBoard::kMillisecond);
            EXPECT_EQ(task->stop(), 0) << task->report();
            bench.expectWaveform(sine, 1, 1100);
        }
    }
}

TEST_F(OutputTask, LosesNothingToAWriteThatIsRefused)
{
    constexpr u32 kScans = 100;
    const std::vector<double> sine = bench.makeSine(kScans, 1);
    makeClocked(kContinuous, kScans);
    // In the first pass nothing was written before the refusal; in the second the sine of the last
    // run is there and is not written again. The values 1 and 2 are in range, but as 11 is not,
    // none of the three may be kept.
    for (const bool isFirst : {true, false}) {
        EXPECT_EQ(task->write({1, 2, 11}), -200077);
        if (isFirst) {
            ASSERT_EQ(task->write(sine), 0) << task->report();
        }
        bench.board.outputs.clear();
        ASSERT_EQ(task->start(), 0) << task->report();
        bench.wait((2 * kScans + 1) * 100 * tDrivenBoard::kMicrosecond);
        EXPECT_EQ(task->stop(), 0) << task->report();
        bench.expectWaveform(sine, 1, 2 * kScans);
    }
}

// In each run; the others keep their places.
TEST_F(OutputTask, TakesNewSamplesForAPartOfItsWaveform)
{
    // The number of skipped updates must be a multiple of the scans: 8200 / 100 = 82 whole
    // periods, so the comparison starts at the first sample of the waveform.
    constexpr u32 kScans = 100, kPart = 10, kStillOnTheirWay = 8200; // at most a FIFO of old samples
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
        makeClocked(kContinuous, kScans);
        set(kAOTransferMechanism, mechanism);
        std::vector<double> waveform = bench.makeSine(kScans, 1);
        ASSERT_EQ(task->write(waveform), 0) << task->report();
        for (const u32 run : {0, 1, 2}) {
            SCOPED_TRACE(testing::Message() << mechanism << ", run " << run);
            bench.board.outputs.clear();
            ASSERT_EQ(task->start(), 0) << task->report();
            if (run > 0) {
                const std::vector<double> part(kPart, run);
                EXPECT_EQ(task->write(part), 0) << task->report();
                // Mirrors where the new samples should land. The place goes on from run to run:
                // the ten 1s of run 1 replace samples 0 to 9, the ten 2s of run 2 samples 10 to
                // 19, and the rest stays sine.
                std::ranges::copy(part, waveform.begin() + (run - 1) * kPart);
            }
            bench.wait((kStillOnTheirWay + 2 * kScans + 1) * 100 * tDrivenBoard::kMicrosecond);
            bench.expectWaveform(waveform, 1, 2 * kScans, kStillOnTheirWay);
            EXPECT_EQ(task->stop(), 0) << task->report();
        }
    }
}

// Two writes to two channels must leave two recorded updates, not four, which shows that both
// outputs changed in one go. The opposite signs would reveal swapped channels.
TEST_F(OutputTask, ChangesAllOutputsTogether)
{
    task = bench.makeTask(2);
    setTiming(kUpdatesTogether, u32{1});
    for (const double volts : {1.0, 3.0}) {
        ASSERT_EQ(task->write({volts, -volts}), 0) << task->report();
        EXPECT_NEAR(bench.board.getOutput(0), volts, bench.tolerance);
        EXPECT_NEAR(bench.board.getOutput(1), -volts, bench.tolerance);
    }
    EXPECT_EQ(bench.board.outputs.size(), 2u);
    EXPECT_EQ(task->setDevice(kOutputBufferSize, u32{10}), 0);
    EXPECT_EQ(task->verify(), -200217) << "no clock would empty the buffer";
}

// Walks one task through combinations that exclude each other, each step curing or changing what
// the last one was refused for. The setters mostly accept the values and verify() judges them
// together, so the order of the steps decides which code is expected.
TEST_F(OutputTask, RefusesWhatDoesNotFitTogether)
{
    makeClocked(kContinuous, 1000);
    EXPECT_EQ(task->setDevice(kRegenerationMode, kDoNotRegenerate), 0) << task->report();
    set(kAOUseOnlyOnboardMemory, u32{1});
    EXPECT_EQ(task->verify(), -200656);
    EXPECT_EQ(task->setDevice(kRegenerationMode, kRegenerate), 0);
    EXPECT_EQ(task->setDevice(kOutputBufferSize, u32{8192}), 0);
    EXPECT_EQ(task->verify(), -200341) << "more than the FIFO holds";
    set(kAOUseOnlyOnboardMemory, u32{0});
    // The same 8192 samples are fine once the buffer need not fit on the board. They then clash
    // with on-demand timing and with single points, which take no buffer.
    EXPECT_EQ(task->verify(), 0) << task->report();
    setTiming(kSampleTimingType, kOnDemand);
    EXPECT_EQ(task->verify(), -200217);
    setTiming(kSampleTimingType, kSampleClock);
    setTiming(kAcquisitionType, kHardwareTimedSinglePoint);
    EXPECT_EQ(task->verify(), -200690);
    setTiming(kAcquisitionType, kContinuous);
    EXPECT_EQ(task->setDevice(kOnboardOutputBufferSize, u32{4000}), 0) << task->report();
    EXPECT_EQ(task->verify(), -200077);
    EXPECT_EQ(task->setDevice(kOnboardOutputBufferSize, u32{8191}), 0);
    EXPECT_EQ(task->verify(), 0) << task->report();

    // A channel that the task already has and one that it cannot have are both refused, and the
    // task must stay valid as it was.
    EXPECT_EQ(task->create(u"Dev1/ao0", kAnalogOutputChannel), -200371);
    EXPECT_LT(task->create(u"Dev1/ao7", kAnalogOutputChannel), 0);
    EXPECT_EQ(task->verify(), 0) << task->report();
}
}
