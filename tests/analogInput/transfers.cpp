// Samples on their way to a reader: each way delivers them in order, and survives whatever ends a run.
#include "platform/qvvoskp/iSchedulerAction.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "tests/analogInput/transferWays.h"

using namespace nQVUJP100;
using namespace nQVUJRLP100;

namespace {
// Runs the same tests over a table of ways to move samples, from finite and continuous runs to
// overflows, cancelled reads and a board that disappears. Each test gets its way from this factory
// through the row's function pointer, as the way needs a bench that exists only once the fixture
// is built. The fixture's helpers keep the order of calls between the subsystem and the way. Input
// 1 yields its own conversion count, so a lost, repeated or stale scan shows up as a wrong number
// in expectNext.
template <class Way> std::unique_ptr<tWay> make(tAnalogInputBench& bench)
{
    return std::make_unique<Way>(bench);
}

constexpr i32 kNoMoreData = -200278, kTimedOut = -200474;

struct tWayRow {
    const char* name;
    tAITransferMechanism mechanism;
    std::unique_ptr<tWay> (*make)(tAnalogInputBench&);
    i32 afterEnd;  // what a reader gets when all scans of a run have been read,
    i32 afterStop; // and when the run was stopped before its end
};
// The test framework finds this overload and prints the row's name in messages instead of its raw
// bytes.
void PrintTo(const tWayRow& row, std::ostream* stream)
{
    *stream << row.name;
}
// clang-format off
constexpr tWayRow kWays[] = {
    {"DMA",                      kDMATransfer,          make<tDMAWay>,                kNoMoreData, kNoMoreData},
    {"interrupts",               kInterruptTransfer,    make<tInterruptWay>,          kNoMoreData, kNoMoreData},
    {"immediate, polled",        kImmediateTransfer,    make<tImmediateWay<kPoll>>,   kNoMoreData, kTimedOut},
    {"immediate, blocked",       kImmediateTransfer,    make<tImmediateWay<kBlock>>,  kNoMoreData, kTimedOut},
    {"immediate, yielding",      kImmediateTransfer,    make<tImmediateWay<kYield>>,  kNoMoreData, kTimedOut},
    {"immediate DMA, polled",    kImmediateDMATransfer, make<tImmediateDMAWay<0, 0>>, 0,           0},
    {"immediate DMA, blocked",   kImmediateDMATransfer, make<tImmediateDMAWay<1, 0>>, 0,           0},
    {"immediate DMA, yielding",  kImmediateDMATransfer, make<tImmediateDMAWay<0, 1>>, 0,           0},
    {"sample clock, polled",     kImmediateTransfer,    make<tClockWay<1>>,           kTimedOut,   kTimedOut},
    {"sample clock, interrupts", kImmediateTransfer,    make<tClockWay<0>>,           kTimedOut,   kTimedOut},
};
// clang-format on

struct AnalogInputTransfers : testing::TestWithParam<tWayRow>, tAnalogInputBench {
    // Input 1 counts its conversions, so that every scan is another one.
    AnalogInputTransfers()
    {
        // At +-10 V a code is worth 10 / 32768 V, so conversion n reads back as code n: the fourth
        // one returns 30 / 32768 V and is read as 3.
        board.setInput(1, [this](u64) { return conversions++ * 10 / 32768.0; });
    }

    void commit(u32 scans)
    {
        configure(GetParam().mechanism, {1, 3}, scans);
        // 500 ticks of 50 ns. Both conversions still fit, at 1 us and 11 us after the sample
        // clock.
        timing.timing.sampleClockDivisor = 500; // a scan each 25 us
        apply();
        way->link(status);
        ai.commit(status);
    }
    void start()
    {
        // The way is armed first, so that its buffer or sink is ready when the subsystem starts to
        // deliver.
        way->arm(status);
        ai.arm(status);
        // Nothing is converted before the start, so the counter can be reset here and the run's
        // first scan is 0.
        conversions = 0;
        expected = 0;
        ai.start(status);
        ASSERT_EQ(status.code, 0);
    }
    // The subsystem stops first; otherwise it could still deliver to a way that is already down.
    void disarm()
    {
        ai.disarm(status);
        way->disarm(status);
    }
    void uncommit()
    {
        ai.uncommit(status);
        way->unlink(status);
    }

