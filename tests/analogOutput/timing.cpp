// The timing engine: triggers, pauses, changes of the period, positions, and loops that follow the clock.
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "tests/analogOutput/tOutputBench.h"

using namespace nQVUJP100;
using nQVUJRLP100::nDravik::aoPeriod;

namespace {
constexpr u32 kPFI0 = 1, kPFI1 = 2;
// Half of the 10 µs between two updates at the bench's period, so a window shifted by it opens and
// closes between updates and its count is definite.
constexpr u64 kNotWithAnUpdate = 5 * kMicrosecond; // reading takes time too

// A waveform that repeats for ever.
struct AnalogOutputTiming : testing::Test {
    // The buffer holds 100 sets and wraps, so a run can outlast its content without a refill.
    // Tests that need an end set kAOFinite themselves.
    AnalogOutputTiming()
    {
        bench.source.buffer.configure(100, bench.kSetBytes, 0, 1, bench.status);
        bench.fill(100);
        bench.setEndless();
    }
    // Counts what the board recorded during the wait. Each call moves the simulated time on, so
    // the order of the calls is part of a test.
    std::size_t countUpdates(u64 time) const
    {
        const std::size_t before = bench.board.outputs.size();
        bench.wait(time);
        return bench.board.outputs.size() - before;
    }

