// Whom the primitives tell of a run's events, how a run ends, and what a failure leaves behind.
#include "platform/qvvoskp/iSchedulerAction.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "tests/analogInput/tAnalogInputBench.h"

using namespace nQVUJP100;
using namespace nQVUJRLP100;

namespace {
// Counts the calls of any observer interface that has these two methods, so one template serves
// the last conversion, sample starts and ends, overflow and overrun.
template <class Observer, class Subject> struct tCounted final : Observer {
    u32 onInterrupt(Subject&, tStatus2&) override { return ++calls; }
    void onSecondaryInterrupt(Subject&, tStatus2&) override
    {
        // Counts before it runs the action, so the count is right even if the action ends the run.
        // The action is optional, and calling an empty std::function would throw.
        ++deferredCalls;
        if (then) then();
    }
    u32 calls = 0, deferredCalls = 0;
    std::function<void()> then;
};

struct AnalogInputRuns : testing::Test, tAnalogInputBench {
    void run()
    {
        ai.commit(status);
        ai.arm(status);
        ai.start(status);
    }
    // Ends a run without stopping it first. Tests that need ai.stop call it themselves, before
    // this.
    void end()
    {
        ai.disarm(status);
        ai.uncommit(status);
    }
    // True if a handler for one of these analog input interrupts is still installed. The tests use
    // it to see that the end of a run, or a failure, left nothing behind.
    bool hasHandlers() const
    {
        for (const tInterruptSource source :
             {kAIFIFO, kAIFIFOOverflow, kAIOverrun, kAIRecordEnd, kAIScanStart, kAIScanEnd})
            if (bus.getDispatcher().isInstalled(source)) return true;
        return false;
    }
    // Destroyed before the bench, which is a base class of the fixture. Tests that register it
    // therefore take it out again before they end.
    tCounted<tBaseAITimingControllerPrimitive::iLastConvertObserver, tBaseAITimingControllerPrimitive>
        lastConvert;
};
}

TEST_F(AnalogInputRuns, TheLastConversionIsToldOnceHoweverARunEnds)
{
    // The last case repeats the second, to show that an endless run that was stopped does not
    // disturb the finite run after it.
    const struct {
        u32 scans;
        u64 stopAfter;
        i32 code;
        size_t samples;
    } kCases[] = {
        {20, kMillisecond, 200010, 9}, // stopped early
        {20, 5 * kMillisecond, 0, 20},
        {kEndless, kMillisecond, 0, 9},
        {20, 5 * kMillisecond, 0, 20},
    };
    for (const auto& it : kCases) {
        SCOPED_TRACE(testing::Message() << it.scans << " scans, " << it.stopAfter);
        // The first case leaves the warning 200010 in the status, which must not reach the next.
        status.clear();
        lastConvert.calls = lastConvert.deferredCalls = 0;
        configure(kNoTransfer, {1}, it.scans);
        ai.timingController.addLastConvertObserver(&lastConvert, status);
        run();
        wait(it.stopAfter);
        // Before the stop, only a finite run that got through all its scans has told of its last
        // conversion. For the early and the endless runs, the stop itself must do it.
        EXPECT_EQ(lastConvert.calls, it.code == 0 && it.scans != kEndless);
        ai.stop(status);
        // Exactly one in every case: stopping a run that has already finished must not tell a
        // second time.
        EXPECT_EQ(lastConvert.calls, 1u);
        EXPECT_EQ(lastConvert.deferredCalls, 1u);
        EXPECT_EQ(status.code, it.code);

        EXPECT_EQ(readFIFO().size(), it.samples);
        // Time passes and the FIFO stays empty, so the conversions have really ended and were not
        // just read out.
        wait(kMillisecond);
        EXPECT_TRUE(readFIFO().empty());
        ai.timingController.removeLastConvertObserver(&lastConvert); // before the task ends
        end();
        EXPECT_FALSE(hasHandlers());
    }
}