    // Checks pairs of input 1 and input 3. The expected count goes on from call to call, so a gap
    // between two reads is found as well as one within a read.
    void expectNext(const std::vector<i16>& samples)
    {
        ASSERT_EQ(samples.size() % 2, 0u);
        for (std::size_t i = 0; i < samples.size(); i += 2) {
            ASSERT_EQ(samples[i], expected++);
            ASSERT_EQ(samples[i + 1], codeOf(3));
        }
    }
    void expectScans(u32 scans)
    {
        const std::vector<i16> samples = way->read(scans, status);
        ASSERT_EQ(status.code, 0);
        ASSERT_EQ(samples.size(), 2 * scans);
        expectNext(samples);
    }
    // Reads until an error, an empty read or a failed check, and returns the last code, 0 if the
    // reads just run dry. It uses a status of its own so that the expected error does not spoil
    // the fixture's. The check for a failure is needed because an ASSERT leaves only expectNext,
    // and this loop would go on.
    i32 readToEnd()
    {
        for (tStatus2 reading;;) {
            const std::vector<i16> samples = way->read(10, reading);
            expectNext(samples);
            if (reading.code || samples.empty() || HasFatalFailure()) return reading.code;
        }
    }
    // A whole small run from commit to unlink, which shows that the test before it left nothing
    // behind. It must be called with nothing committed.
    void expectGoodRun()
    {
        commit(20);
        start();
        expectScans(20);
        disarm();
        uncommit();
        EXPECT_EQ(status.code, 0);
    }

