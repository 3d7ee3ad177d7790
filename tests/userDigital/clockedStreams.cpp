// The ways that the samples of one task take, one after the other.
#include "tests/support/tLineClock.h"
#include "tests/userDigital/tLinesTask.h"

namespace {
// Being above 256, it also makes countBytes wrap: sample 256 is 0 again, and the last one, 1499,
// is 219.
constexpr u32 kTotal = 1500; // fits into the FIFO, but not into half of it

struct Streams : testing::Test {
    tDrivenBoard bench{kModelQ318};

    // Callers that want another rate or number of samples set it after this call, because it
    // writes both each time. The number is set for continuous tasks too.
    static void setClock(tLinesTask& task, i32 acquisition)
    {
        task.expectGood(task.setTiming(kSampleTimingType, kSampleClock));
        // The type is spelled out because a bare literal would not be deduced as tWString.
        task.expectGood(task.setTiming<tWString>(kSampleClockSource, u"/Dev1/PFI4"));
        // The period is in nanoseconds, so 1e9 divided by it gives samples per second.
        task.expectGood(task.setTiming(kSampleRate, 1e9 / kClockPeriod));
        task.expectGood(task.setTiming(kAcquisitionType, acquisition));
        task.expectGood(task.setTiming(kSamplesPerChannel, u64{kTotal}));
    }
    // Returns whatever the board has recorded since lineOutputs was last cleared. Tests that
    // compare it therefore clear the record between start and the first clock edge.
    std::vector<u32> getOutputs() const
    {
        std::vector<u32> levels;
        for (const auto& each : bench.board.lineOutputs) levels.push_back(each.levels);
        return levels;
    }
    // A port has eight lines, so a counter written to it or read from it comes back modulo 256.
    // The numbers start at 0.
    static std::vector<u32> countBytes(u32 count)
    {
        std::vector<u32> numbers = countUp(count);
        for (u32& each : numbers) each &= 0xFF;
        return numbers;
    }
};
// Seven entries are the shortest walk through all six ordered pairs of the three mechanisms: each
// one is left for both of the others and entered from both.
constexpr i32 kEachAfterEachOther[] = {kTransferByDMA, kTransferByInterrupt, kTransferImmediate,
                                       kTransferByDMA, kTransferImmediate,   kTransferByInterrupt,
                                       kTransferByDMA};
}

// One task goes through all the passes, so anything a mechanism leaves behind at stop would spoil
// the samples of the next one.
TEST_F(Streams, OfAnInputChangeTheirWay)
{
    tLinesTask task(u"Dev1/port0", kDigitalInputChannel);
    setClock(task, kFinite);
    for (const i32 mechanism : kEachAfterEachOther) {
        task.expectGood(task.setChannel(kDITransferMechanism, mechanism));
        ASSERT_EQ(task.start(), 0) << task.report();
        // The clock comes after the start, so that the count begins with the first sample the task
        // takes. It lives for one pass only and is gone before the mechanism is set again.
        const tLineClock clock(bench.board);
        EXPECT_EQ(task.get(kTotal), countBytes(kTotal)) << task.report();
        EXPECT_EQ(task.stop(), 0) << task.report();
    }
}

// Whatever the buffer, whoever asks for what has come gets it, and nothing is lost meanwhile.
TEST_F(Streams, ByInterruptsKeepUpWithTheirReader)
{
    // With 1100 the buffer is filled four times over by 4400 samples and each read takes half of
    // it. With 4400 it holds them all, and with 10000 it is never filled.
    constexpr struct {
        i32 acquisition;
        u32 bufferSize, atOnce;
        double rate; // as the user tells it
    } kCases[] = {
        {kFinite, 1100, 550, 1e5}, {kContinuous, 1100, 550, 1e5},  {kContinuous, 10000, 10, 100},
        {kFinite, 4400, 100, 1e5}, {kContinuous, 2048, 1024, 1e5},
    };
    constexpr u32 kSamples = 4400;
    for (const auto& row : kCases) {
        SCOPED_TRACE(testing::Message() << "row " << &row - kCases);
        tLinesTask task(u"Dev1/port0", kDigitalInputChannel);
        setClock(task, row.acquisition);
        // These two replace what setClock has just written, so they have to come after it.
        task.expectGood(task.setTiming(kSampleRate, row.rate));
        task.expectGood(task.setTiming(kSamplesPerChannel, u64{kSamples}));
        task.expectGood(task.setChannel(kDITransferMechanism, kTransferByInterrupt));
        task.expectGood(task.setDevice(kInputBufferSize, row.bufferSize));
        ASSERT_EQ(task.start(), 0) << task.report();
        const tLineClock clock(bench.board);
        std::vector<u32> samples;
        // Only whole pieces are read. With 1024 at once the loop ends at 4096 samples, as a fifth
        // piece would need 5120 of the 4400.
        while (samples.size() + row.atOnce <= kSamples) {
            // By the told rate of 100, ten samples would take a tenth of a second. The clock is
            // made from the board alone and does not know that rate, so the data come at its own
            // pace.
            const std::vector<u32> next = task.get(row.atOnce, row.rate < 1000 ? 1 : 1000);
            // It has to end the test here: a failing read that returns nothing would leave the
            // size as it is and the loop would not end.
            ASSERT_EQ(task.status.code, 0) << task.report();
            samples.insert(samples.end(), next.begin(), next.end());
        }
        // Compared with as many as were read, since the last row leaves 304 samples behind.
        EXPECT_EQ(samples, countBytes(static_cast<u32>(samples.size())));
        EXPECT_EQ(task.stop(), 0) << task.report();
    }
}

