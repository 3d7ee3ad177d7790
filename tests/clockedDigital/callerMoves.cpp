// Transfers on the caller's thread, and static levels that go out through the FIFO.
#include "tests/clockedDigital/tRig.h"

namespace {
// Counts the notices and keeps the code of the last one, so a test can tell a missing end from a
// repeated one.
struct tDone : iDoneObserver {
    void notifyDone(const tStatus2& outcome, tStatus2&) override
    {
        ++count;
        code = outcome.code;
    }
    void signalDone() override {}
    u32 count = 0;
    i32 code = 0;
};

struct ImmediateInput : testing::Test {
    // Follows the order the transfer needs: settings and observer first, then commit, which puts
    // the settings into effect, then start.
    void start(const tBaseCDIImmediateTransferPrimitive::tSettings& settings)
    {
        input.configure(settings);
        input.setDoneObserver(&done);
        input.commit(rig.status);
        input.start(rig.status);
    }
    std::vector<u32> read(u32 count, tStatus2& outcome)
    {
        // One guard element stands before the buffer and shows a write in front of it. The rest
        // has the same fill, so a count that is too high returns 0xDEADBEEF among the samples.
        std::vector<u32> samples(count + 1, 0xDEADBEEF);
        const u32 there = input.read(samples.data() + 1, count, outcome);
        EXPECT_EQ(samples[0], 0xDEADBEEF);
        return {samples.begin() + 1, samples.begin() + 1 + there};
    }
    ImmediateInput() { rig.readLines(); }

    // Declared first because the reference to the transfer below is bound to a part of it.
    tRig rig;
    tDone done;
    tBaseCDIImmediateTransferPrimitive& input = rig.cdio.cdiImmediateTransfer;
    tStatus2 outcome;
};

struct ImmediateOutput : testing::Test {
    void start(const tBaseCDOImmediateTransferPrimitive::tSettings& settings)
    {
        output.configure(settings);
        output.setDoneObserver(&done);
        output.commit(rig.status);
        // The handlers must be in place before restart enables the interrupts that call them.
        rig.cdio.cdoFIFO.installHandlers(rig.status);
        restart();
    }
    void restart()
    {
        rig.cdio.cdoFIFO.enableInterrupts(rig.status);
        output.start(rig.status);
    }
    void stop(tStatus2& status)
    {
        // The transfer stops while its interrupts are still enabled; they go off afterwards, the
        // reverse of restart.
        output.stop(status);
        rig.cdio.cdoFIFO.disableInterrupts(rig.status);
    }
    ~ImmediateOutput() override
    {
        // The helper stop() leaves handlers and commitment in place so that a test can restart.
        // They are undone here, while the rig still exists.
        rig.cdio.cdoFIFO.removeHandlers();
        output.uncommit(rig.status);
    }

    tRig rig;
    tDone done;
    tBaseCDOImmediateTransferPrimitive& output = rig.cdio.cdoImmediateTransfer;
    tStatus2 outcome;
};
}

TEST_F(ImmediateInput, readsExactlyTheSamplesOfAFiniteRun)
{
    // The totals lie at and around 1024 and well beyond it. Each is run twice, so anything left
    // over from the first run would shift or lengthen the second.
    for (const u32 total : {1, 1023, 1024, 2047, 5000}) {
        SCOPED_TRACE(total);
        for (u32 run = 0; run < 2; ++run) {
            done.count = 0;
            start({.mode = kCDIOFinite, .totalSamples = total});
            rig.startClock();
            // Asks for more than the run holds: the read must end with the last sample and not
            // wait for 6000.
            EXPECT_EQ(read(6000, rig.status), countUp(total));
            EXPECT_EQ(done.count, 1u);
            outcome.clear();
            // Behind the end there is nothing to wait for, so the read fails with -200278.
            EXPECT_TRUE(read(1, outcome).empty());
            EXPECT_EQ(outcome.code, -200278);
            EXPECT_TRUE(outcome.getDescription());
            input.stop(rig.status);
            // The end was told during the read, so the stop must not tell it again.
            EXPECT_EQ(done.count, 1u);
        }
    }
}

TEST_F(ImmediateInput, answersTheNewestSamplesWhenAsked)
{
    start({.mode = kCDIOContinuous, .keepNewest = 1});
    rig.startClock();
    tThreadUtility::sleep(1);
    rig.stopClock(); // 100 samples
    EXPECT_TRUE(read(0, outcome).empty());
    EXPECT_EQ(outcome.code, 0);
    input.setTimeout(0, outcome);
    // The clock gives 100 samples per millisecond, levels 0 to 99. Seven of the newest are 93 to
    // 99, where an ordinary read would begin at 0. The code 209800 comes along with all seven
    // samples.
    EXPECT_EQ(read(7, outcome), (std::vector<u32>{93, 94, 95, 96, 97, 98, 99}));
    EXPECT_EQ(outcome.code, 209800);
    input.stop(rig.status);
}