TEST_F(AnalogInputRuns, LossesAreToldWhileARunLasts)
{
    tCounted<tBaseAIDeviceFIFOPrimitive::iAIOverflowObserver, tBaseAIDeviceFIFOPrimitive> overflow;
    tCounted<tBaseAI_ADCPrimitive::iObserver, tBaseAI_ADCPrimitive> overrun;
    ai.deviceFIFO.addOverflowObserver(&overflow, status);
    ai.adc.addObserver(&overrun, status);
    configure(kNoTransfer, {1}, kEndless);
    run();
    // Twice, since a first loss must neither end the run nor leave its interrupt switched off for
    // the second.
    for (u32 count = 1; count <= 2; ++count) {
        board.inject(tSimulatedBoard::kAIOverflow);
        wait(kMillisecond);
        board.inject(tSimulatedBoard::kAIOverrun);
        wait(kMillisecond);
        EXPECT_EQ(overflow.deferredCalls, count);
        EXPECT_EQ(overrun.deferredCalls, count);
    }

    // A run that ends because of the loss: the interrupt must not come back.
    overrun.then = [&] { end(); };
    board.inject(tSimulatedBoard::kAIOverrun);
    wait(kMillisecond);
    EXPECT_FALSE(bus.getDispatcher().isEnabled(kAIOverrun));
    board.inject(tSimulatedBoard::kAIOverflow);
    board.inject(tSimulatedBoard::kAIOverrun);
    wait(kMillisecond);
    // Overflow stays at the 2 from the loop. Overrun has one more, the one that ended the run; the
    // injections after that reach nobody.
    EXPECT_EQ(overflow.calls, 2u);
    EXPECT_EQ(overrun.calls, 3u);
    EXPECT_FALSE(hasHandlers());
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogInputRuns, SampleStartsAreToldFromTheArmingOnOrOnDemand)
{
    tCounted<tBaseAITimingControllerPrimitive::iSampleStartObserver, tBaseAITimingControllerPrimitive> starts;
    for (const auto kind :
         {tBaseAITimingControllerPrimitive::kOnDemand, tBaseAITimingControllerPrimitive::kFromArm}) {
        // The same observer serves both passes, so its counts must start again from zero.
        starts.calls = starts.deferredCalls = 0;
        ai.timingController.addSampleStartObserver(&starts, kind, status);
        configure(kNoTransfer, {1}, 5);
        run();
        wait(kMillisecond);
        // Five scans give five calls when told from the arming on. An observer on demand hears
        // nothing here, as the test never asks for it.
        EXPECT_EQ(starts.calls, kind == tBaseAITimingControllerPrimitive::kFromArm ? 5u : 0u);
        EXPECT_EQ(starts.deferredCalls, starts.calls);
        end();
        ai.timingController.removeSampleStartObserver(&starts);
    }
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogInputRuns, WhatNobodyHeardOfARunIsNotToldInTheNext)
{
    tCounted<tBaseAITimingControllerPrimitive::iSampleEndObserver, tBaseAITimingControllerPrimitive> ends;
    // This first run has no observers, so its sample ends and its last conversion go unheard.
    configure(kNoTransfer, {1, 3}, 5);
    run();
    wait(kMillisecond);
    end();

    ai.timingController.addSampleEndObserver(&ends, status);
    ai.timingController.addLastConvertObserver(&lastConvert, status);
    ai.commit(status);
    ai.arm(status);
    // Armed but not started: anything counted by now could only be a leftover of the first run.
    wait(kMillisecond);
    EXPECT_EQ(ends.calls, 0u);
    EXPECT_EQ(lastConvert.calls, 0u);
    ai.start(status);
    wait(kMillisecond);
    // Five scans of two channels give 5 sample ends, not 10: one for each scan, not for each
    // conversion.
    EXPECT_EQ(ends.calls, 5u);
    EXPECT_EQ(lastConvert.calls, 1u);
    ai.timingController.removeSampleEndObserver(&ends);
    ai.timingController.removeLastConvertObserver(&lastConvert);
    end();
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogInputRuns, AFullFIFOIsAnOverflow)
{
    tCounted<tBaseAIDeviceFIFOPrimitive::iAIOverflowObserver, tBaseAIDeviceFIFOPrimitive> overflow;
    // The stop comes from the observer itself. Otherwise the endless run would go on after the
    // overflow.
    overflow.then = [&] { ai.timingController.hammerStop(status); };
    ai.deviceFIFO.addOverflowObserver(&overflow, status);
    configure(kNoTransfer, {1}, kEndless);
    run();
    // The extra half period puts this look between two scans, when 4095 samples have been taken
    // without a loss. The overflow must come within the ten periods that follow.
    wait(4095 * kScanPeriod + kScanPeriod / 2);
    EXPECT_EQ(overflow.deferredCalls, 0u);
    wait(10 * kScanPeriod);
    EXPECT_EQ(overflow.deferredCalls, 1u);
    // The samples taken before the overflow are kept and can still be read.
    EXPECT_EQ(readFIFO().size(), 4095u);
    end();
}