// As for the input, one task passes through each change of mechanism. Buffered passes write before
// the start, immediate ones after it.
TEST_F(Streams, OfAnOutputChangeTheirWay)
{
    constexpr u32 kFIFOMode = 0x22C; // register
    tLinesTask task(u"Dev1/port0", kDigitalOutputChannel);
    setClock(task, kFinite);
    for (const i32 mechanism : kEachAfterEachOther) {
        SCOPED_TRACE(mechanism);
        const bool isBuffered = mechanism != kTransferImmediate;
        task.expectGood(task.setChannel(kDOTransferMechanism, mechanism));
        // The buffer size is set in each pass, because the task keeps the one of the pass before.
        // Without a buffer, samples go straight to the FIFO.
        task.expectGood(task.setDevice(kOutputBufferSize, isBuffered ? kTotal : 0));
        if (isBuffered) {
            ASSERT_EQ(task.put(countBytes(kTotal)), kTotal) << task.report();
        } else {
            EXPECT_EQ(task.put({1}), 0u) << "the start clears the FIFO";
            // The refused write must also say why, and must not keep the following start from
            // working.
            EXPECT_EQ(task.status.code, -200475) << task.report();
        }
        ASSERT_EQ(task.start(), 0) << task.report();
        if (!isBuffered) {
            // There is no clock yet, so all 1500 samples can be put into the FIFO before the first
            // of them goes out.
            ASSERT_EQ(task.put(countBytes(kTotal)), kTotal) << task.report();
        }
        // Bit 9 of the last value written must be set for DMA and interrupts and clear for
        // immediate transfer. A register that was not written at all counts as clear.
        EXPECT_EQ((bench.board.lastWrite(kFIFOMode).value_or(0) >> 9 & 1) != 0, isBuffered);
        // Drops what earlier passes and the start have recorded, so that the comparison sees
        // clocked samples only.
        bench.board.lineOutputs.clear();
        const tLineClock clock(bench.board);
        EXPECT_EQ(task.waitUntilDone(), 0) << task.report();
        EXPECT_EQ(getOutputs(), countBytes(kTotal));
        // Reading from the output task gives the present state of its lines, here that of the last
        // sample: 1499 & 0xFF = 219.
        EXPECT_EQ(task.get(1), std::vector<u32>{(kTotal - 1) & 0xFF}) << "what the lines show";
        EXPECT_EQ(task.stop(), 0) << task.report();
    }
}