    // Has to be declared before the two references, which bind to its members.
    tWaveformBench bench;
    tStatus2& status = bench.status;
    tBaseAOTimingControllerPrimitive& timing = bench.timing;
};

// Periods are in ticks of 50 ns: 20000 of them make a millisecond, so 400 ticks give 50 updates in
// it and 50 ticks give 400. The list ends with 100, which is why the later runs begin with 200
// updates in a millisecond where the first had 100.
TEST_F(AnalogOutputTiming, ThePeriodChangesWhileItRuns)
{
    bench.commit();
    for (u32 run = 0; run < 2; ++run) { // a changed period holds for the next run too
        bench.start();
        EXPECT_EQ(countUpdates(kMillisecond), run ? 200u : 100u);
        for (const u32 period : {50u, 400u, 100u}) {
            timing.setPeriod(period, status);
            EXPECT_EQ(status.code, 0);
            // Asked for directly after the other change, so it must be refused. Were it taken,
            // only 20 updates would come in the millisecond measured below.
            timing.setPeriod(1000, status);
            EXPECT_EQ(status.code, -201261) << "the engine has not taken the last one over";
            status.clear();
            // Gives the engine time to reach an update and take the new period over. The longest
            // old one is 400 ticks, or 20 µs.
            bench.wait(50 * kMicrosecond);
            EXPECT_NEAR(countUpdates(kMillisecond), 20000 / period, 1);
        }
        timing.stop(status);
        bench.expectWaveform(100);
        // The next run begins with the first set again, so the record and the buffer both go back
        // to their beginning.
        bench.board.outputs.clear();
        bench.source.buffer.restart();
    }
    bench.start();
    EXPECT_EQ(countUpdates(kMillisecond), 200u);
    EXPECT_EQ(bench.board.outputs[1].time - bench.board.outputs[0].time, 5 * kMicrosecond);
}

// With a trigger selected, a start only arms the engine. After the trigger, updates come as long
// as neither the line nor setPause holds them.
TEST_F(AnalogOutputTiming, TriggersStartAndPauseIt)
{
    timing.configuration.startTriggerSelect = kPFI0;
    timing.configuration.pauseSelect = kPFI1;
    bench.commit();
    bench.start();
    EXPECT_EQ(countUpdates(kMillisecond), 0u);
    EXPECT_EQ(timing.getState(), kArmed);
    bench.board.setPFI(2, 2); // runs while the line is high
    bench.board.pulse(kPFI0);
    bench.wait(kNotWithAnUpdate);
    EXPECT_EQ(countUpdates(kMillisecond), 100u);
    EXPECT_EQ(timing.getState(), kRunning);

    bench.board.setPFI(2, 0);
    EXPECT_EQ(countUpdates(kMillisecond), 0u);
    bench.board.setPFI(2, 2);
    EXPECT_EQ(countUpdates(kMillisecond), 100u);
    timing.setPause(1, status);
    EXPECT_TRUE(timing.isPauseActive());
    EXPECT_EQ(countUpdates(kMillisecond), 0u);
    timing.setPause(0, status);
    EXPECT_EQ(countUpdates(kMillisecond), 100u);
    EXPECT_EQ(timing.readUpdates(status), bench.board.outputs.size());
    // Three of the windows brought 100 updates each, so the 100 sets of the buffer went round
    // three times.
    bench.expectWaveform(300, 100); // no sample was lost meanwhile
    EXPECT_EQ(status.code, 0);
}

// Four passes make 300 + 3 * 200 = 900 sets. Eight milliseconds bring about 800 of them, so the
// stop comes before the end.
TEST_F(AnalogOutputTiming, AStoppedGenerationKeepsItsPosition)
{
    timing.configuration.sampleMode = kAOFinite;
    timing.configuration.firstPassSamples = 300;
    timing.configuration.laterPassSamples = 200;
    timing.configuration.passCount = 4;
    bench.commit();
    bench.start();
    bench.wait(kNotWithAnUpdate);
    for (u32 i = 0; i < 8; ++i) {
        bench.wait(kMillisecond);
        EXPECT_EQ(timing.getPosition(status), bench.board.outputs.size());
        // The two counters together show one less than what is still to come. With 100 sets out,
        // 199 in this pass and 3 * 200 in the later ones make 799, which is 899 - 100.
        const u32 samplesLeft = timing.readPassSamplesLeft(status) + 200 * timing.readPassesLeft(status);
        EXPECT_EQ(samplesLeft, 899 - bench.board.outputs.size());
    }
    EXPECT_EQ(status.code, 0);
    timing.stop(status);
    EXPECT_EQ(status.code, 200010); // not all of it
    EXPECT_TRUE(status.getDescription());
    for (const bool force : {false, true})
        EXPECT_EQ(timing.getPosition(status, force), bench.board.outputs.size());
    EXPECT_EQ(bench.source.doneCount, 1u);
    EXPECT_EQ(timing.getState(), kCommitted);
}

TEST_F(AnalogOutputTiming, ProgramsAndStopsTheEngineInItsOrder)
{
    constexpr u32 kPause = 0x1AC, kStart = 0x186, kPasses = 0x158, kPeriod = 0x154, kOptions = 0x18C;
    constexpr u32 kStrobes = 0x112, kDMARequests = 0x184, kReload = 0x14E, kLatches = 0x10A;
    // Looks for each offset from the place where the one before was found. The search does not
    // step past a hit, so one write would satisfy the same offset twice in succession; the lists
    // keep another offset between repeats.
    const auto expectOrder = [&](std::initializer_list<u32> offsets) { // among others
        auto next = bench.board.writes.begin();
        for (const u32 offset : offsets) {
            next =
                std::ranges::find(next, bench.board.writes.end(), offset, &tSimulatedBoard::tWrite::offset);
            // A failure leaves only this lambda, and the test goes on after the call.
            ASSERT_NE(next, bench.board.writes.end()) << std::hex << offset;
        }
    };
    timing.configuration.startTriggerSelect = kPFI0;
    timing.configuration.triggerOptionE = 1;
    bench.fifo.setTransferMode(kAOByDMA);
    // The FIFO is committed first and its writes are cleared, so the order found below is that of
    // the timing's own commit.
    bench.fifo.commit(status);
    bench.board.clearWrites();
    timing.commit(status);
    expectOrder({kPause, kStart, kPasses, kPeriod, kOptions});

    bench.start();
    // Without the trigger the stop would meet an engine that is only armed.
    bench.board.pulse(kPFI0);
    bench.wait(kNotWithAnUpdate);
    bench.board.clearWrites();
    timing.stop(status);
    expectOrder({kStrobes, kDMARequests, kStrobes, kReload, kStrobes, kReload, kLatches});
    EXPECT_EQ(status.code, 0);
}

// A refused start must leave intact what was committed: once the engine is ready, the second start
// works without another commit.
TEST_F(AnalogOutputTiming, AnEngineThatIsNotReadyStaysCommitted)
{
    bench.commit();
    bench.board.faults.aoEngineBusy = true;
    bench.start();
    EXPECT_EQ(status.code, -50400);
    EXPECT_EQ(timing.getState(), kCommitted);
    status.clear();
    bench.board.faults.aoEngineBusy = false;
    bench.start();
    EXPECT_EQ(status.code, 0);
    EXPECT_GT(countUpdates(kMillisecond), 0u);
}

TEST_F(AnalogOutputTiming, AnEndWithTwoEventsIsToldOnce)
{
    timing.configuration.sampleMode = kAOFinite;
    timing.configuration.passCount = 1;
    bench.commit();
    bench.start();
    // Both kinds of end are asked for while the run goes on, so two events can stand for the same
    // end.
    timing.rearmForEnd(status);
    timing.rearmForGenerationEnd(status);
    // 400 updates of 10 µs take 4 ms, so the run is over by then.
    bench.wait(5 * kMillisecond);
    EXPECT_EQ(bench.source.doneCount, 1u);
    EXPECT_EQ(bench.source.reasons.size(), 1u);
    EXPECT_EQ(timing.getPosition(status), 400u);
    EXPECT_FALSE(bench.board.isInterruptAsserted());
}

// The total is 7 + 4 * 0x80000000 = 0x200000007. At 10 µs an update such a run would last almost a
// day, so its end is feigned through what the board reads back.
TEST_F(AnalogOutputTiming, LongGenerationsCountPast32Bits)
{
    timing.configuration.sampleMode = kAOFinite;
    timing.configuration.laterPassSamples = 0x80000000;
    timing.configuration.firstPassSamples = 7;
    timing.configuration.passCount = 5;
    timing.configuration.startTriggerSelect = kPFI0;
    bench.commit();
    bench.start();
    // The start's interrupt finds that the end has come as well.
    bench.board.overrideRead(0x106, 16, [] { return 1 << 15 | 1 << 8 | 1 << 7; });
    bench.board.pulse(kPFI0);
    bench.wait(kMicrosecond);
    bench.board.overrideRead(0x106, 16, {});
    EXPECT_EQ(bench.source.doneCount, 1u);
    EXPECT_EQ(timing.getPosition(status), 0x200000007u);
}

// Asked again and again, also in the moment in which the run ends.
TEST_F(AnalogOutputTiming, ThePositionIsThatOfThisRun)
{
    constexpr u32 kSets = 50;
    timing.configuration.sampleMode = kAOFinite;
    timing.configuration.firstPassSamples = kSets;
    timing.configuration.passCount = 1;
    timing.configuration.startTriggerSelect = kPFI0;
    bench.commit();
    // Moves the first question in small steps across the last update, which comes about 49 periods
    // after the first, and across the interrupts that follow it.
    for (u64 delay = 0; delay < 2 * kMicrosecond; delay += 100) {
        // The loop below runs until this count leaves zero.
        bench.source.doneCount = 0;
        bench.start();
        // The run before ended at 50, and none of that may show once the next one is armed.
        EXPECT_EQ(timing.getPosition(status), 0u);
        bench.board.pulse(kPFI0);
        bench.wait((kSets - 1) * bench.kUpdate + delay);
        // Reading takes simulated time, so the run reaches its end while the loop asks. The
        // position may neither go back nor pass 50.
        for (u64 last = 0; bench.source.doneCount == 0;) {
            const u64 position = timing.getPosition(status);
            ASSERT_TRUE(position >= last && position <= kSets) << position;
            last = position;
        }
        ASSERT_EQ(timing.getPosition(status), kSets);
        ASSERT_EQ(timing.getPosition(status, true), kSets);
    }
}

TEST_F(AnalogOutputTiming, AllPassesOfAnEndlessRunAreLikeTheFirst)
{
    // After some 100 updates the run is in its fourth pass of 30. A position that gave later
    // passes another length would not match the outputs.
    timing.configuration.firstPassSamples = 30;
    bench.commit();
    bench.start();
    bench.wait(kMillisecond + kNotWithAnUpdate);
    EXPECT_EQ(timing.getPosition(status), bench.board.outputs.size());
}

TEST_F(AnalogOutputTiming, ARunThatIsOverTakesNoNewPeriod)
{
    timing.configuration.sampleMode = kAOFinite;
    timing.configuration.firstPassSamples = 50;
    timing.configuration.passCount = 1;
    bench.commit();
    bool wasOver = false;
    // The request moves from about 1 µs before the last update to almost 2 µs after it. wasOver
    // proves that the sweep also met a refusal.
    for (u64 delay = 0; delay < 3 * kMicrosecond; delay += 100) {
        bench.board.outputs.clear();
        bench.start();
        bench.wait(49 * bench.kUpdate - kMicrosecond + delay);
        bench.board.clearWrites();
        // 200 ticks are the 10 µs that hold already, so the spacing must stay the same whether the
        // period is taken or not.
        const bool isTaken = timing.setPeriod(200, status);
        wasOver |= !isTaken;
        bench.wait(kMillisecond);
        const auto written = std::ranges::find_if(bench.board.writes, [](const auto& write) {
            return write.offset == aoPeriod[0].offset || write.offset == aoPeriod[1].offset;
        });
        ASSERT_EQ(written != bench.board.writes.end(), isTaken);
        // The first half keeps the end iterator from being followed. A period that was taken must
        // have been written while an update was still to come.
        ASSERT_TRUE(!isTaken || written->time < bench.board.outputs.back().time) << delay;
        ASSERT_EQ(bench.board.outputs.size(), 50u);
        ASSERT_EQ(bench.board.outputs[2].time - bench.board.outputs[1].time, bench.kUpdate) << delay;
    }
    EXPECT_TRUE(wasOver);
    EXPECT_EQ(status.code, 0);
}

// The interrupts of a trigger and of an end have not been served when the run is stopped.
TEST_F(AnalogOutputTiming, EventsOfAStoppedRunDoNotReachTheNext)
{
    timing.configuration.sampleMode = kAOFinite;
    timing.configuration.startTriggerSelect = kPFI0;
    timing.configuration.firstPassSamples = 10;
    timing.configuration.passCount = 1;
    bench.commit();
    bench.start();
    // Switched off only after the start, so that both events happen on the board but are still
    // pending when disarm is called.
    for (const auto source : {nQVUJRLP100::kAOStartTrigger, nQVUJRLP100::kAOGenerationEnd})
        bench.bus.getDispatcher().disable(source, status);
    bench.board.pulse(kPFI0);
    bench.wait(kMillisecond);
    timing.disarm(status);

    bench.board.outputs.clear();
    bench.start();
    bench.wait(kMillisecond);
    // A trigger left over could show as kRunning here, and an end left over could cut the ten
    // updates below short.
    EXPECT_EQ(timing.getState(), kArmed);
    bench.board.pulse(kPFI0);
    bench.wait(kMillisecond);
    EXPECT_EQ(bench.board.outputs.size(), 10u);
    EXPECT_EQ(timing.getPosition(status), 10u);
}

// Another end was asked for, or a pause, when it was over or soon before.
TEST_F(AnalogOutputTiming, ARunLeavesNothingToTheNextTask)
{
    timing.configuration.sampleMode = kAOFinite;
    timing.configuration.firstPassSamples = 50;
    timing.configuration.passCount = 1;
    bench.commit();
    bench.start();
    bench.wait(kMillisecond);
    // The 50 updates took half a millisecond. With the end already past, no interrupt may be
    // enabled to wait for it.
    timing.rearmForEnd(status);
    timing.setPause(1, status);
    EXPECT_FALSE(bench.bus.getDispatcher().isEnabled(nQVUJRLP100::kAORearmedEnd));
    timing.uncommit(status);
    EXPECT_FALSE(timing.isPauseActive());
    timing.updateNowAtomic(status);
    // 50 from the run and one by hand, after uncommit has taken the pause back.
    EXPECT_EQ(bench.board.outputs.size(), 51u);
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogOutputTiming, ACommitTakesBackWhatStands)
{
    bench.fifo.setTransferMode(kAOByDMA);
    bench.fifo.setRegeneration(1, status);
    bench.commit();
    bench.coordinator.start(100 * bench.kSetBytes, status);
    bench.start();
    // A commit during a run ends that run first: its source is told, and no update follows.
    bench.commit();
    EXPECT_EQ(bench.source.doneCount, 1u);
    EXPECT_EQ(countUpdates(kMillisecond), 0u);

    // What runs keeps the options that it was committed with.
    bench.fifo.uncommit(status);
    bench.fifo.setTransferMode(kAOByInterrupt);
    bench.fifo.setRegeneration(0, status);
    bench.source.buffer.restart();
    bench.fifo.commit(status);
    bench.start();
    // Changed in the middle of a run that transfers by interrupt. The stop has to go by the
    // committed mode and not by these new settings.
    bench.fifo.setTransferMode(kAOByCaller);
    timing.configuration.withoutFIFO = 1;
    timing.stop(status);
    EXPECT_EQ(bench.source.reasons.size(), 2u);
    EXPECT_EQ(bench.fifo.getState(), kCommitted);
    bench.fifo.uncommit(status);
    timing.uncommit(status);
    EXPECT_EQ(status.code, 0);

    bench.fifo.disarm(status); // by an engine that ends later
    EXPECT_EQ(bench.fifo.getState(), kIdle);

    bench.fifo.arm(status); // out of order
    bench.fifo.commit(status);
    bench.fifo.uncommit(status);
    EXPECT_FALSE(bench.bus.getDispatcher().isEnabled(nQVUJRLP100::kAOUnderflow));
}

// --- a loop that writes one sample a channel for each update, on a clock from outside

struct AnalogOutputLoop : testing::TestWithParam<u32> { // polling
    // The engine is started before a test begins, with updates that wait for edges at PFI0. The
    // settings come before the commit because that puts them into force.
    AnalogOutputLoop()
    {
        tAOTimingConfiguration& settings = bench.timing.configuration;
        settings.sampleMode = kAOSinglePoint;
        settings.updateSelectA = kPFI0;
        settings.polling = GetParam();
        settings.initialSamples = 2;
        bench.fifo.setTransferMode(kAOByCaller);
        bench.commit();
        bench.start();
    }
    // Both ways of waiting must give the same codes and the same timing, so the tests call only
    // this.
    void waitForClock()
    {
        if (GetParam())
            bench.timing._waitForNextSampleClockPolled(bench.status);
        else
            bench.timing._waitForNextSampleClockInterrupt(bench.status);
    }