TEST_F(AnalogInputRuns, ATimedLoopRunsWithEachScan)
{
    struct tAction final : nQVDOSK110::iSchedulerAction {
        void fire(u64 count, u32 value) override { fired.push_back({count, value}); }
        void stop(tStatus2&) override { ++stops; }
        void start(tStatus2&) override { ++starts; }
        std::vector<std::pair<u64, u32>> fired;
        u32 starts = 0, stops = 0;
    };
    for (const tAITimedLoopSignal signal : {kScanStartLoop, kScanEndLoop}) {
        tAction action;
        ai.timingController.setSchedulerAction(&action);
        configure(kNoTransfer, {1}, 3);
        // Settings changed after configure take effect through apply, so these three have to stand
        // between the two.
        timing.timing.timedLoopSignal = signal;
        timing.timing.timedLoopTimeout = 7;
        timing.timing.conversionPeriod = 8;
        apply();
        run();
        wait(kMillisecond);
        end();
        // 7 and 8 differ so that the test can tell which setting reaches the action: the timed
        // loop timeout for scan starts, the conversion period for scan ends.
        const u32 value = signal == kScanStartLoop ? 7 : 8;
        EXPECT_EQ(action.fired, (std::vector<std::pair<u64, u32>>{{0, value}, {1, value}, {2, value}}));
        EXPECT_EQ(action.starts + action.stops, 2u);
    }
    // The action of the last pass no longer exists, so the controller must not keep its address.
    ai.timingController.setSchedulerAction(nullptr);
    EXPECT_EQ(status.code, 0);
}

// -------------------------------------------------------------------------------------------- unwinding

TEST_F(AnalogInputRuns, AFailedCommitOrArmTakesBackItsSteps)
{
    const struct {
        const char* name;
        tAITransferMechanism mechanism;
        i32 input;
        i32 commitCode, armCode;
    } kCases[] = {
        {"early in the commit", kDMATransfer, 99, -50150, -50150},
        {"last step of the commit", kImmediateDMATransfer, 1, -50004, -50004}, // no channel reserved
        {"in the arming", kDMATransfer, 1, 0, -50150},                         // no channel linked
    };
    for (const auto& it : kCases) {
        SCOPED_TRACE(it.name);
        status.clear();
        configure(it.mechanism, {it.input}, 10);
        ai.commit(status);
        EXPECT_EQ(status.code, it.commitCode);
        // A failed commit has to remove the handlers it installed by itself. After a good one they
        // stay until the uncommit.
        EXPECT_EQ(hasHandlers(), it.commitCode == 0);
        // In the first two cases the status has already failed, so arming must leave the commit's
        // code as it is. Only the third case fails here.
        ai.arm(status);
        EXPECT_EQ(status.code, it.armCode);
        for (const tInterruptSource source : {kAIFIFOOverflow, kAIOverrun, kAIRecordEnd})
            EXPECT_FALSE(bus.getDispatcher().isEnabled(source));
        // Uncommit gets a scratch status, because the bench's own still holds the error of the
        // arming. After a failed commit there is nothing to uncommit.
        if (it.commitCode == 0) dropped([&](tStatus2& scratch) { ai.uncommit(scratch); });
        EXPECT_FALSE(hasHandlers());

        status.clear();
        // An ordinary run on the same subsystem has to work as if the failure had never happened.
        configure(kNoTransfer, {1}, 10);
        run();
        wait(2 * kMillisecond);
        EXPECT_EQ(readFIFO(), std::vector<i16>(10, codeOf(1)));
        // Asked before end, which could remove what is looked for. This run has no transfer and
        // adds no observer, so it needs no handlers itself.
        EXPECT_FALSE(hasHandlers()) << "an observer of the failed task is left";
        end();
        EXPECT_EQ(status.code, 0);
    }
}