// The computer repeats its buffer, or the FIFO what it holds.
TEST_F(Streams, RepeatAWaveform)
{
    struct tRow {
        i32 mechanism, acquisition;
        u32 onlyOnboard;
    };
    // The eight rows are all combinations of two mechanisms, two acquisition types and memory on
    // board or not. Each is run with both request conditions.
    constexpr tRow kRows[] = {
        {kTransferByDMA, kContinuous, 0},       {kTransferByDMA, kContinuous, 1},
        {kTransferByInterrupt, kContinuous, 0}, {kTransferByInterrupt, kContinuous, 1},
        {kTransferByDMA, kFinite, 0},           {kTransferByInterrupt, kFinite, 0},
        {kTransferByDMA, kFinite, 1},           {kTransferByInterrupt, kFinite, 1},
    };
    // The 1500 samples are 15 whole repetitions, so a finite output ends on 99, the last value of
    // the waveform.
    constexpr u32 kLength = 100;
    std::vector<u32> expected;
    for (u32 i = 0; i < kTotal; ++i) expected.push_back(i % kLength);
    for (const tRow& row : kRows)
        for (const i32 condition : {kOutputNotFull, kOutputHalfFullOrLess}) {
            SCOPED_TRACE(testing::Message() << &row - kRows << ' ' << condition);
            tLinesTask task(u"Dev1/port0", kDigitalOutputChannel);
            setClock(task, row.acquisition);
            task.expectGood(task.setChannel(kDOTransferMechanism, row.mechanism));
            task.expectGood(task.setChannel(kDORequestCondition, condition));
            task.expectGood(task.setChannel(kDOUseOnlyOnboardMemory, row.onlyOnboard));
            // The second run shows that a stop brings the waveform back to its beginning and that
            // the task takes a new one.
            for (u32 run = 0; run < 2; ++run) {
                ASSERT_EQ(task.put(countUp(kLength)), kLength) << task.report();
                ASSERT_EQ(task.start(), 0) << task.report();
                bench.board.lineOutputs.clear();
                const tLineClock clock(bench.board);
                // One period more than needed, so that a continuous output has given at least
                // kTotal samples when it is stopped.
                bench.wait((kTotal + 1) * kClockPeriod);
                if (row.acquisition == kFinite) {
                    EXPECT_EQ(task.waitUntilDone(), 0) << task.report();
                    // The exact number is checked here for finite outputs, since the resize below
                    // would hide samples too many.
                    EXPECT_EQ(getOutputs().size(), kTotal);
                }
                EXPECT_EQ(task.stop(), 0) << task.report();
                std::vector<u32> levels = getOutputs();
                // A continuous output may have gone on past kTotal, so the rest is cut off.
                // Missing samples would be filled up with zeros and still be noticed, because the
                // expected list ends with 99.
                levels.resize(kTotal);
                EXPECT_EQ(levels, expected);
            }
        }
}

// Each write finds the buffer empty, but not the FIFO.
TEST_F(Streams, GoOnWithWhatIsWrittenInTime)
{
    // The first part is written before the start, then come so many pieces of equal size while the
    // output runs.
    struct tRow {
        u32 first, piece, pieces;
        i32 condition;
        bool isFinite;
    };
    // The third row, for example, writes 10 samples and then three times 3000, 9010 in all and
    // more than the buffer holds at once. Rows without pieces just run dry.
    constexpr tRow kRows[] = {
        {1024, 0, 0, kOutputHalfFullOrLess, false},   {4000, 0, 0, kOutputHalfFullOrLess, false},
        {10, 3000, 3, kOutputHalfFullOrLess, false},  {10, 3000, 3, kOutputNotFull, false},
        {1500, 1100, 2, kOutputHalfFullOrLess, true}, {10, 500, 4, kOutputHalfFullOrLess, true},
        {10, 500, 4, kOutputNotFull, true},
    };
    constexpr u32 kBuffer = 4000, kLeft = 3; // samples in the FIFO at each further write
    for (const tRow& row : kRows) {
        SCOPED_TRACE(&row - kRows);
        const u32 total = row.first + row.pieces * row.piece;
        const std::vector<u32> samples = countBytes(total);
        tLinesTask task(u"Dev1/port0", kDigitalOutputChannel);
        setClock(task, row.isFinite ? kFinite : kContinuous);
        // A finite output has to end by itself exactly with the last piece, so its number is the
        // sum of all the writes.
        task.expectGood(task.setTiming(kSamplesPerChannel, u64{total}));
        task.expectGood(task.setChannel(kDOTransferMechanism, kTransferByInterrupt));
        task.expectGood(task.setChannel(kDORequestCondition, row.condition));
        task.expectGood(task.setDevice(kOutputBufferSize, kBuffer));
        // Without this the output could repeat old samples instead of telling that it has run out.
        task.expectGood(task.setDevice(kRegenerationMode, kDoNotRegenerate));
        // The second run starts the same task again, for continuous rows after it has ended with
        // an error.
        for (u32 run = 0; run < 2; ++run) {
            ASSERT_EQ(task.put({samples.begin(), samples.begin() + row.first}), row.first) << task.report();
            ASSERT_EQ(task.start(), 0) << task.report();
            bench.board.lineOutputs.clear();
            const tLineClock clock(bench.board, 0);
            // With a piece of 0 the total equals the first part, so the loop is not entered and
            // does not hang.
            for (auto at = samples.begin() + row.first; at != samples.end(); at += row.piece) {
                const u64 written = at - samples.begin();
                // Waits until all but three of the written samples are out. With 10 written and
                // none out that is 7 periods; before the next piece, with 3010 written and 7 out,
                // it is 3000. The numbers are unsigned, so the outputs must not get ahead of
                // written - kLeft.
                bench.wait((written - kLeft - getOutputs().size()) * kClockPeriod);
                ASSERT_EQ(task.put({at, at + row.piece}), row.piece) << task.report();
            }
            // A continuous output has no last sample, so running dry is an error there, but only
            // after everything written has gone out. A finite one is simply done.
            EXPECT_EQ(task.waitUntilDone(), row.isFinite ? 0 : -200290) << task.report();
            EXPECT_EQ(getOutputs(), samples);
            EXPECT_EQ(task.stop(), 0) << task.report();
        }
    }
}

