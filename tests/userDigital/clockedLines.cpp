// Port 0 with a sample clock: samples arrive once each, in order, whatever way they travel.
#include "platform/qvfuxp/tDigChannelExpert.h"
#include "platform/qvwev2p/tRouteSpecifier.h"
#include "tests/support/tLineClock.h"
#include "tests/userDigital/tLinesTask.h"

namespace {
// Clocks port 0 through PFI4 on a simulated board and compares the samples with a running count,
// so that a lost, doubled or misplaced one shows. The parameterized tests run once for each way,
// which pairs a transfer mechanism with an acquisition type, and the first two also go through
// ports of three widths. They share setClock(), then choose the mechanism, start the task, and
// only then let the clock run. The later tests use fixed set-ups and look at what surrounds a
// clocked task: neighbouring lines, the next task, clock edges, released lines and exported
// signals.
struct tWay {
    const char* name;
    i32 mechanism, acquisition;
};
// The names become suffixes of test names, so they must be unique and free of spaces and
// punctuation.
constexpr tWay kWays[] = {
    {"FiniteByDMA", kTransferByDMA, kFinite},
    {"FiniteByInterrupts", kTransferByInterrupt, kFinite},
    {"FiniteAtOnce", kTransferImmediate, kFinite},
    {"ContinuousByDMA", kTransferByDMA, kContinuous},
    {"ContinuousByInterrupts", kTransferByInterrupt, kContinuous},
    {"ContinuousAtOnce", kTransferImmediate, kContinuous},
};
struct tPort { // 0
    tModel model;
    // lines masks the lines the port has, and scanBytes is the size of one sample: one byte for
    // two or eight lines, four for 32.
    u32 lines, scanBytes;
};
const tPort kPorts[] = {{kModelQ307, 0x3, 1}, {kModelQ318, 0xFF, 1}, {kModelQ325, 0xFFFFFFFF, 4}};

struct ClockedLines : testing::TestWithParam<tWay> {
    static constexpr u32 kTotal = 3000; // more than the FIFO holds

    // Takes only the acquisition from the way; the caller must set the mechanism itself where it
    // matters. It is static so that tests outside the fixture can use it too. The period is in
    // nanoseconds, hence 1e9 over it for the rate.
    static void setClock(tLinesTask& task, const tWay& way)
    {
        task.expectGood(task.setTiming(kSampleTimingType, kSampleClock));
        task.expectGood(task.setTiming<tWString>(kSampleClockSource, u"/Dev1/PFI4"));
        task.expectGood(task.setTiming(kSampleRate, 1e9 / kClockPeriod));
        task.expectGood(task.setTiming(kAcquisitionType, way.acquisition));
        task.expectGood(task.setTiming(kSamplesPerChannel, u64{kTotal}));
    }
    static std::vector<u32> getOutputs(const tSimulatedBoard& board)
    {
        std::vector<u32> levels;
        for (const auto& each : board.lineOutputs) levels.push_back(each.levels);
        return levels;
    }
    // The count outgrows narrow ports: on two lines, 5 can only appear as 1. Expected and actual
    // levels are both cut to the lines there are.
    static std::vector<u32> masked(std::vector<u32> levels, u32 lines)
    {
        for (u32& each : levels) each &= lines;
        return levels;
    }
};
}

TEST_P(ClockedLines, AreSampledOnceAClock)
{
    for (const tPort& port : kPorts) {
        tDrivenBoard bench(port.model);
        tLinesTask task(u"Dev1/port0", kDigitalInputChannel, port.scanBytes);
        setClock(task, GetParam());
        task.expectGood(task.setChannel(kDITransferMechanism, GetParam().mechanism));
        for (u32 run = 0; run < 2; ++run) {
            ASSERT_EQ(task.start(), 0) << task.report();
            // The clock comes after the start, since the task must see the count from its
            // beginning. Each run makes its own, because the second expects the same samples
            // again.
            const tLineClock clock(bench.board);
            EXPECT_EQ(masked(task.get(kTotal), port.lines), masked(countUp(kTotal), port.lines))
                << task.report();
            EXPECT_EQ(task.stop(), 0) << task.report();
        }
    }
}