TEST_F(ImmediateInput, keepsWhatCameBeforeATimeOutOrAnAbort)
{
    start({.mode = kCDIOFinite, .totalSamples = 100});
    rig.startClock();
    tThreadUtility::sleep(1);
    rig.stopClock();
    input.setTimeout(5, outcome);
    EXPECT_EQ(read(30, outcome), countUp(30));
    EXPECT_EQ(outcome.code, 0);
    input.stop(outcome);
    // 30 of the 100 samples were read, so stopping this finite run is reported with 200010.
    EXPECT_EQ(outcome.code, 200010);

    start({.mode = kCDIOContinuous});
    for (const u32 timeout : {0, 5}) {
        rig.startClock();
        tThreadUtility::sleep(1);
        rig.stopClock();
        outcome.clear();
        input.setTimeout(timeout, outcome);
        // One sample more than there is, so the read runs into its timeout but still hands over
        // the 100. Both rounds expect the same levels, since these begin at 0 again with
        // startClock.
        EXPECT_EQ(read(101, outcome), countUp(100));
        EXPECT_EQ(outcome.code, -200474);
        EXPECT_EQ(outcome.getLine(), 348u);
    }

    rig.startClock();
    tThreadUtility::sleep(1);
    rig.stopClock();
    outcome.clear();
    input.setTimeout(tWaitTimeout::kForever, outcome);
    nSimulation::tHostThread other([&] {
        tThreadUtility::sleep(1);
        // Ends a read that would otherwise wait for ever. An abort is no error for the reader: it
        // gets the 100 samples and code 0.
        input.requestAbort();
    });
    EXPECT_EQ(read(101, outcome), countUp(100));
    EXPECT_EQ(outcome.code, 0);
    other.join();
    input.stop(rig.status);
}

TEST_F(ImmediateInput, doesNotWaitForSamplesOfAStoppedRun)
{
    start({.mode = kCDIOContinuous});
    input.setTimeout(tWaitTimeout::kForever, outcome);
    nSimulation::tHostThread other([&] {
        tThreadUtility::sleep(1);
        // The read below has no time limit and the clock never starts, so this stop is the one
        // thing that can end it. It must come back empty with -200474.
        input.stop(rig.status);
    });
    EXPECT_TRUE(read(1, outcome).empty());
    EXPECT_EQ(outcome.code, -200474);
}

// The stop empties the FIFO at each moment of the read once.
TEST_F(ImmediateInput, answersOnlySamplesThatCameBeforeAStop)
{
    constexpr u64 kStep = 100, kLastStop = 4000; // ns
    for (const u32 keepNewest : {0, 1})
        for (u64 delay = 0; delay < kLastStop; delay += kStep) {
            SCOPED_TRACE(testing::Message() << keepNewest << ", after " << delay << " ns");
            start({.mode = kCDIOContinuous, .keepNewest = keepNewest});
            rig.startClock();
            rig.wait(10 * kClockPeriod);
            rig.stopClock(); // levels 0 to 9
            nSimulation::tHostThread other([&] {
                rig.wait(delay);
                input.stop(rig.status);
            });
            // `outcome` still holds the code of the run before, which must not go into the next
            // read.
            outcome.clear();
            const std::vector<u32> samples = read(keepNewest ? 3 : 20, outcome);
            // How many samples arrive depends on the delay, so the count is left open. A value
            // taken from the FIFO after it was emptied would break the sequence.
            for (std::size_t i = 1; i < samples.size(); ++i) EXPECT_EQ(samples[i], samples[i - 1] + 1);
            other.join();
        }
}

TEST_F(ImmediateInput, takesNewSettingsWithTheNextCommit)
{
    start({.mode = kCDIOFinite, .totalSamples = 20});
    // The run is already committed with 20 samples, so the first read still gets 20. The 10 count
    // from the commit below on.
    input.configure({.mode = kCDIOFinite, .totalSamples = 10});
    rig.startClock();
    EXPECT_EQ(read(100, rig.status), countUp(20));
    input.stop(rig.status);
    input.commit(rig.status);
    input.start(rig.status);
    rig.startClock();
    EXPECT_EQ(read(100, rig.status), countUp(10));
    input.stop(rig.status);
}

TEST_F(ImmediateInput, reportsLostSamples)
{
    start({.mode = kCDIOContinuous});
    rig.startClock();
    // Nobody reads for 25 ms, about 2500 samples at 100 per millisecond, and some are lost. The
    // next read reports this with -200010 and hands over a single sample.
    tThreadUtility::sleep(25);
    EXPECT_EQ(read(10, outcome).size(), 1u);
    EXPECT_EQ(outcome.code, -200010);
    input.stop(rig.status);
}