    tWaveformBench bench;
};
INSTANTIATE_TEST_SUITE_P(By, AnalogOutputLoop, testing::Values(1, 0),
                         [](const auto& info) { return info.param ? "Polling" : "Interrupt"; });

TEST_P(AnalogOutputLoop, FollowsTheClockAndNoticesWhenItIsLate)
{
    constexpr u64 kPeriod = 100 * kMicrosecond;
    bench.board.clockSignal(kPFI0, kPeriod, 1000);
    EXPECT_FALSE(bench.fifo.hasFirstSample());
    for (i16 i = 0; i < 10; ++i) {
        const i16 set[] = {i, i};
        const u64 before = nSimulation::now();
        waitForClock();
        EXPECT_NEAR(nSimulation::now() - before, kPeriod, 5 * kMicrosecond);
        bench.fifo.writeSamples(set, 2, bench.status);
    }
    EXPECT_EQ(bench.status.code, 0);
    EXPECT_TRUE(bench.fifo.hasFirstSample());
    // Clock edges go by during these two periods without a wait. The next wait reports it, and the
    // three after it must be on time again.
    for (u32 delay = 0; delay < 2; ++delay) { // each is told once
        bench.wait(2 * kPeriod);
        waitForClock();
        EXPECT_EQ(bench.status.code, -209802);
        bench.status.clear();
        for (u32 i = 0; i < 3; ++i) {
            const u64 before = nSimulation::now();
            waitForClock();
            EXPECT_EQ(bench.status.code, 0);
            EXPECT_NEAR(nSimulation::now() - before, kPeriod, 5 * kMicrosecond);
        }
    }

    // The same lateness now gives the positive code, a warning. It takes another commit for the
    // setting to count.
    bench.timing.configuration.lateIsWarning = 1;
    bench.commit();
    bench.start();
    for (u32 i = 0; i < 3; ++i) waitForClock(); // more than may be late
    EXPECT_EQ(bench.status.code, 0);
    bench.wait(2 * kPeriod);
    waitForClock();
    EXPECT_EQ(bench.status.code, 209802);
}

TEST_P(AnalogOutputLoop, EndsWithoutAClock)
{
    // The unit is a millisecond. With no clock connected, a wait can only run into this limit.
    bench.timing.setTimeout(3, bench.status);
    for (u32 i = 0; i < 5; ++i) { // each has the whole time
        const u64 before = nSimulation::now();
        waitForClock();
        EXPECT_EQ(bench.status.code, -200474);
        EXPECT_NEAR(nSimulation::now() - before, 3 * kMillisecond, 10 * kMicrosecond);
        bench.status.clear();
    }
    // The only edge comes after 1 ms, well inside the limit of 3 ms.
    bench.board.clockSignal(kPFI0, kMillisecond, 1); // the first one cannot be late
    waitForClock();
    EXPECT_EQ(bench.status.code, 0);

    bench.timing.setTimeout(0xFFFFFFFF, bench.status);
    nSimulation::tHostThread other([&] {
        bench.wait(kMillisecond);
        bench.timing.abortWait();
    });
    // abortWait is called once and both waits return its code, so an abort stays in force after
    // the first wait that it ended.
    for (u32 i = 0; i < 2; ++i) { // also when the abort came before the wait
        waitForClock();
        EXPECT_EQ(bench.status.code, -224608);
        bench.status.clear();
    }
}
}