TEST_P(ClockedLines, AreDrivenOnceAClock)
{
    const bool isBuffered = GetParam().mechanism != kTransferImmediate;
    for (const tPort& port : kPorts) {
        tDrivenBoard bench(port.model);
        bench.board.logsWrites = false;
        tLinesTask task(u"Dev1/port0", kDigitalOutputChannel, port.scanBytes);
        setClock(task, GetParam());
        task.expectGood(task.setChannel(kDOTransferMechanism, GetParam().mechanism));
        const std::vector<u32> samples = masked(countUp(kTotal), port.lines);
        for (u32 run = 0; run < 2; ++run) {
            // With a buffer, the whole waveform is written before the start. Immediate transfer
            // has none, so its samples follow in pieces while the clock runs.
            if (isBuffered) {
                EXPECT_EQ(task.put(samples), kTotal) << task.report();
            }
            ASSERT_EQ(task.start(), 0) << task.report();
            // Must happen after the start and before the first clock, so that only clocked samples
            // are compared.
            bench.board.lineOutputs.clear();
            const tLineClock clock(bench.board);
            // Each piece adds 500 samples and the wait uses up 400, so the reserve grows by 100 a
            // round: 100 after the first piece, 600 after the sixth. kTotal must stay a multiple
            // of kPiece, or the iterator would step past the end.
            constexpr u32 kPiece = 500, kAhead = 100; // the FIFO must neither fill up nor run dry
            for (auto at = samples.begin(); !isBuffered && at != samples.end(); at += kPiece) {
                EXPECT_EQ(task.put({at, at + kPiece}), kPiece) << task.report();
                bench.wait((kPiece - kAhead) * kClockPeriod);
            }
            // A finite task ends by itself. A continuous one would go on, so the wait covers
            // exactly the samples still due: all 3000 with a buffer, or the 3000 / 500 * 100 = 600
            // left from the pieces.
            if (GetParam().acquisition == kFinite)
                EXPECT_EQ(task.waitUntilDone(), 0) << task.report();
            else
                bench.wait((isBuffered ? kTotal : kTotal / kPiece * kAhead) * kClockPeriod);
            // Compares whole vectors, so a surplus sample fails the test just like a wrong one.
            EXPECT_EQ(masked(getOutputs(bench.board), port.lines), samples);
            EXPECT_EQ(task.stop(), 0) << task.report();
        }
    }
}

TEST_P(ClockedLines, MayBeTakenAwayFromTheirReader)
{
    tDrivenBoard bench(kModelQ318);
    tLinesTask task(u"Dev1/port0", kDigitalInputChannel);
    setClock(task, GetParam());
    task.expectGood(task.setChannel(kDITransferMechanism, GetParam().mechanism));
    ASSERT_EQ(task.start(), 0) << task.report();
    const u64 begin = nSimulation::now();
    {
        // No clock runs here, so no sample can end the read below. The other thread takes the task
        // away after a millisecond, while the reader is waiting.
        nSimulation::tHostThread other([&] {
            bench.wait(bench.kMillisecond);
            // The thread has its own status because the reader is using the task's at the same
            // time.
            tStatus2 status;
            task.task.uncommit(status);
        });
        EXPECT_TRUE(task.get(10).empty());
    }
    EXPECT_LT(task.status.code, 0);
    // Measured in simulated time: the reader has to notice the loss soon, not wait on for samples
    // that cannot come.
    EXPECT_LT(nSimulation::now() - begin, 50 * bench.kMillisecond);

    // Committing works again, but without a start a read must still end empty and with an error.
    task.expectGood(task.commit());
    EXPECT_TRUE(task.get(1, 10).empty());
    EXPECT_LT(task.status.code, 0) << "the cancelled run has left its mark";
}

INSTANTIATE_TEST_SUITE_P(Each, ClockedLines, testing::ValuesIn(kWays),
                         [](const auto& info) { return info.param.name; });

TEST(ClockedOutput, LeavesTheOtherLinesAlone)
{
    tDrivenBoard bench(kModelQ325);
    tLinesTask fixed(u"Dev1/port0/line1", kDigitalOutputChannel, 4);
    fixed.put({0}), fixed.put({2});
    tLinesTask task(u"Dev1/port0/line0, Dev1/port0/line3", kDigitalOutputChannel, 4);
    ClockedLines::setClock(task, {"", kTransferByDMA, kFinite});
    // Replaces the kTotal that setClock() has just set.
    task.expectGood(task.setTiming(kSamplesPerChannel, u64{16}));
    task.put(countUp(16));
    ASSERT_EQ(task.start(), 0) << task.report();
    bench.board.setLines(~0u, 0);
    for (u32 sample = 0; sample < 16; ++sample) {
        bench.board.pulse(kPFI4);
        EXPECT_EQ(bench.board.getLines(), (sample & 9) | 2);
    }
}