TEST_F(ImmediateOutput, endsWithTheLastSampleOfAFiniteRun)
{
    for (const u32 total : {1, 1023, 1024, 2047, 5000}) {
        SCOPED_TRACE(total);
        const std::vector<u32> samples = countUp(total);
        done.count = 0;
        start({.mode = kCDIOFinite, .totalSamples = total});
        for (u32 run = 1; run <= 2; ++run) {
            rig.startClock();
            for (u32 written = 0; written < total;) {
                outcome.clear();
                // A write may take fewer samples than offered, so the loop goes on from the first
                // one not taken. On -200795 it sleeps 5 ms, in which the clock takes out up to 500
                // samples and makes room.
                written += output.write(total - written, &samples[written], outcome);
                if (outcome.code == -200795) tThreadUtility::sleep(5); // full
            }
            EXPECT_EQ(outcome.code, 0);
            // All samples of the run are written, so one more is refused with -200288 rather than
            // queued.
            EXPECT_EQ(output.write(1, samples.data(), outcome), 0u);
            EXPECT_EQ(outcome.code, -200288);
            tThreadUtility::sleep(40);
            // `done.count` is not reset between the two runs, so it must equal the number of the
            // run.
            EXPECT_EQ(done.count, run);
            EXPECT_EQ(done.code, 0);
            stop(rig.status);
            EXPECT_EQ(rig.takeOutputs(), samples);
            if (run == 1) restart();
        }
        // The next total calls start(), which commits and installs the handlers again, so both
        // must be undone first.
        rig.cdio.cdoFIFO.removeHandlers();
        output.uncommit(rig.status);
    }
}

TEST_F(ImmediateOutput, thatIsStoppedEarlyDoesNotEndTheNextRun)
{
    const std::vector<u32> samples = countUp(1000);
    start({.mode = kCDIOFinite, .totalSamples = 1000});
    rig.startClock();
    EXPECT_EQ(output.write(1000, samples.data(), rig.status), 1000u);
    // 5 ms let about 500 of the 1000 samples out, so the stop comes in the middle of the run and
    // is reported with 200010.
    tThreadUtility::sleep(5);
    stop(outcome);
    EXPECT_EQ(outcome.code, 200010);

    restart();
    rig.startClock();
    output.setTimeout(0, rig.status);
    EXPECT_EQ(output.write(500, samples.data(), rig.status), 500u) << "there is room: nothing to wait for";
    tThreadUtility::sleep(3);
    // After 3 ms about 300 of the first 500 are out. The second half arrives while some 200 still
    // wait, so the output has no gap.
    EXPECT_EQ(output.write(500, &samples[500], rig.status), 500u);
    tThreadUtility::sleep(30);
    // Exactly the 1000 samples of the second run: neither leftovers from the first nor an end that
    // comes too early.
    EXPECT_EQ(rig.takeOutputs(), samples);
    stop(rig.status);
}

TEST_F(ImmediateOutput, canFollowTheClockSampleBySample)
{
    const std::vector<u32> samples = countUp(20);
    start({.mode = kCDIOContinuous, .writePath = 1});
    rig.startClock();
    EXPECT_EQ(output.write(20, samples.data(), rig.status), 20u);
    // There is no sleep before this check: with writePath 1 the write returns only when its
    // samples have gone out.
    EXPECT_EQ(rig.takeOutputs(), samples);

    tThreadUtility::sleep(1); // clocks without a sample
    // The sample is still written although clocks have passed without one; 209801 reports those
    // along with the full count.
    EXPECT_EQ(output.write(1, samples.data(), outcome), 1u);
    EXPECT_EQ(outcome.code, 209801);
    EXPECT_EQ(outcome.getLine(), 452u);

    rig.stopClock();
    outcome.clear();
    output.setTimeout(5, outcome);
    // With the clock stopped one sample finds room. The second waits 5 ms for a clock that does
    // not come, so the count is 1 and the code -200474.
    EXPECT_EQ(output.write(2, samples.data(), outcome), 1u);
    EXPECT_EQ(outcome.code, -200474);
    stop(rig.status);
}

TEST(WriteRedirector, sendsStaticLevelsThroughTheFIFO)
{
    struct tLines : nQVFIP100::iImmedDigPrim {
        u32 read(u32 lines, u32* value, tStatus2&) override
        {
            *value = 0x30 & lines;
            return 1;
        }
        // Answers 0, so the 4 expected below cannot come from here: the level must have gone
        // through the FIFO.
        u32 write(u32, u32, tStatus2&) override { return 0; }
        void configureLines(u32 lines, u32 mode, tStatus2&) override { configured = {lines, mode}; }
        std::pair<u32, u32> configured;
    } lines;
    tRig rig;
    iImmedDigWriteRedirector& redirector = rig.cdio.writeRedirector;
    tStatus2 outcome;
    // Without a target nothing can be written: 0 bytes and -50004.
    EXPECT_EQ(redirector.write(0x0F, 0xA5, outcome), 0u);
    EXPECT_EQ(outcome.code, -50004);

    redirector.setTarget(&lines);
    EXPECT_EQ(redirector.write(0x0F, 0xA5, rig.status), 4u); // bytes
    // The lines in the mask take the new value, 0xA5 & 0x0F = 0x05. The others keep the level read
    // from the target, 0x30, and together that makes 0x35.
    EXPECT_EQ(rig.board.getLines(), 0x35u);
    redirector.configureLines(3, 7, rig.status);
    // The configuration does not go through the FIFO; the target gets both arguments unchanged.
    EXPECT_EQ(lines.configured, (std::pair<u32, u32>{3, 7}));
}