// However few they are, and although all would fit into the FIFO.
TEST_F(Streams, TellWhenSamplesOfAFiniteOutputAreMissing)
{
    // The code depends on the mechanism, though the user's mistake is the same.
    constexpr struct {
        i32 mechanism, code;
    } kCases[] = {{kTransferByDMA, -200016}, {kTransferByInterrupt, -200290}};
    for (const auto& row : kCases)
        for (const u32 total : {2u, kTotal, 4000u})
            for (const u32 missing : {0u, 1u}) {
                SCOPED_TRACE(testing::Message() << row.mechanism << ' ' << total << ' ' << missing);
                tLinesTask task(u"Dev1/port0", kDigitalOutputChannel);
                setClock(task, kFinite);
                task.expectGood(task.setTiming(kSamplesPerChannel, u64{total}));
                task.expectGood(task.setChannel(kDOTransferMechanism, row.mechanism));
                // As large as the largest total, so that every case can be written in full before
                // the start.
                task.expectGood(task.setDevice(kOutputBufferSize, 4000u));
                task.expectGood(task.setDevice(kRegenerationMode, kDoNotRegenerate));
                ASSERT_EQ(task.put(countBytes(total - missing)), total - missing) << task.report();
                ASSERT_EQ(task.start(), 0) << task.report();
                bench.board.lineOutputs.clear();
                const tLineClock clock(bench.board, 0);
                // The missing sample does not come any more, so the wait has to end with the error
                // instead of going on.
                EXPECT_EQ(task.waitUntilDone(1000), missing ? row.code : 0) << task.report();
                // The error must not cost any of the samples that were there: with 2 wanted and 1
                // missing, one still goes out.
                EXPECT_EQ(getOutputs(), countBytes(total - missing));
                // The positive code is a warning that the task was stopped before it was done.
                EXPECT_EQ(task.stop(), missing ? 200010 : 0);
            }
}

TEST_F(Streams, RefuseABufferThatIsNoMultipleOfTheTransferInterval)
{
    // The two tasks share a port but no line, so both can be verified side by side.
    tLinesTask input(u"Dev1/port0/line0:3", kDigitalInputChannel),
        output(u"Dev1/port0/line4:7", kDigitalOutputChannel);
    setClock(input, kContinuous);
    setClock(output, kContinuous);
    input.expectGood(input.setTiming(kInputTransferInterval, 300u));
    output.expectGood(output.setTiming(kOutputTransferInterval, 300u));
    // 1000 is three intervals of 300 and 100 left over, hence refused. The 900 below are exactly
    // three.
    input.expectGood(input.setDevice(kInputBufferSize, 1000u));
    output.expectGood(output.setDevice(kOutputBufferSize, 1000u));
    EXPECT_EQ(input.verify(), -200877);
    EXPECT_EQ(output.verify(), -200877);
    // Only the buffer size changes, so the refusal must have come from it, and verify must look at
    // it anew.
    input.expectGood(input.setDevice(kInputBufferSize, 900u));
    output.expectGood(output.setDevice(kOutputBufferSize, 900u));
    EXPECT_EQ(input.verify(), 0) << input.report();
    EXPECT_EQ(output.verify(), 0) << output.report();
}

// --- one sample whenever a line changes

