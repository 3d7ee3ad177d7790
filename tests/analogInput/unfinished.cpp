// What comes after something that did not end well: a read that ran out of time, a wait that came too late, a
// question before the start.
#include "includes/qvhavr/tAutoController.h"
#include "tests/analogInput/transferWays.h"

using namespace nQVUJP100;

namespace {
// The tests disturb an acquisition with a time-out, a late wait, a disarm or an impossible size,
// and then check what the next read or wait reports. configureSlowly() leaves room for a time-out
// between two samples, run() takes the steps commit, arm and start, and end() undoes them in
// reverse. These three share the status of the bench, so an expected error must be checked before
// end() clears it.
struct AnalogInputUnfinished : testing::Test, tAnalogInputBench {
    // Conversions 5 ms apart, scans 20 ms.
    void configureSlowly(tAITimingMode mode)
    {
        configure(kImmediateTransfer, {1, 3}, kEndless);
        timing.timing.timingMode = mode;
        timing.timing.conversionDivisor = 100'000;
        timing.timing.sampleClockDivisor = 400'000;
        apply();
    }
    // The ASSERT leaves only this function when a step fails; the calling test goes on.
    void run()
    {
        ai.commit(status);
        ai.arm(status);
        ai.start(status);
        ASSERT_EQ(status.code, 0);
    }
    // Clears the code that a test has provoked, so that the last check sees only what disarm and
    // uncommit report.
    void end()
    {
        status.clear();
        ai.disarm(status);
        ai.uncommit(status);
        EXPECT_EQ(status.code, 0);
    }
    // Expects two channels, as configureSlowly() sets them. If 1 of 2 scans is done, the vector
    // shrinks from 4 samples to 2 and bytes must be 4. The code goes into a status of its own, so
    // that an expected time-out does not stay behind in the shared one.
    std::vector<i16> read(u32 scans, u32 milliseconds, i32 code)
    {
        std::vector<i16> samples(2 * scans);
        u32 bytes = 0;
        tStatus2 reading;
        const u32 done =
            ai.immediateTransfer.read(samples.data(), scans, reading, bytes, milliseconds, kMilliseconds);
        EXPECT_EQ(reading.code, code);
        EXPECT_EQ(bytes, 2 * done * sizeof(i16));
        samples.resize(2 * done);
        return samples;
    }
};
}

TEST_F(AnalogInputUnfinished, AScanThatATimeOutCutsIsReadInFullByTheNextRead)
{
    for (const u32 waitMode : {kPoll, kBlock, kYield}) {
        SCOPED_TRACE(waitMode);
        u32 conversions = 0;
        // 10 / 32768 V is one code, so channel 1 delivers the count of its own conversions, and a
        // lost or repeated scan shows in the numbers.
        board.setInput(1, [&](u64) { return conversions++ * 10 / 32768.0; });
        ai.immediateTransfer.options = {.startsScans = false};
        ai.immediateTransfer.setWaitMode(waitMode);
        configureSlowly(kSampleClocked);
        run();
        // Forgets conversions made during the start, so that the first scan read counts from 0.
        conversions = 0;
        EXPECT_EQ(read(1, 100, 0), (std::vector<i16>{0, codeOf(3)}));
        // The first read ends with the second sample of its scan. The next scan's samples follow
        // 15 and 20 ms later, so time-outs after 17 and 18 ms both fall between them. Its first
        // sample must survive for the last read, or the channels would change places.
        EXPECT_TRUE(read(1, 17, -200474).empty());
        EXPECT_TRUE(read(1, 1, -200474).empty());
        EXPECT_EQ(read(2, 100, 0), (std::vector<i16>{1, codeOf(3), 2, codeOf(3)}));
        end();
    }
}