    u32 conversions = 0;
    i16 expected = 0;
    // Declared last, so it is built after the bench it refers to and destroyed before it.
    const std::unique_ptr<tWay> way = GetParam().make(*this);
};

TEST_P(AnalogInputTransfers, FiniteRunsDeliverAllScansAndEndOnce)
{
    commit(300);
    for (u32 run = 0; run < 2; ++run) {
        start();
        expectScans(100);
        expectScans(200);
        EXPECT_EQ(readToEnd(), GetParam().afterEnd);
        // Gives an end that is wrongly told twice the time to arrive.
        wait(20 * kMillisecond);
        EXPECT_EQ(way->ends, 1u);
        // A stop after the run is complete must not tell the end again.
        ai.stop(status);
        disarm();
        EXPECT_EQ(way->ends, 1u);
        EXPECT_EQ(status.code, 0);
    }
    uncommit();
    expectGoodRun();
}

TEST_P(AnalogInputTransfers, ContinuousRunsGoOnUntilTheyAreStopped)
{
    commit(kEndless);
    for (u32 run = 0; run < 2; ++run) { // the second one must not see what the first one left
        start();
        // 50 times 100 scans at 25 us each are 125 ms of data without a gap.
        for (u32 part = 0; part < 50; ++part) expectScans(100);
        EXPECT_EQ(way->ends, 0u);
        // Leaves about 80 scans unread, so the second run would not begin at 0 if they stayed
        // anywhere.
        wait(2 * kMillisecond);
        ai.stop(status);
        disarm();
        EXPECT_EQ(way->ends, 1u);
        EXPECT_EQ(status.code, 0);
    }
    uncommit();
}

TEST_P(AnalogInputTransfers, WhatIsConfiguredDuringARunWaitsForTheNextCommit)
{
    commit(300);
    start();
    expectScans(100);
    // The new records reach the primitives while the first run goes on. It must still deliver its
    // 300 scans of two inputs.
    configure(GetParam().mechanism, {1, 3, 5}, 7);
    // These options would change how reads behave at once if the primitives used them directly and
    // not a copy taken at commit.
    ai.immediateTransfer.options = {.startsScans = true, .newestScanOnly = true, .skipEndCheck = false};
    ai.immediateTransfer.setWaitMode(kDoNotWait);
    ai.immediateDMATransfer.options = {.newestScanMode = 1, .lateGrace = 0};
    ai.wfnscPrimitive.parameters = {.checkAfterCount = 0};
    frontEnd.scanList.pop_back(); // as many as the way reads
    expectScans(200);
    EXPECT_EQ(readToEnd(), GetParam().afterEnd);
    wait(20 * kMillisecond);
    EXPECT_EQ(way->ends, 1u);
    disarm();
    uncommit();
    // The way's link would leave newestScanOnly set, and the next run would then drop scans.
    ai.immediateTransfer.options = {};
    expectGoodRun();
}

TEST_P(AnalogInputTransfers, ActionsThatComeTwiceOrOutOfOrderLeaveNothingBehind)
{
    commit(kEndless);
    ai.commit(status);
    start();
    expectScans(20);
    ai.arm(status); // while it runs
    ai.commit(status);
    EXPECT_EQ(status.code, 0);
    // Only the way is disarmed here. The subsystem is armed again by start without a disarm in
    // between.
    way->disarm(status);
    start();
    expectScans(20);
    way->disarm(status);
    ai.uncommit(status); // without a disarm
    way->unlink(status);
    EXPECT_EQ(status.code, 0);

    // The first pass follows a transfer that was uncommitted. The second commits the way again and
    // lets another task's commit replace it, which has to remove the old transfer's observers as
    // well.
    for (const bool stillStands : {false, true}) { // the same transfer again, when another task comes
        if (stillStands) commit(kEndless);
        configure(kNoTransfer, {1}, 1);
        ai.commit(status);
        for (const auto source :
             {kAIFIFO, kAIFIFOOverflow, kAIOverrun, kAIRecordEnd, kAIScanEnd, kAIScanStart})
            EXPECT_FALSE(bus.getDispatcher().isInstalled(source)) << "an observer is left: " << source;
        ai.uncommit(status);
        // Only the second pass linked the way again, so only there is something to unlink.
        if (stillStands) way->unlink(status);
    }
    expectGoodRun();
}

TEST_P(AnalogInputTransfers, WhateverEndsARunTheNextOneWorks)
{
    // Each incident hits a run of 1000 scans, or 25 ms, after the first 20. Scans that were
    // delivered before it must still come in order, and then the reader gets this code.
    const struct {
        const char* name;
        std::function<void()> happen;
        i32 code;
    } kIncidents[] = {
        {"overflow", [&] { board.inject(tSimulatedBoard::kAIOverflow); }, -200010},
        {"overrun", [&] { board.inject(tSimulatedBoard::kAIOverrun); }, -200019},
        {"stop before the end", [&] { ai.stop(status); }, GetParam().afterStop},
    };
    for (const auto& incident : kIncidents) {
        SCOPED_TRACE(incident.name);
        commit(1000);
        start();
        expectScans(20);
        incident.happen();
        wait(kMillisecond);
        EXPECT_EQ(readToEnd(), incident.code);
        disarm();
        // An immediate read answers with the loss itself.
        const bool isReadersOwn = GetParam().mechanism == kImmediateTransfer && incident.code != kTimedOut;
        EXPECT_EQ(way->ends, isReadersOwn ? 0u : 1u);
        status.clear(); // the early stop gives a warning

        // The loss of the previous run has to be gone after an arm alone; all 1000 scans are
        // counted from 0 again.
        start(); // without another commit
        expectScans(1000);
        EXPECT_EQ(readToEnd(), GetParam().afterEnd);
        disarm();
        uncommit();
        EXPECT_EQ(status.code, 0);
    }
}

TEST_P(AnalogInputTransfers, AnotherThreadEndsAWaitingRead)
{
    commit(kEndless);
    start();
    expectScans(20);
    // Ends the read from outside after 5 ms. It works on a separate status, so the two threads do
    // not write to the same one.
    nSimulation::tHostThread other([&] {
        wait(5 * kMillisecond);
        dropped([&](tStatus2& scratch) { way->cancel(scratch); });
    });
    const u64 begin = nSimulation::now();
    // 2000 scans would take 50 ms, so a read that is back within 10 ms with fewer samples was
    // ended by the cancel and not by its timeout of 100 ms.
    EXPECT_LT(way->read(2000, status).size(), 2 * 2000u);
    EXPECT_EQ(status.code, 0);
    EXPECT_LT(nSimulation::now() - begin, 10 * kMillisecond);
    // Joined before the disarm, so the cancel cannot reach a way that is being taken down.
    other.join();
    disarm();
    uncommit();
    expectGoodRun();
}

// Test names may hold only letters, digits and underscores and must be unique. "immediate DMA,
// polled" becomes immediateDMApolled.
INSTANTIATE_TEST_SUITE_P(Each, AnalogInputTransfers, testing::ValuesIn(kWays), [](const auto& info) {
    std::string name;
    for (const char letter : std::string(info.param.name))
        if (std::isalpha(letter)) name += letter;
    return name;
});
}