namespace {
struct ChangeStreams : Streams {
    // Sets continuous acquisition and one of two mechanisms; a test that wants others sets them
    // afterwards.
    static void setChanges(tLinesTask& task, const tNames& rising, const tNames& falling, bool isBySoftware)
    {
        task.expectGood(task.setTiming(kSampleTimingType, kChangeDetection));
        task.expectGood(task.setTiming(kAcquisitionType, kContinuous));
        task.expectGood(task.setTiming(kRisingEdgeLines, rising));
        task.expectGood(task.setTiming(kFallingEdgeLines, falling));
        task.expectGood(
            task.setChannel(kDITransferMechanism, isBySoftware ? kTransferImmediate : kTransferByDMA));
    }
    // The wait gives each change a time of its own, so that the board sees it before the next one
    // comes.
    void change(u32 levels)
    {
        bench.board.setLines(0xFF, levels);
        bench.wait(kClockPeriod);
    }
};
}

TEST_F(ChangeStreams, HaveTheLinesOfEachChange)
{
    const std::vector<u32> expected{0x13, 0x20, 0x23}; // the other changes do not count
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt})
        for (const i32 acquisition : {kContinuous, kFinite}) {
            SCOPED_TRACE(testing::Message() << mechanism << ' ' << acquisition);
            tLinesTask task(u"Dev1/port0", kDigitalInputChannel);
            setChanges(task, {u"Dev1/port0/line0"}, {u"Dev1/port0/line1"}, false);
            task.expectGood(task.setChannel(kDITransferMechanism, mechanism));
            task.expectGood(task.setTiming(kAcquisitionType, acquisition));
            const u64 count = acquisition == kFinite ? expected.size() : 2000;
            task.expectGood(task.setTiming(kSamplesPerChannel, count));
            for (u32 run = 0; run < 2; ++run) {
                change(0);
                ASSERT_EQ(task.start(), 0) << task.report();
                for (const u32 levels : {0x13, 0x12, 0x20, 0x22, 0x23}) change(levels);
                EXPECT_EQ(task.get(3), expected) << task.report();
                // Only a finite task is done after its three samples; a continuous one goes on
                // until it is stopped.
                if (acquisition == kFinite) {
                    EXPECT_EQ(task.waitUntilDone(), 0) << task.report();
                }
                EXPECT_EQ(task.stop(), 0) << task.report();
            }
        }
}

TEST_F(ChangeStreams, TakeSnapshotsOfSeveralPorts)
{
    // The PFI lines are port 1 and make the upper byte of the sample, 0x5A; port 0 gives the lower
    // one, 0x13.
    bench.board.setPFI(0xFF, 0x5A);
    tLinesTask task(u"Dev1/port0, Dev1/port1", kDigitalInputChannel, 3);
    setChanges(task, {u"Dev1/port0/line0"}, {}, true);
    ASSERT_EQ(task.start(), 0) << task.report();
    // Scheduled ahead because get blocks: the change has to happen while the task is already
    // waiting for it.
    nSimulation::schedule(nSimulation::now() + kClockPeriod, [&] { bench.board.setLines(0xFF, 0x13); });
    EXPECT_EQ(task.get(1), std::vector<u32>{0x5A13}) << task.report();
    EXPECT_EQ(task.stop(), 0) << task.report();
}

// The same task first reads with a clock, then at changes of a line of others, then on demand, and again.
TEST_F(ChangeStreams, KeepTheirLinesOnlyWhileTheyWatchThem)
{
    tLinesTask task(u"Dev1/port0/line0:3", kDigitalInputChannel),
        other(u"Dev1/port0/line7", kDigitalOutputChannel);
    for (const i32 timing : {kSampleClock, kChangeDetection, kOnDemand, kChangeDetection, kSampleClock}) {
        for (const bool isBySoftware : {false, true}) {
            SCOPED_TRACE(testing::Message() << timing << ' ' << isBySoftware);
            const bool watches = timing == kChangeDetection;
            if (timing == kSampleClock) setClock(task, kContinuous);
            if (watches) setChanges(task, {u"Dev1/port0/line7"}, {}, isBySoftware);
            // Needed for on demand, for which neither of the helpers is called.
            task.expectGood(task.setTiming(kSampleTimingType, timing));
            ASSERT_EQ(task.start(), 0) << task.report();
            EXPECT_EQ(other.commit(), watches ? -50103 : 0) << other.report();
            EXPECT_EQ(other.uncommit(), 0) << other.report();
            if (watches) {
                nSimulation::schedule(nSimulation::now() + kClockPeriod,
                                      [&] { bench.board.setLines(0xFF, 0x85); });
                EXPECT_EQ(task.get(1), std::vector<u32>{isBySoftware ? 0x5u : 0x85u}) << task.report();
                change(0);
            }
            // There is no stop before it, so this also has to end the run and give back the
            // watched line.
            EXPECT_EQ(task.uncommit(), 0) << task.report();
        }
    }
}
