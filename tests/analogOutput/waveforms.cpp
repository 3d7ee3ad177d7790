// Waveforms through the FIFO: what reaches the outputs, and what is told of the end.
#include "source/qvtarvr/ao/tAOStreamAdapter.h"
#include "tests/analogOutput/tOutputBench.h"

using namespace nQVUJP100;

namespace {
// Runs each test with DMA and with interrupts. The mode is set in the constructor because the FIFO
// takes it over with the commit that the test makes later.
class Waveform : public testing::TestWithParam<tAOTransferMode> {
public:
    Waveform() { bench.fifo.setTransferMode(GetParam()); }
    void start(u64 totalSamples)
    {
        // DMA needs its transfer started before the engine. The coordinator counts in bytes, two
        // for each sample; the endless runs pass 0.
        if (GetParam() == kAOByDMA) bench.coordinator.start(2 * totalSamples, bench.status);
        bench.start();
    }

    tWaveformBench bench;
};
INSTANTIATE_TEST_SUITE_P(By, Waveform, testing::Values(kAOByDMA, kAOByInterrupt),
                         [](const auto& info) { return info.param == kAOByDMA ? "DMA" : "Interrupt"; });

TEST_P(Waveform, FiniteOneIsOutBeforeItsEndIsTold)
{
    // Two channels make 20000 samples of it, while the FIFO holds 8191, so refilling during the
    // run is tested too.
    constexpr u32 kSets = 10000; // more than the FIFO holds
    bench.source.buffer.configure(kSets, bench.kSetBytes, 0, 0, bench.status);
    bench.setFinite(kSets, 2 * kSets);
    bench.fifo.setWriteSize(7);
    bench.commit();
    for (u32 run = 1; run <= 2; ++run) { // the second without another commit
        // Lets fill begin with the first set again, as expectWaveform compares each run from
        // there.
        bench.filled = 0;
        bench.fill(kSets);
        bench.board.outputs.clear();
        start(2 * kSets);
        // 10000 updates of 10 µs take 100 ms, and the extra millisecond leaves time for the end to
        // be told.
        bench.wait(kSets * bench.kUpdate + kMillisecond);

        EXPECT_EQ(bench.status.code, 0);
        ASSERT_EQ(bench.board.outputs.size(), kSets);
        bench.expectWaveform(kSets);
        ASSERT_EQ(bench.source.reasons.size(), run);
        EXPECT_EQ(bench.source.reasons.back().code, 0);
        // Both this and updatesWhenDone were noted by the source when it was called, so they show
        // that the last set was out by then and not merely by now.
        EXPECT_EQ(bench.source.updatesAtEnd, kSets);
        EXPECT_EQ(bench.fifo.getWriteSize(), GetParam() == kAOByDMA ? 7u : 1u); // one for each that leaves
        EXPECT_EQ(bench.source.doneCount, run);
        EXPECT_EQ(bench.source.updatesWhenDone, kSets);
        EXPECT_EQ(bench.timing.getPosition(bench.status), kSets);
        EXPECT_TRUE(bench.timing.getState() == kCommitted && bench.fifo.getState() == kCommitted);
        bench.source.buffer.restart();
    }
}

TEST_P(Waveform, ContinuousOneFollowsItsWriter)
{
    // The run plays four times what the buffer holds, so most of it is written in pieces of 500
    // sets while it plays.
    constexpr u32 kBuffer = 5000, kPiece = 500, kSets = 20000;
    bench.source.buffer.configure(kBuffer, bench.kSetBytes, 0, 0, bench.status);
    bench.setEndless();
    bench.fill(kBuffer);
    bench.commit();
    start(0);
    // The status is part of the condition because a run that failed would bring no more outputs
    // and the loop would not end.
    while (bench.board.outputs.size() < kSets && bench.status.code == 0) {
        bench.source.buffer.waitForSpace(kPiece * bench.kSetBytes, 1000, bench.status);
        bench.fill(kPiece);
    }
    bench.timing.stop(bench.status);

    EXPECT_EQ(bench.status.code, 0);
    bench.expectWaveform(kSets);
    EXPECT_EQ(bench.timing.getPosition(bench.status), bench.board.outputs.size());
    EXPECT_EQ(bench.source.reasons.size(), 1u);
    EXPECT_EQ(bench.source.doneCount, 1u);
}

TEST_P(Waveform, RepeatedOneStartsAnewWithoutAGap)
{
    constexpr u32 kPeriod = 300, kSets = 30000;
    bench.source.buffer.configure(kPeriod, bench.kSetBytes, 0, 1, bench.status);
    bench.setEndless();
    bench.fill(kPeriod);
    bench.commit();
    start(0);
    // 30000 sets are 100 rounds of the 300 in the buffer. The last update falls together with the
    // stop, so one set less is checked.
    bench.wait(kSets * bench.kUpdate);
    bench.timing.stop(bench.status);
    EXPECT_EQ(bench.status.code, 0);
    bench.expectWaveform(kSets - 1, kPeriod);
}

// Only 6000 of the 8000 sets are ever written. The error goes to the source, and the caller's
// status stays at 0.
TEST_P(Waveform, UnderflowIsToldBeforeTheEnd)
{
    constexpr u32 kThere = 6000, kWanted = 8000;
    bench.source.buffer.configure(kThere, bench.kSetBytes, 0, 0, bench.status);
    bench.setFinite(kWanted, 2 * kWanted);
    bench.fill(kThere);
    bench.commit();
    start(2 * kWanted);
    bench.wait(kWanted * bench.kUpdate);

    ASSERT_EQ(bench.source.reasons.size(), 1u);
    EXPECT_EQ(bench.source.reasons[0].code, GetParam() == kAOByDMA ? -200016 : -200290);
    // The line tells which place in the source reported the error, so moving code there changes
    // these numbers.
    EXPECT_EQ(bench.source.reasons[0].getLine(), GetParam() == kAOByDMA ? 276u : 358u);
    EXPECT_EQ(bench.source.doneCount, 1u);
    // The reason had already arrived when the source was told that the run was done.
    EXPECT_EQ(bench.source.reasonsWhenDone, 1u);
    EXPECT_EQ(bench.status.code, 0);
    bench.expectWaveform(kThere);
    // By DMA the run ends after 6001 updates, by interrupt after 6000. The position has to count
    // the empty one as well.
    const u32 updates = kThere + (GetParam() == kAOByDMA ? 1 : 0); // one that found nothing
    EXPECT_EQ(bench.board.outputs.size(), updates);
    EXPECT_EQ(bench.timing.getPosition(bench.status), updates);
}

struct AnalogOutputFIFO : testing::Test {
    tWaveformBench bench;
};

TEST_F(AnalogOutputFIFO, RepeatsAWaveformWithoutTheHost)
{
    constexpr u32 kPeriod = 300, kSets = 2000;
    bench.source.buffer.configure(kPeriod, bench.kSetBytes, 0, 1, bench.status);
    bench.fifo.setTransferMode(kAOByDMA);
    bench.fifo.setRegeneration(1, bench.status);
    bench.setEndless();
    bench.fill(kPeriod);
    bench.commit();
    for (u32 run = 0; run < 2; ++run) {
        bench.board.outputs.clear();
        bench.source.buffer.restart();
        // Only one period of 300 sets is transferred. The run lasts 2000, so the other rounds have
        // to come out of the FIFO itself.
        bench.coordinator.start(kPeriod * bench.kSetBytes, bench.status);
        bench.start();
        bench.wait(kSets * bench.kUpdate);
        bench.timing.stop(bench.status);
        ASSERT_EQ(bench.status.code, 0);
        bench.expectWaveform(kSets - 1, kPeriod);
    }

    // A run before which nothing arrives does not take the transfer of an earlier one for its own.
    bench.coordinator.stop(bench.status);
    bench.start();
    EXPECT_EQ(bench.status.code, -50400);
    // A busy engine gives -50400 too, so the line shows which check refused the start.
    EXPECT_EQ(bench.status.getLine(), 112u);
}

TEST_F(AnalogOutputFIFO, ErrorsOfARunReachWhoeverEndsIt)
{
    bench.source.buffer.configure(1000, bench.kSetBytes, 0, 0, bench.status);
    bench.setFinite(1000, 2000);
    bench.commit();
    // Arming finds the buffer empty but reports nothing to its caller. The error is kept until
    // disarm, which hands it to the data source.
    bench.fifo.arm(bench.status);
    EXPECT_EQ(bench.status.code, 0);
    bench.fifo.disarm(bench.status);
    ASSERT_EQ(bench.source.reasons.size(), 1u);
    EXPECT_EQ(bench.source.reasons[0].code, -200166); // there was nothing to begin with
    EXPECT_TRUE(bench.source.reasons[0].getDescription());

    bench.fifo.arm(bench.status);
    // Without a source the kept error must not be lost, so it ends up in the status given to
    // disarm.
    bench.fifo.setDataSource(nullptr); // nobody to tell it to
    bench.fifo.disarm(bench.status);
    EXPECT_EQ(bench.status.code, -200166);
    bench.status.clear();
    bench.fifo.setDataSource(&bench.source);

    bench.fill(1000);
    bench.start();
    bench.board.inject(tSimulatedBoard::kAOFIFOError2);
    bench.wait(kMillisecond);
    // The second reason of this test, since the run without a source added none.
    ASSERT_EQ(bench.source.reasons.size(), 2u);
    EXPECT_EQ(bench.source.reasons[1].code, -200018);
    EXPECT_EQ(bench.source.doneCount, 1u);
    // The injected error has to end the run at once, although 1000 sets were ready.
    EXPECT_LT(bench.board.outputs.size(), 10u);
    EXPECT_FALSE(bench.board.isInterruptAsserted());
}

TEST_F(AnalogOutputFIFO, RefusesWhatItCannotPlay)
{
    // The first list names channel 0 twice, and the second names a channel that is out of range.
    const std::vector<std::vector<u32>> wrong = {{0, 1, 0}, {16}};
    for (const std::vector<u32>& channels : wrong) {
        // A fresh status for each list, so that the first error cannot stand in for the second.
        tStatus2 status;
        bench.fifo.setChannels(channels, status);
        EXPECT_EQ(status.code, -50003);
    }

    // Without a DMA channel nothing stays behind, and the next task works.
    bench.fifo.setTransferMode(kAOByDMA);
    bench.fifo.setDMAChannel(nullptr);
    bench.fifo.commit(bench.status);
    EXPECT_EQ(bench.status.code, -50150);
    // The failed commit must fall back to kIdle, or the commit for kAOByCaller below could not
    // start from a clean state.
    EXPECT_EQ(bench.fifo.getState(), kIdle);
    bench.status.clear();

    // The caller's own samples: a full FIFO takes no more.
    constexpr i16 kSamples[8190] = {};
    bench.fifo.setTransferMode(kAOByCaller);
    bench.fifo.commit(bench.status);
    bench.fifo.arm(bench.status);
    EXPECT_EQ(bench.fifo.wantsData(bench.status), 1u);
    // 8190 samples and one more fill all 8191 places.
    EXPECT_EQ(bench.fifo.writeSamples(kSamples, 8190, bench.status), 8190u);
    EXPECT_EQ(bench.fifo.writeSample(1, bench.status), 1u);
    EXPECT_EQ(bench.status.code, 0);
    EXPECT_EQ(bench.fifo.wantsData(bench.status), 0u);
    EXPECT_EQ(bench.fifo.writeSample(1, bench.status), 0u);
    EXPECT_EQ(bench.status.code, -200795);
    EXPECT_EQ(bench.status.getLine(), 1003u);
}

// Updates make room, but not those that found nothing, and not when the content is repeated.
TEST_F(AnalogOutputFIFO, TakesAllSamplesOfTheCallerOrNone)
{
    constexpr u32 kDepth = 8191, kSets = 1000;
    const std::vector<i16> samples(kDepth + 1);
    // Ties the code to the count: either all samples are taken without an error, or none with
    // -200795.
    const auto write = [&](u32 count) {
        tStatus2 status;
        const u32 written = bench.fifo.writeSamples(samples.data(), count, status);
        EXPECT_EQ(status.code, written ? 0 : -200795);
        return written;
    };
    bench.setEndless();
    bench.fifo.setTransferMode(kAOByCaller);
    bench.commit();
    for (const bool repeats : {false, true}) {
        bench.fifo.setRegeneration(repeats, bench.status);
        bench.fifo.commit(bench.status);
        bench.start();
        EXPECT_EQ(write(kDepth + 1), 0u);
        // Leaves one place free, so the two samples that follow do not fit.
        EXPECT_EQ(write(kDepth - 1), kDepth - 1);
        EXPECT_EQ(write(2), 0u);
        bench.wait(kSets * bench.kUpdate);
        // 1000 updates of two channels free 2000 places, which with the one left makes about 2001.
        // 2200 samples are too many, and 1998 fit. A FIFO that repeats its content frees nothing.
        EXPECT_EQ(write(2 * kSets + 200), 0u);
        EXPECT_EQ(write(2 * kSets - 2), repeats ? 0 : 2 * kSets - 2);
        // Takes far more updates than there are sets, so the FIFO runs empty. If the empty updates
        // counted as room, the 100 samples after the next 8190 would be accepted.
        bench.wait(kDepth * bench.kUpdate);
        EXPECT_EQ(write(kDepth - 1), repeats ? 0 : kDepth - 1);
        EXPECT_EQ(write(100), 0u);
        bench.timing.stop(bench.status);
    }
    EXPECT_EQ(bench.status.code, 0);
}

// All its registers read as ones.
TEST_F(AnalogOutputFIFO, LeavesTheInterruptOfABoardThatIsGone)
{
    bench.source.buffer.configure(100, bench.kSetBytes, 0, 1, bench.status);
    bench.setEndless();
    bench.fill(100);
    bench.commit();
    bench.fifo.arm(bench.status);
    const u32 atStart = bench.source.taken;
    u32 reads = 0;
    // After 49999 reads the register gives 0, so a handler that keeps on reading comes to an end
    // and the test can judge it.
    bench.board.overrideRead(0x106, 16, [&] { return ++reads < 50000 ? 0xFFFF : 0; });
    bench.timing.updateNowAtomic(bench.status);
    bench.wait(kMillisecond);
    EXPECT_GT(bench.source.taken, atStart);
    // The source may be asked for more, but for no more than two fillings of the FIFO.
    EXPECT_LE(bench.source.taken, atStart + 2 * 8191);
}

TEST_F(AnalogOutputFIFO, TakesASingleByteForASample)
{
    // Hands over a single byte, whatever amount was asked for. The other functions are there
    // because the interface demands them.
    struct : nQVGRORL100::iBufferReadable {
        u32 readInto(nQVHOLQL100::iWriteable<u8>* fifo, u32, tStatus2& status) override
        {
            constexpr u8 kByte = 200;
            return fifo->writeByte(&kByte, status);
        }
        u32 read(u8*, u32, tStatus2&) override { return 0; }
        u32 getAvailable(tStatus2&) override { return 12; }
    } buffer;
    nQVUJR100::tAOStreamAdapter adapter;
    EXPECT_EQ(adapter.query(), 0u);
    adapter.partners = {.readable = &buffer, .buffer = &buffer, .fifo = &bench.fifo};
    EXPECT_EQ(adapter.query(), 12u);
    EXPECT_EQ(adapter.transferOne(bench.status), 1u);
    // The byte arrives as 200 and not as a negative number, so it is widened without a sign.
    EXPECT_EQ(bench.board.lastWrite(0xA4), 200u);
}

TEST_F(AnalogOutputFIFO, WarnsOfASinglePointThatMissedItsUpdate)
{
    const i16 set[] = {3200, -3200};
    bench.timing.configuration.sampleMode = kAOSinglePoint;
    bench.timing.configuration.updateSelectA = 1;
    bench.fifo.setTransferMode(kAOByCaller);
    bench.fifo.setSinglePoint(1);
    bench.commit();
    bench.start();
    const auto write = [&] {
        tStatus2 status;
        // Both samples are taken even when the call warns of a missed update.
        EXPECT_EQ(bench.fifo.writeSamples(set, 2, status), 2u);
        return status.code;
    };
    EXPECT_EQ(write(), 0); // whatever happened before the first
    bench.board.pulse(1);
    EXPECT_DOUBLE_EQ(bench.board.getOutput(1), 1);
    EXPECT_EQ(write(), 0);
    // This update uses up the set just written, so nothing is pending yet. The next pulse comes
    // without a new set, and the following write warns of it once.
    bench.board.pulse(1);
    EXPECT_EQ(bench.fifo.hasFIFOInterruptPending(bench.status), 0u);
    bench.board.pulse(1); // finds nothing
    EXPECT_EQ(bench.fifo.hasFIFOInterruptPending(bench.status), 1u);
    EXPECT_EQ(write(), 209801);
    bench.board.pulse(1);
    EXPECT_EQ(write(), 0);
}
}
