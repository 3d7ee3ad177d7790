// Readers that are too slow, destinations that do not take what comes, partners that nobody linked.
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "tests/analogInput/transferWays.h"

using namespace nQVUJP100;

namespace {
// Provokes transfers that go wrong and checks the code the reader gets, how often the end is told,
// and that a normal run works afterwards. As in the other transfer tests, input 1 yields its
// conversion count, so a sample's value tells which scan it is. The first tests have readers or
// destinations that fall behind, the later ones lack a partner or a valid setting. A test
// configures the bench, then run links, commits, arms and starts, and end undoes this in the
// reverse order. The status has to be cleared between an expected error and the cleanup, so that
// the cleanup's own result can be seen.
struct AnalogInputFaults : testing::Test, tAnalogInputBench {
    AnalogInputFaults()
    {
        board.setInput(1, [this](u64) { return conversions++ * 10 / 32768.0; });
    }
    void run(tWay& way)
    {
        way.link(status);
        ai.commit(status);
        way.arm(status);
        ai.arm(status);
        conversions = 0;
        ai.start(status);
        ASSERT_EQ(status.code, 0);
    }
    void end(tWay& way)
    {
        ai.disarm(status);
        way.disarm(status);
        ai.uncommit(status);
        way.unlink(status);
    }
    // Clears the status, then reads three fresh scans. Configure renews the timing, triggers and
    // scan list but not the FIFO record or the options of the primitives; a test that changed
    // those resets them itself where they matter.
    void expectGoodRun(tWay& way, tAITransferMechanism mechanism)
    {
        status.clear();
        configure(mechanism, {1}, 3);
        run(way);
        EXPECT_EQ(way.read(3, status), (std::vector<i16>{0, 1, 2}));
        end(way);
        EXPECT_EQ(status.code, 0);
    }
    u32 conversions = 0;
};
}

// ------------------------------------------------------------------------------------------ slow readers