// No start() is called here: with the default options the read itself sets off the scan.
TEST_F(AnalogInputUnfinished, AReadOnDemandNeverDeliversAnOlderScan)
{
    constexpr struct {
        u32 timeout; // before the first sample has come, or behind it
        u64 pause;   // the engine may still be busy with the old scan
    } kCases[] = {{1, 20 * kMillisecond}, {7, 20 * kMillisecond}, {1, 0}, {7, 0}};
    for (const u32 waitMode : {kPoll, kBlock}) {
        for (const auto& [timeout, pause] : kCases) {
            SCOPED_TRACE(testing::Message() << waitMode << ", " << timeout << ", " << pause);
            board.setInput(1, 2.0);
            ai.immediateTransfer.options = {};
            ai.immediateTransfer.setWaitMode(waitMode);
            configureSlowly(kSoftwareTimed);
            // Another 5 ms before the first conversion, so the samples come about 5 and 10 ms
            // after the scan begins. A time-out of 1 ms precedes both, one of 7 ms falls between
            // them.
            timing.timing.conversionDelay = 100'000;
            apply();
            ai.commit(status);
            ai.arm(status);
            EXPECT_TRUE(read(1, timeout, -200474).empty());
            // After 20 ms the abandoned scan is over and its samples are waiting; without the
            // pause it is still running when the next read begins.
            if (pause) wait(pause);
            for (const i32 volts : {5, 7}) {
                board.setInput(1, volts);
                // codeOf(n) stands for n + 1 volts, so 5 V is expected as codeOf(4). The abandoned
                // scan was set up with 2 V and would show as codeOf(1). The second round finds
                // leftovers that the first did not remove.
                EXPECT_EQ(read(1, 100, 0), (std::vector<i16>{codeOf(volts - 1), codeOf(3)}));
            }
            end();
        }
    }
}

// Reads that block hear of each end of a scan, which must not take the clock away from the loop.
TEST_F(AnalogInputUnfinished, ALoopWhoseReadsBlockStillNoticesThatItIsLate)
{
    tImmediateWay<kBlock> way(*this);
    configure(kImmediateTransfer, {1}, kEndless);
    way.link(status);
    ai.wfnscPrimitive.parameters = {.checkAfterCount = 3};
    ai.wfnscPrimitive.commit(status);
    ai.wfnscPrimitive.arm(status);
    run();
    // Six rounds are more than checkAfterCount, and while each read follows its clock at once, no
    // wait may report lateness.
    for (u32 scan = 0; scan < 6; ++scan) {
        ai.wfnscPrimitive.waitForNextSampleClock(status);
        EXPECT_EQ(way.read(1, status).size(), 1u);
        EXPECT_EQ(status.code, 0);
    }
    // Two and a half periods let at least two clocks pass unattended, which the next wait must
    // report although the reads blocked on the same engine.
    wait(5 * kScanPeriod / 2);
    ai.wfnscPrimitive.waitForNextSampleClock(status);
    EXPECT_EQ(status.code, -209802);
    end();
    ai.wfnscPrimitive.uncommit(status);
    way.unlink(status);
}

TEST_F(AnalogInputUnfinished, ATimedLoopLeavesTheClockToTheWaits)
{
    for (const tAITimedLoopSignal signal : {kScanStartLoop, kScanEndLoop}) {
        configure(kNoTransfer, {1}, kEndless);
        timing.timing.timedLoopSignal = signal;
        apply();
        ai.wfnscPrimitive.parameters = {.polling = 1};
        ai.wfnscPrimitive.commit(status);
        ai.wfnscPrimitive.arm(status);
        run();
        const u64 begin = nSimulation::now();
        for (u32 scan = 0; scan < 5; ++scan) ai.wfnscPrimitive.waitForNextSampleClock(status);
        // The first clock comes one period after the start, so five waits end after five periods.
        // If the loop signal used up a clock that the polling wait needs, the sum would be at
        // least one period longer.
        EXPECT_NEAR(nSimulation::now() - begin, 5 * kScanPeriod, kScanPeriod / 10);
        EXPECT_EQ(status.code, 0);
        end();
        ai.wfnscPrimitive.uncommit(status);
    }
}

TEST_F(AnalogInputUnfinished, TheFirstWaitForAClockIgnoresOldOnes)
{
    for (const i32 polling : {0, 1}) {
        configure(kNoTransfer, {1}, kEndless);
        ai.wfnscPrimitive.parameters = {.polling = polling};
        ai.wfnscPrimitive.commit(status);
        ai.wfnscPrimitive.arm(status);
        run();
        wait(5 * kScanPeriod / 2 + kScanPeriod); // the first scan comes after one period
        // At 3.5 periods the clocks at 1, 2 and 3 have passed and the next is half a period away.
        // A wait that took an old clock would return at once, and missing them before the first
        // wait must not count as being late.
        const u64 begin = nSimulation::now();
        ai.wfnscPrimitive.waitForNextSampleClock(status);
        EXPECT_GT(nSimulation::now() - begin, kScanPeriod / 4);
        EXPECT_EQ(status.code, 0);
        end();
        ai.wfnscPrimitive.uncommit(status);
    }
}