TEST(AnalogInputOnDemand, EachReadStartsItsScans)
{
    for (const tAITimingMode mode : {kSingleSample, kSoftwareTimed}) {
        SCOPED_TRACE(mode);
        tAnalogInputBench bench;
        tImmediateWay<kPoll> way(bench);
        if (mode == kSingleSample)
            bench.configure(kImmediateTransfer, {1}, 1);
        else
            bench.configure(kImmediateTransfer, {1, 3}, 1);
        bench.timing.timing.timingMode = mode;
        bench.apply();
        way.link(bench.status);
        // Brings back the default, which link switched off: each read starts the scans that it
        // returns.
        bench.ai.immediateTransfer.options = {};
        bench.ai.commit(bench.status);
        for (u32 run = 0; run < 2; ++run) {
            way.arm(bench.status);
            bench.ai.arm(bench.status);
            for (const i32 volts : {5, 7}) {
                // If samples were taken before the read, they would show the previous voltage and
                // not the one set next.
                bench.wait(bench.kMillisecond); // nothing is converted meanwhile
                bench.board.setInput(1, volts);
                std::vector<i16> expected;
                for (u32 scan = 0; scan < 3; ++scan) {
                    // codeOf adds 1 V to its argument, so 5 V is asked for as 4: 5 / 10 * 32768 =
                    // 16384.
                    expected.push_back(bench.codeOf(volts - 1));
                    if (mode != kSingleSample) expected.push_back(bench.codeOf(3));
                }
                EXPECT_EQ(way.read(3, bench.status), expected);
            }
            EXPECT_EQ(way.ends, 0u);
            bench.ai.stop(bench.status);
            EXPECT_EQ(way.ends, 1u);
            bench.ai.disarm(bench.status);
        }
        bench.ai.uncommit(bench.status);
        way.unlink(bench.status);
        EXPECT_EQ(bench.status.code, 0);
    }
}

TEST(AnalogInputImmediateDMA, AnActionRunsWithEachScanThatArrives)
{
    // Records the count of each call and keeps a balance of starts and stops. It is declared
    // before the bench, which holds a plain pointer to it, and so outlives it.
    struct tAction final : nQVDOSK110::iSchedulerAction {
        void fire(u64 count, u32) override { fired.push_back(count); }
        void stop(tStatus2&) override { --starts; }
        void start(tStatus2&) override { ++starts; }
        std::vector<u64> fired;
        i32 starts = 0;
    } action;
    tAnalogInputBench bench;
    tImmediateDMAWay<0, 0> way(bench);
    bench.ai.immediateDMATransfer.schedulerAction = &action;
    bench.configure(kImmediateDMATransfer, {1, 3}, 3);
    way.link(bench.status);
    bench.ai.commit(bench.status);
    EXPECT_TRUE(bench.ai.deviceFIFO.dmaInUse);
    bench.ai.arm(bench.status);
    EXPECT_EQ(action.starts, 1);
    bench.ai.start(bench.status);
    bench.wait(bench.kMillisecond);
    bench.ai.disarm(bench.status);
    bench.ai.uncommit(bench.status);
    way.unlink(bench.status);
    EXPECT_FALSE(bench.ai.deviceFIFO.dmaInUse);
    // Each start was matched by a stop, and the counts begin at 0 for the first scan.
    EXPECT_EQ(action.starts, 0);
    EXPECT_EQ(action.fired, (std::vector<u64>{0, 1, 2}));
    EXPECT_EQ(bench.status.code, 0);
}

TEST(AnalogInputTransferEnds, ABoardThatGoesAwayEndsWhatRuns)
{
    for (const tWayRow& row : kWays) {
        SCOPED_TRACE(row.name);
        auto bench = std::make_unique<tAnalogInputBench>();
        const std::unique_ptr<tWay> way = row.make(*bench);
        // The bench's own status would be destroyed together with the bench.
        tStatus2 status;
        bench->configure(row.mechanism, {1}, tAnalogInputBench::kEndless);
        way->link(status);
        bench->ai.commit(status);
        way->arm(status);
        bench->ai.arm(status);
        bench->ai.start(status);
        EXPECT_EQ(way->read(10, status).size(), 10u);
        if (row.mechanism == kDMATransfer) { // the channel is the framework's
            way->disarm(status);
            way->unlink(status);
        }
        EXPECT_EQ(status.code, 0);
        // The run is still going on, neither disarmed nor uncommitted, except that the DMA way has
        // been unlinked. The way's references lead nowhere from here on, so nothing may be called
        // on it.
        bench.reset();
        // Lets time pass in which anything left over from the destroyed bench would still run. The
        // function is static and needs no bench.
        tAnalogInputBench::wait(tAnalogInputBench::kMillisecond);
    }
}