TEST_F(AnalogInputFaults, ASampleClockThatIsMissedIsReported)
{
    constexpr u32 kForever = 0xFFFFFFFF;
    const struct {
        const char* name;
        tBaseAI_WFNSCPrimitive::tWaitParameters parameters;
        u32 timeout; // of the last wait
        // 250'000 ns are two and a half scan periods: two clocks pass unseen, and the wait begins
        // midway before the next one.
        u64 delay;   // before it
        i32 code;
        u32 clocks; // for which it waits
    } kCases[] = {
        {"on time", {.checkAfterCount = 2}, 1000, 0, 0, 1},
        {"late", {.checkAfterCount = 2}, 1000, 250'000, -209802, 1},
        {"late, a warning", {.lateIsWarning = 1, .checkAfterCount = 2}, kForever, 250'000, 209802, 1},
        {"late, without a wait", {.checkAfterCount = 2, .waitWhenLate = 0}, 1000, 250'000, -209802, 0},
        {"among the first", {.checkAfterCount = 3}, 1000, 250'000, 0, 1},
        {"checked from the start", {.checkAfterCount = 0}, 1000, 250'000, -209802, 1},
        {"no time left", {.checkAfterCount = 2}, 0, 0, -200474, 0},
    };
    for (const i32 polling : {0, 1}) {
        for (const auto& it : kCases) {
            SCOPED_TRACE(testing::Message() << it.name << (polling ? ", polled" : ", interrupts"));
            status.clear();
            configure(kNoTransfer, {1}, kEndless);
            ai.wfnscPrimitive.parameters = it.parameters;
            ai.wfnscPrimitive.parameters.polling = polling;
            // The first waits get a full second; the case's own timeout is set only before the
            // last wait.
            ai.wfnscPrimitive.setTimeout(1000, status);
            ai.wfnscPrimitive.commit(status);
            ai.wfnscPrimitive.parameters.polling = !polling; // counts from the next commit on
            ai.commit(status);
            ai.arm(status);
            ai.wfnscPrimitive.arm(status);
            ai.start(status);
            for (u32 wait = 0; wait < 2; ++wait) ai.wfnscPrimitive.waitForNextSampleClock(status);
            EXPECT_EQ(status.code, 0);

            if (it.delay) wait(it.delay);
            ai.wfnscPrimitive.setTimeout(it.timeout, status);
            const u64 begin = nSimulation::now();
            ai.wfnscPrimitive.waitForNextSampleClock(status);
            const u64 took = nSimulation::now() - begin;
            EXPECT_EQ(status.code, it.code);
            // Rounds to whole periods: from 50 us to just under 150 us counts as one clock, less
            // as none.
            EXPECT_EQ((took + kScanPeriod / 2) / kScanPeriod, it.clocks);

            status.clear();
            ai.disarm(status);
            ai.uncommit(status);
            ai.wfnscPrimitive.uncommit(status);
            EXPECT_EQ(status.code, 0);
        }
    }
}

TEST_F(AnalogInputFaults, ALateReadIsReportedAndMayTakeTheNewestScan)
{
    const struct {
        bool newestOnly, isWarning;
        i32 code;
        // After samples 0 and 1 were read, four more periods bring 2 to 5. The oldest is 2 and the
        // newest 5.
        i16 sample;
    } kCases[] = {{false, false, -209800, 2}, {false, true, 209800, 2}, {true, true, 209800, 5}};
    for (const tAITransferMechanism mechanism : {kImmediateTransfer, kImmediateDMATransfer}) {
        for (const auto& it : kCases) {
            SCOPED_TRACE(testing::Message() << mechanism << ", newest only: " << it.newestOnly);
            status.clear();
            tImmediateWay<kPoll> immediate(*this);
            tImmediateDMAWay<0, 0> dma(*this);
            tWay& way = mechanism == kImmediateTransfer ? static_cast<tWay&>(immediate) : dma;
            configure(mechanism, {1}, kEndless);
            way.link(status);
            // Link writes options of its own, so the case's options must come after it, and before
            // the commit that takes them over. Both primitives get them, but only the chosen
            // mechanism uses them.
            ai.immediateTransfer.options = {false, true, it.newestOnly, 2, it.isWarning};
            ai.immediateDMATransfer.options = {it.newestOnly, 0, 0, 1, 2, it.isWarning};
            ai.commit(status);
            ai.arm(status);
            conversions = 0;
            ai.start(status);
            EXPECT_EQ(way.read(1, status), std::vector<i16>{0});
            EXPECT_EQ(way.read(1, status), std::vector<i16>{1});
            EXPECT_EQ(status.code, 0);
            wait(4 * kScanPeriod);
            EXPECT_EQ(way.read(1, status), std::vector<i16>{it.sample});
            EXPECT_EQ(status.code, it.code);
            status.clear();
            end(way);
            ai.immediateTransfer.options = {};
            EXPECT_EQ(status.code, 0);
        }
    }
}

TEST_F(AnalogInputFaults, TheEndCheckWarnsOfSamplesThatAReadLeaves)
{
    tImmediateWay<kPoll> way(*this);
    // Set before run, since link leaves this option as it is.
    ai.immediateTransfer.options.skipEndCheck = false;
    configure(kImmediateTransfer, {1}, kEndless);
    run(way);
    EXPECT_EQ(ai.immediateTransfer.getTransferState(), kTransferArmed);
    EXPECT_EQ(way.read(1, status), std::vector<i16>{0});
    EXPECT_EQ(status.code, 0);
    EXPECT_FALSE(ai.wfnscPrimitive.dataPending);
    // Three more scans arrive and the next read takes only one, so samples remain and the check
    // warns. The read itself still succeeds with the oldest sample.
    wait(3 * kScanPeriod);
    EXPECT_EQ(way.read(1, status), std::vector<i16>{1});
    EXPECT_EQ(status.code, 80002);
    EXPECT_EQ(status.getLine(), 1613u);
    EXPECT_TRUE(ai.wfnscPrimitive.dataPending);

    status.clear();
    end(way);

    // Only the first reads of a run drop older scans then.
    ai.immediateTransfer.options.newestScanOnly = true;
    ai.immediateTransfer.options.lateReadLimit = 2;
    // The count of reads begins again with each run, so both runs drop older scans in two reads
    // and leave them in the third.
    for (u32 life = 0; life < 2; ++life) {
        run(way);
        for (const bool isDropping : {true, true, false}) {
            wait(3 * kScanPeriod);
            EXPECT_EQ(way.read(1, status).size(), 1u);
            EXPECT_EQ(ai.deviceFIFO.isFIFOEmpty(status), isDropping);
        }
        status.clear();
        end(way);
    }
    ai.immediateTransfer.options = {};
    expectGoodRun(way, kImmediateTransfer);
}

// The FIFO of such a board moves two samples at once; the last one may come after the FIFO was found empty.
TEST_F(AnalogInputFaults, ASampleThatComesLateAfterTheLastConversionIsStillRead)
{
    constexpr u32 kStatus = 0x104, kEmpty = 1 << 12;
    // One element of 4 bytes holds two samples of 2 bytes, which makes the reader treat the FIFO
    // as one that moves pairs.
    constexpr tAISampleCaps kPairs{.fifoSize = 8190, .elementSize = 4, .sampleSize = 2};
    for (const bool isPaired : {false, true}) {
        tAICaps caps = *record.ai;
        if (isPaired) caps.samples = &kPairs;
        // A separate reader on the bench's parts, with altered capabilities. The subsystem is
        // configured for no transfer and does not know it, so the test commits and arms it by
        // hand. The capabilities are declared earlier and outlive it.
        tBaseAIImmediateTransferPrimitive reader(
            {ai.scanningFrontEnd, ai.adc, ai.timingController, ai.deviceFIFO, bus, info}, ai.wfnscPrimitive,
            caps);
        reader.options.startsScans = false;
        configure(kNoTransfer, {1}, 1);
        reader.onReserve(status);
        reader.commit(status);
        reader.commitTransfer(status);
        ai.commit(status);
        reader.arm(status);
        ai.arm(status);
        ai.start(status);
        wait(kMillisecond);

        u32 looks = 0;
        // The first look finds the FIFO empty and later ones do not, although the only conversion
        // is long done.
        board.overrideRead(kStatus, 16, [&] { return looks++ == 0 ? kEmpty : 0; });
        i16 sample = 0;
        u32 bytes = 0;
        // With pairs the reader must look once more and gets 1 scan; otherwise it takes the first
        // answer and returns 0.
        EXPECT_EQ(reader.read(&sample, 1, status, bytes, 100, kMilliseconds), isPaired);
        // Removed before the disarm, which should see the real register again.
        board.overrideRead(kStatus, 16, {});
        ai.disarm(status);
        ai.uncommit(status);
        EXPECT_EQ(status.code, 0);
    }
}

TEST_F(AnalogInputFaults, AReaderWhomTheRingOvertookGetsNothingMore)
{
    // Asking for the newest scan does not help either: both modes must report the loss.
    for (const u32 newestOnly : {0, 1}) {
        tImmediateDMAWay<1, 0> way(*this);
        configure(kImmediateDMATransfer, {1}, kEndless);
        way.link(status);
        ai.immediateDMATransfer.options.newestScanMode = newestOnly;
        ai.commit(status);
        ai.arm(status);
        ai.start(status);
        // Long enough without a read for the board to overwrite scans that were not fetched.
        wait(8200 * kScanPeriod);
        // The second read starts with a cleared status and must fail as well, because the run is
        // over for this reader.
        for (u32 read = 0; read < 2; ++read) {
            status.clear();
            EXPECT_TRUE(way.read(1, status).empty());
            EXPECT_EQ(status.code, -200714);
        }
        EXPECT_EQ(way.ends, 1u);
        status.clear();
        end(way);
        expectGoodRun(way, kImmediateDMATransfer);
    }
}

TEST_F(AnalogInputFaults, ABufferThatNobodyEmptiesEndsInAnOverflow)
{
    tDMAWay way(*this);
    configure(kDMATransfer, {1}, kEndless);
    run(way);
    // The buffer holds 10000 scans. The other 5000 are left to the FIFO, which cannot take them
    // all.
    wait(15'000 * kScanPeriod);
    std::vector<i16> samples = way.read(10'000, status);
    EXPECT_EQ(samples.size(), 10'000u);
    // What reached the buffer before the loss is complete: sample 9999 is the 10000th.
    EXPECT_EQ(samples.back(), 9'999);
    // The reason for the end comes only with a read that finds no more samples, so the rest is
    // read first.
    while (way.read(1000, status).size()) {}
    EXPECT_EQ(status.code, -200010);
    status.clear();
    end(way);
    expectGoodRun(way, kDMATransfer);
}

TEST_F(AnalogInputFaults, ADestinationThatIsFullEndsTheTransferForGood)
{
    tInterruptWay way(*this);
    fifo.interruptThreshold = 0; // still one sample at a time
    configure(kInterruptTransfer, {1}, kEndless);
    run(way);
    // 100 scans more than the buffer holds, so the destination at last refuses a sample.
    wait(10'100 * kScanPeriod);
    EXPECT_FALSE(bus.getDispatcher().isEnabled(nQVUJRLP100::kAIFIFO)) << "the rest would raise it for ever";
    EXPECT_EQ(way.read(10'000, status).size(), 10'000u);
    EXPECT_EQ(way.read(1, status).size(), 0u);
    EXPECT_EQ(status.code, -200222);
    EXPECT_EQ(way.ends, 1u);
    status.clear();
    end(way);
    expectGoodRun(way, kInterruptTransfer);
}

// It finds more than half a FIFO, but not two halves.
TEST_F(AnalogInputFaults, AnInterruptThatComesLateReadsNoMoreThanThereIs)
{
    constexpr u32 kHalf = 2048;
    tInterruptWay way(*this);
    fifo.conditionSelect = 1; // at half a FIFO, and then
    fifo.thresholdSelect = 0; // until it is empty
    fifo.interruptThreshold = kHalf;
    configure(kInterruptTransfer, {1}, kEndless);
    run(way);
    // Holds the interrupt back while 2048 + 50 samples collect. When it is enabled again, the
    // handler finds one half and a bit, and reading a second half would take samples that are not
    // there.
    bus.getDispatcher().disable(nQVUJRLP100::kAIFIFO, status);
    wait((kHalf + 50) * kScanPeriod);
    ai.deviceFIFO.enableFIFOInterrupt(status);
    wait((kHalf + 50) * kScanPeriod);
    const std::vector<i16> samples = way.read(2 * kHalf, status);
    ASSERT_EQ(samples.size(), 2 * kHalf);
    // Checks across both interrupts that no sample is missing, repeated or made up.
    for (u32 i = 0; i < samples.size(); ++i) ASSERT_EQ(samples[i], static_cast<i16>(i));
    EXPECT_EQ(status.code, 0);
    end(way);
}

TEST_F(AnalogInputFaults, AnInterruptThatFindsNoEndOfSamplesEndsTheTransfer)
{
    constexpr u32 kStatus = 0x104, kPendingAndNotEmpty = 1 << 15;
    tInterruptWay way(*this);
    configure(kInterruptTransfer, {1}, kEndless);
    run(way);
    // The FIFO now seems to be filled for ever, so a handler that reads until it is empty needs a
    // limit of its own.
    board.overrideRead(kStatus, 16, [] { return kPendingAndNotEmpty; });
    wait(2 * kScanPeriod);
    board.overrideRead(kStatus, 16, {});
    EXPECT_FALSE(bus.getDispatcher().isEnabled(nQVUJRLP100::kAIFIFO));
    // The values read meanwhile mean nothing and are skipped; only the reason that follows them
    // counts.
    while (way.read(1000, status).size()) {}
    EXPECT_EQ(status.code, -200322);
    EXPECT_EQ(way.ends, 1u);
    status.clear();
    end(way);
    expectGoodRun(way, kInterruptTransfer);
}

// Its end is still being told when the next run begins.
TEST_F(AnalogInputFaults, ALossDoesNotReachTheNextRun)
{
    tImmediateDMAWay<0, 0> way(*this);
    configure(kImmediateDMATransfer, {1}, 3);
    way.link(status);
    ai.commit(status);
    // Steps the disarm through 0 to 9.9 us after the loss in steps of 100 ns, so that it meets the
    // telling of the end at many different moments.
    for (u64 delay = 0; delay < 10 * kMicrosecond; delay += 100) {
        ai.arm(status);
        ai.start(status);
        board.inject(tSimulatedBoard::kAIOverflow);
        if (delay) wait(delay);
        ai.disarm(status);

        // Sets the count of ends back to 0. An end of the lost run that arrives later would make
        // it 2 at the check below.
        way.arm(status);
        ai.arm(status);
        conversions = 0;
        ai.start(status);
        ASSERT_EQ(way.read(3, status), (std::vector<i16>{0, 1, 2})) << delay;
        ai.stop(status);
        ai.disarm(status);
        ASSERT_EQ(way.ends, 1u) << delay;
    }
    end(way);
    EXPECT_EQ(status.code, 0);
}

// --------------------------------------------------------------------------------------- missing partners

TEST_F(AnalogInputFaults, AnInterruptTransferNeedsADestination)
{
    // The way is not linked, so the primitive has no destination, and this is noticed at the arm
    // and not at the commit.
    configure(kInterruptTransfer, {1}, 10);
    ai.commit(status);
    ai.arm(status);
    EXPECT_EQ(status.code, -50004);
    // Uncommit after a failed arm must work too. It gets another status because the bench's still
    // holds the failure.
    dropped([&](tStatus2& scratch) { ai.uncommit(scratch); });
    tInterruptWay way(*this);
    expectGoodRun(way, kInterruptTransfer);
}

TEST_F(AnalogInputFaults, ImmediateReadsNeedAWaiterAndScansThatEnd)
{
    const struct {
        u32 waitMode;
        i32 scanEnd;
    } kCases[] = {{7, kLastOfGroup}, {kPoll, 5}};
    tImmediateWay<kPoll> way(*this);
    for (const auto& it : kCases) {
        configure(kImmediateTransfer, {1}, 10);
        timing.triggers.scanEnd.source = it.scanEnd;
        apply();
        way.link(status);
        // Comes after link, which sets a valid wait mode.
        ai.immediateTransfer.setWaitMode(it.waitMode);
        ai.commit(status);
        ai.arm(status);
        // Neither mistake is reported by commit or arm; the first read does it.
        EXPECT_EQ(status.code, 0);
        EXPECT_TRUE(way.read(1, status).empty());
        EXPECT_EQ(status.code, -50150);
        status.clear();
        end(way);
        expectGoodRun(way, kImmediateTransfer);
    }
}

TEST_F(AnalogInputFaults, ImmediateDMANeedsAChannelABufferAndSamples)
{
    tImmediateDMAWay<0, 0> way(*this);
    // Ending and disarming must do no harm when no channel was ever reserved.
    dropped([&](tStatus2& scratch) { ai.immediateDMATransfer.finishRun({}, scratch); });
    dropped([&](tStatus2& scratch) { ai.immediateDMATransfer.disarm(scratch); });
    EXPECT_TRUE(way.read(1, status).empty());
    EXPECT_EQ(status.code, -50004);

    status.clear();
    configure(kImmediateDMATransfer, {1}, 10);
    // An entry of this kind gives no sample, so the scan is empty and the commit refuses it.
    frontEnd.scanList[0].positiveInput = kGhostInput;
    apply();
    way.link(status);
    ai.commit(status);
    EXPECT_EQ(status.code, -50150);
    status.clear();
    way.unlink(status);
    expectGoodRun(way, kImmediateDMATransfer);
}

TEST(AnalogInputImmediateDMA, GivesBackAChannelThatTheBoardDoesNotKnow)
{
    tModel model = kModelQ318;
    // Takes the old count as the number of the extra channel: with n channels before, they are 0
    // to n - 1 and the new one is n.
    const i32 unknown = static_cast<i32>(model.dmaChannels++);
    tAnalogInputBench bench(model);
    iBus& bus = bench.bus.getPlatformBus();
    // Uses up the channels the board knows, so the reservation can only get the extra one.
    for (i32 number = 0; number < unknown; ++number) EXPECT_EQ(bus.acquireDMAChannel(nullptr), number);
    bench.ai.immediateDMATransfer.reserveChannel(bench.status);
    EXPECT_EQ(bench.status.code, -50004);
    // The platform hands out the same number again, which it can do only if the failed reservation
    // returned it.
    EXPECT_EQ(bus.acquireDMAChannel(nullptr), unknown);
}