// The port is left to the next task as if nobody had clocked it.
TEST(ClockedLinesTask, IsFollowedByAnyOther)
{
    tDrivenBoard bench(kModelQ318);
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
        for (const i32 direction : {kDigitalOutputChannel, kDigitalInputChannel}) {
            const bool isOutput = direction == kDigitalOutputChannel;
            tLinesTask clocked(u"Dev1/port0", direction);
            ClockedLines::setClock(clocked, {"", mechanism, kContinuous});
            clocked.expectGood(
                clocked.setChannel(isOutput ? kDOTransferMechanism : kDITransferMechanism, mechanism));
            // An output needs samples in its buffer before it starts.
            if (isOutput) clocked.put(countUp(100));
            ASSERT_EQ(clocked.start(), 0) << clocked.report();
            bench.board.pulse(kPFI4);

            // Another one cannot have the clocked part at the same time.
            tLinesTask second(u"Dev1/port0", direction);
            ClockedLines::setClock(second, {"", mechanism, kContinuous});
            EXPECT_LT(second.start(), 0);
        }
        {
            // The inner block ends this task before the input below takes over the port.
            tLinesTask output(u"Dev1/port0", kDigitalOutputChannel);
            // The two patterns are complements, so each of the eight lines has to change.
            output.put({0x5A}), output.put({0xA5});
            EXPECT_EQ(bench.board.getLines(), 0xA5u);
        }
        // Differs from the 0xA5 just put out, so a port that still drove its lines would be
        // noticed.
        bench.board.setLines(0xFF, 0x3C);
        tLinesTask input(u"Dev1/port0", kDigitalInputChannel);
        input.expectGood(input.start());
        EXPECT_EQ(input.get(1), std::vector{0x3Cu});
    }
}

TEST(ClockedLinesTask, KnowsTheEdgesOfItsClock)
{
    tDrivenBoard bench(kModelQ318);
    for (const i32 edge : {kRising, kFalling}) {
        // The clock begins low, so that the first half below brings a rising edge for both
        // settings.
        bench.board.setPFI(0xFFFF, 0);
        tLinesTask task(u"Dev1/port0", kDigitalInputChannel);
        ClockedLines::setClock(task, {"", kTransferByDMA, kContinuous});
        task.expectGood(task.setTiming(kSampleClockEdge, edge));
        ASSERT_EQ(task.start(), 0) << task.report();
        for (u32 half = 0; half < 6; ++half) { // odd levels while the clock is high
            // The lines change before the clock does. Half 0 sets level 0 and raises PFI4 (bit 4,
            // 0x10); half 1 sets level 1 and lowers it. Rising edges therefore take 0, 2, 4 and
            // falling ones 1, 3, 5.
            bench.board.setLines(0xFF, half);
            bench.board.setPFI(0xFFFF, half % 2 ? 0 : 0x10);
        }
        EXPECT_EQ(task.get(3), (edge == kRising ? std::vector<u32>{0, 2, 4} : std::vector<u32>{1, 3, 5}));
    }
}

TEST(ClockedLinesTask, TakesLinesOffTheWire)
{
    tDrivenBoard bench(kModelQ318);
    tLinesTask task(u"Dev1/port0/line0:1", kDigitalOutputChannel);
    ClockedLines::setClock(task, {"", kTransferByDMA, kContinuous});
    // The samples are all the same, so a change of level below can come only from releasing the
    // line.
    task.put({3, 3, 3});
    task.expectGood(task.start());
    bench.board.pulse(kPFI4);
    EXPECT_EQ(bench.board.getLines(), 3u);
    for (const u32 isReleased : {1u, 0u}) {
        const std::vector<tWString> line = {u"Dev1/port0/line1"};
        task.expectGood(task.setChannel(nQVFUX100::kTristateAttributeID, isReleased, line));
        bench.board.pulse(kPFI4);
        EXPECT_EQ(bench.board.getLines(), isReleased ? 1u : 3u);
    }
}

TEST(ClockedLinesTask, ExportsItsSignals)
{
    using nQVWEV220::tRouteSpecifier;
    tDrivenBoard bench(kModelQ318);
    tLinesTask task(u"Dev1/port0", kDigitalInputChannel);
    ClockedLines::setClock(task, {"", kTransferByDMA, kContinuous});
    task.expectGood(task.setTiming(kSampleClockExport, tNames{u"PFI5"}));
    ASSERT_EQ(task.start(), 0) << task.report();
    // lastCompiled holds just the latest route, so it has to be checked before another start
    // replaces it.
    EXPECT_EQ(tRouteSpecifier::lastCompiled.source, u"di/SampleClock");
    EXPECT_EQ(tRouteSpecifier::lastCompiled.destinations, tNames{u"/Dev1/PFI5"});
    task.stop();

    // The clock export stays set on the task. With change detection, the last route must
    // nevertheless be that of the change event.
    task.expectGood(task.setTiming(kSampleTimingType, kChangeDetection));
    task.expectGood(task.setTiming(kRisingEdgeLines, tNames{u"Dev1/port0/line0"}));
    task.expectGood(task.setTiming(kChangeEventExport, tNames{u"PFI6"}));
    ASSERT_EQ(task.start(), 0) << task.report();
    EXPECT_EQ(tRouteSpecifier::lastCompiled.source, u"ChangeDetectionEvent");
    EXPECT_EQ(tRouteSpecifier::lastCompiled.destinations, tNames{u"/Dev1/PFI6"});
}