TEST_F(AnalogInputUnfinished, ALateWaitThatRunsOutOfTimeSaysSo)
{
    for (const i32 polling : {0, 1}) {
        configure(kNoTransfer, {1}, kEndless);
        ai.wfnscPrimitive.parameters = {.polling = polling, .checkAfterCount = 1};
        ai.wfnscPrimitive.commit(status);
        ai.wfnscPrimitive.arm(status);
        run();
        ai.wfnscPrimitive.waitForNextSampleClock(status);
        wait(5 * kScanPeriod / 2);
        // Two clocks have been missed by now, and after the stop no further one comes. The wait is
        // thus both late and without a clock, and must report the time-out, not the lateness.
        ai.timingController.hammerStop(status);
        ai.wfnscPrimitive.setTimeout(2, status);
        EXPECT_EQ(status.code, 0);
        ai.wfnscPrimitive.waitForNextSampleClock(status);
        EXPECT_EQ(status.code, -200474) << polling;
        end();
        ai.wfnscPrimitive.uncommit(status);
    }
}

TEST_F(AnalogInputUnfinished, AChunkThatNoBufferCouldTakeEndsTheTransfer)
{
    tInterruptWay way(*this);
    fifo.interruptThreshold = 0x80000000; // its bytes would be 0 in 32 bits
    configure(kInterruptTransfer, {1}, kEndless);
    way.link(status);
    way.tStreamWay::arm(status);
    run();
    wait(2 * kScanPeriod);
    EXPECT_TRUE(way.read(1, status).empty());
    EXPECT_EQ(status.code, -200222);
    // The failure must announce the end of the transfer exactly once, not again for the read that
    // finds it.
    EXPECT_EQ(way.ends, 1u);
    end();
    way.unlink(status);
}

// Three states without a usable run: committed only, armed but not started, and started with its
// ring taken away. In each of them the read returns empty and without an error.
TEST_F(AnalogInputUnfinished, AnImmediateDMAReadOutsideARunGetsNothingAtOnce)
{
    tImmediateDMAWay<1, 0> way(*this);
    configure(kImmediateDMATransfer, {1}, kEndless);
    way.link(status);
    ai.commit(status);
    EXPECT_TRUE(way.read(1, status).empty());
    EXPECT_EQ(status.code, 0);

    ai.arm(status); // never started: only the disarm ends the read
    nSimulation::tHostThread other([&] {
        wait(5 * kMillisecond);
        // The other thread uses a scratch status, because the blocked read is using the shared one
        // at the same time.
        dropped([&](tStatus2& scratch) { ai.disarm(scratch); });
    });
    const u64 begin = nSimulation::now();
    EXPECT_TRUE(way.read(1, status).empty());
    EXPECT_EQ(status.code, 0);
    EXPECT_LT(nSimulation::now() - begin, 10 * kMillisecond);
    // The disarm must be complete before the next arm. The commit still holds, so it is not
    // repeated.
    other.join();

    ai.arm(status);
    ai.start(status);
    wait(5 * kScanPeriod / 2);
    ai.immediateDMATransfer.commitBuffer(status); // frees the ring that the channel writes into
    // Gives the channel time to write again, had it kept running after its ring was freed.
    wait(5 * kScanPeriod);
    EXPECT_TRUE(way.read(1, status).empty());
    EXPECT_EQ(status.code, 0);
    ai.disarm(status);
    ai.uncommit(status);
    way.unlink(status);
}

// Without any header of the supervisors.
TEST_F(AnalogInputUnfinished, ACommitOfAnImmediateTransferMeansItsSecondStep)
{
    const tSupStateTracker tracker;
    {
        // The block destroys this controller before the second one is made with the same tracker
        // and status.
        tAutoController controller(nQVDOSK100::kCommit, ai.immediateTransfer, tracker, status);
        EXPECT_EQ(ai.immediateTransfer.getTransferState(), kTransferCommitted);
    }
    tAutoController controller(nQVDOSK100::kCommit, ai.immediateDMATransfer, tracker, status);
    EXPECT_EQ(status.code, -50004) << "no channel for the ring";
}
