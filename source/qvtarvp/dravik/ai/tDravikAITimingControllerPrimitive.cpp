// The part that programs the chip's timing engine.
#include "includes/qvhavr/runAtomic.h"
#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/qvvoskp/iSchedulerAction.h"
#include "platform/qvvunp/iSync.h"
#include "source/qvtarvp/ai/tBaseAITimingControllerPrimitive.h"
#include "source/qvtarvp/dravik/encoders.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/tDravikHelper.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/ai/tDravikAITimingControllerPrimitive"};
constexpr tInterruptSource kInterrupts[] = {kAIRecordEnd, kAIScanEnd, kAIScanStart};
constexpr iSync::tParam kAutomaticEvent{.kind = 2, .argument = 0x20}, kManualEvent{.kind = 2};

// The four fields that each of the engine's triggers has, so that scan start, scan end, start and
// reference can go through the same program and reset.
struct tTriggerFields {
    tField source, inverted, edge, synchronized;
};
// clang-format off
constexpr tTriggerFields kScanStart{aiScanClock.source, aiScanClock.polarity, aiScanClock.bit5, aiScanClock.bit6};
constexpr tTriggerFields kScanEnd{aiScanClock.endSource, aiScanClock.endPolarity, aiScanClock.bit12, aiScanClock.bit13};
constexpr tTriggerFields kStart{aiTriggerSources.startSource, aiTriggerSources.startPolarity, aiTriggerSources.bit5, aiTriggerSources.bit6};
constexpr tTriggerFields kReference{aiTriggerSources.referenceSource, aiTriggerSources.referencePolarity, aiTriggerSources.bit12, aiTriggerSources.bit13};
// clang-format on

void program(tDravik& chip, const tTriggerFields& fields, u32 source, const tAITrigger& trigger,
             tStatus2& status)
{
    // These settings reach the chip when their register is flushed, in loadCounters, armCounters,
    // uncommit or disarm.
    chip.set(fields.source, source, status);
    chip.set(fields.inverted, trigger.inverted, status);
    chip.set(fields.edge, trigger.edge, status);
    chip.set(fields.synchronized, trigger.synchronized, status);
}

// The engine's own signal.
void reset(tDravik& chip, const tTriggerFields& fields, tStatus2& status)
{
    program(chip, fields, 0, {.inverted = 0, .edge = 1, .synchronized = 1}, status);
}

void flush(tDravik& chip, std::initializer_list<tRegister> registers, tStatus2& status)
{
    for (const tRegister& reg : registers) chip.flush(reg, status);
}
}

tBaseAITimingControllerPrimitive::tBaseAITimingControllerPrimitive(const tAIConverterCaps& converter,
                                                                   tDravikBus& bus, tStatus2& status)
    : chip(bus.getChip()),
      helper(bus.getHelper()),
      dispatcher(bus.getDispatcher()),
      recordEndSignal(syncOpen(kAutomaticEvent, &status.code)),
      recordEndSecondarySignal(syncOpen(kManualEvent, &status.code)),
      scansInConverter(converter.extraSamples)
{
    configureTriggers({});
    // Bits 14 and 15 rest at 1 while no run is armed: disarm puts them back, and arm works out the
    // values for a run.
    setAIModeHighBits(1, status);
    if (status.code >= 0) state.set(kIdle);
}

tBaseAITimingControllerPrimitive::~tBaseAITimingControllerPrimitive()
{
    // The handlers go first, so that no interrupt finds its events closed.
    removeHandlers();
    syncClose(recordEndSignal, nullptr);
    syncClose(recordEndSecondarySignal, nullptr);
}

// ------------------------------------------------------------------------------------------- programming

void tBaseAITimingControllerPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    // This has to come before the new timing is copied: disarm reads the timing mode of the armed
    // run to know whether the start trigger must be put back.
    if (state.get() == kArmed) dropped([&](tStatus2& scratch) { disarm(scratch); });
    // The run works on these copies. What is configured later takes effect with the next commit.
    timing = givenTiming;
    triggers = givenTriggers;
    programConversions(status);
    programScans(status);
    programRecord(status);
    loadCounters(status);
    chip.flushPostedWrites(status);

    timedLoopCount = 0;
    installHandlers(status);
    // Takes out whatever handlers were installed and resets the sources. Errors of the clean-up
    // are dropped, so the caller sees the one that made commit fail.
    if (status.code < 0) return dropped([&](tStatus2& scratch) { uncommit(scratch); });
    // Spares prepareArm a second load before the first run. arm clears the flag again.
    countersLoaded = true;
    state.set(kCommitted);
}

// What paces the conversions of a scan.
void tBaseAITimingControllerPrimitive::programConversions(tStatus2& status)
{
    const tAISignal& convertClock = triggers.convertClock;
    chip.set(aiOptions.bit6, isNonZeroOne(timing.word4), status);
    chip.set(aiTiming.convertSource, encodeTimebaseDivisor(convertClock.source), status);
    chip.set(aiTiming.convertPolarity, convertClock.inverted != 0, status);
    chip.set(aiTiming.bit3, timing.pacesConversions, status);
    chip.set(aiRecord.repeatConversions, isNonZeroOne(timing.grouped), status);
}

// What starts and ends a scan, and what pauses them. A single sample needs none of it.
void tBaseAITimingControllerPrimitive::programScans(tStatus2& status)
{
    // Modes are compared by their order: those below kSoftwareTimed have no scans to program, and
    // programRecord draws the same kind of line at kSampleClocked. A new mode must fit into that
    // order.
    if (timing.timingMode < kSoftwareTimed) {
        chip.set(aiControl.fastConvertTimebase, 1, status);
        return resetScans(status);
    }
    chip.set(aiControl.fastConvertTimebase, isNonZeroOne(triggers.fastConvertTimebase), status);
    chip.set(aiControl.ownScanClock, isNonZeroOne(triggers.internalSampleClock), status);
    chip.set(aiControl.pauseSource, encodeTimebaseDivisorAlt(triggers.pauseTrigger.source), status);
    chip.set(aiControl.pausePolarity, triggers.pauseTrigger.inverted, status);

    program(chip, kScanStart, encodeStartSelect(triggers.sampleClock.source), triggers.sampleClock, status);
    const bool allClocksOutside =
        !timing.pacesConversions && !triggers.internalSampleClock && triggers.convertClock.source != 0;
    // Must follow program, which has just set this field from the sample clock's own setting. It
    // applies when the engine paces neither scans nor conversions and the convert clock has a
    // source other than 0.
    if (allClocksOutside) chip.set(kScanStart.synchronized, 0, status);
    program(chip, kScanEnd, encodeTimebaseDivisor(triggers.scanEnd.source), triggers.scanEnd, status);
}

void tBaseAITimingControllerPrimitive::resetScans(tStatus2& status)
{
    chip.set(aiControl.pauseSource, 0, status);
    chip.set(aiControl.pausePolarity, 0, status);
    reset(chip, kScanStart, status);
    reset(chip, kScanEnd, status);
}

// What starts a record, and how long it is.
void tBaseAITimingControllerPrimitive::programRecord(tStatus2& status)
{
    constexpr u32 kFastTimebase = 28;
    const u32 timebase = encodeConvertSelect(triggers.sampleClockTimebase.source);
    // The defaults for every return below that comes before the finite case: an endless count and
    // no single record.
    countMode = kEndless;
    chip.set(aiTiming.singleRecord, 0, status);

    if (timing.timingMode < kSampleClocked) {
        chip.set(aiTiming.timebase, triggers.fastConvertTimebase ? kFastTimebase : timebase, status);
        chip.set(aiTiming.timebasePolarity, 0, status);
        chip.set(aiControl.bit9, 0, status);
        chip.set(aiControl.bit10, 0, status);
        return resetRecordTriggers(status);
    }
    chip.set(aiTiming.timebase, timebase, status);
    chip.set(aiTiming.timebasePolarity, triggers.sampleClockTimebase.inverted, status);
    program(chip, kStart, encodeTimebaseDivisor(triggers.startTrigger.source), triggers.startTrigger, status);
    chip.set(aiControl.bit9, timing.word20, status);
    chip.set(aiControl.bit10, timing.word21, status);
    if (timing.acquisitionMode != kFiniteAcquisition) return;

    // Pretrigger samples decide whether a reference trigger is used. With 100 before and 900 after
    // it, the mode is kWithReferenceTrigger and the registers get 99 and 899; with 0 before it,
    // the reference trigger is left out.
    countMode = timing.pretriggerSamples ? kWithReferenceTrigger : kNoReferenceTrigger;
    chip.set(aiTiming.singleRecord, timing.retriggered == 0, status);
    // The register takes one less than the number of scans, so 1000 samples are given as 999 and
    // the number must be at least 1.
    chip.set(aiPostTriggerScans, timing.posttriggerSamples - 1, status);
    chip.set(aiRecord.bit1, countMode == kWithReferenceTrigger, status);
    chip.set(aiRecord.bit2, countMode == kWithReferenceTrigger, status);
    if (countMode == kNoReferenceTrigger) return;
    program(chip, kReference, encodeTimebaseDivisorAlt(triggers.referenceTrigger.source),
            triggers.referenceTrigger, status);
    chip.set(aiPreTriggerScans, timing.pretriggerSamples - 1, status);
}

void tBaseAITimingControllerPrimitive::resetRecordTriggers(tStatus2& status)
{
    reset(chip, kStart, status);
    reset(chip, kReference, status);
    // Must follow the reset, which has just set this source to 0.
    chip.set(kReference.source, encodeTimebaseDivisorAlt(triggers.referenceTrigger.source), status);
}

void tBaseAITimingControllerPrimitive::loadCounters(tStatus2& status)
{
    constexpr u32 kFiniteReload = 6;
    tAIConfigurationScope configuration(chip, status);
    // Writes what the program methods have collected, so that sources and modes are in the
    // registers before the timers and counters are loaded.
    flush(chip, {aiOptions, aiTiming, aiRecord, aiControl, aiScanClock, aiTriggerSources}, status);

    // The convert timer is needed when the engine itself makes the conversions' clock: source 0
    // and pacesConversions set. Delay and divisor are given less one, so a divisor of 20 is loaded
    // as 19.
    if (timing.timingMode >= kSoftwareTimed && triggers.convertClock.source == 0 && timing.pacesConversions)
        helper.loadAIConvertTimer(timing.conversionDelay - 1, timing.conversionDivisor - 1, false, 1, status);
    if (timing.timingMode == kSampleClocked) {
        // An outside sample clock needs no scan timer, but the scan counter below is loaded in
        // either case.
        if (triggers.sampleClock.source == 0)
            helper.loadAIScanTimer(timing.startDelay - 1, timing.sampleClockDivisor - 1, false,
                                   timing.acquisitionMode == kFiniteAcquisition ? kFiniteReload : 0, status);
        flush(chip, {aiPostTriggerScans, aiPreTriggerScans}, status);
        chip.write(aiCommand.loadScanCounter, 1, status);
    }
    // A group of 4 is loaded as 3; one of 0 or 1 needs no repetition.
    if (timing.groupSize > 1) helper.loadAIRepeatCounter(timing.groupSize - 1, status);
    // countMode is kept from the last programRecord, so prepareArm can load the counters again
    // without a new commit.
    chip.write(aiTiming.continuous, countMode == kEndless, status);
    chip.write(aiRecord.waitForReference, countMode == kWithReferenceTrigger, status);
}

void tBaseAITimingControllerPrimitive::setAIModeHighBits(u32 value, tStatus2& status)
{
    tAIConfigurationScope configuration(chip, status);
    chip.set(aiRecord.bit14, value, status);
    chip.set(aiRecord.bit15, value, status);
    chip.flush(aiRecord, status);
}

void tBaseAITimingControllerPrimitive::uncommit(tStatus2& status)
{
    if (state.get() == kArmed) merged(status, [&](tStatus2& scratch) { disarm(scratch); });
    removeHandlers();
    merged(status, [&](tStatus2& scratch) {
        chip.set(aiOptions.bit6, 0, scratch);
        chip.set(aiTiming.convertSource, 0, scratch);
        chip.set(aiTiming.convertPolarity, 0, scratch);
        chip.set(aiControl.fastConvertTimebase, 0, scratch);
        chip.set(aiRecord.repeatConversions, 0, scratch);
        resetScans(scratch);
        resetRecordTriggers(scratch);
        {
            tAIConfigurationScope configuration(chip, scratch);
            flush(chip, {aiTiming, aiControl, aiScanClock, aiTriggerSources}, scratch);
        }
        chip.flushPostedWrites(scratch);
    });
    state.set(kIdle);
}

// -------------------------------------------------------------------------------------------- interrupts

// But for the sample starts, which few want to hear of.
void tBaseAITimingControllerPrimitive::installHandlers(tStatus2& status)
{
    // Other acquisitions have no last scan that the engine could announce, so the record-end
    // handler is left out even when somebody observes it.
    const bool isFinite = timing.timingMode == kSampleClocked && timing.acquisitionMode == kFiniteAcquisition;
    if (sampleEndObservers.hasActive() || timing.timedLoopSignal == kScanEndLoop)
        dispatcher.install(kAIScanEnd, &sampleEndHandler, &sampleEndHandler, status);
    if (lastConvertObservers.hasActive() && isFinite)
        dispatcher.install(kAIRecordEnd, &recordEndHandler, &recordEndHandler, status);
}

// By what is installed, not by the observers: they may have gone before.
void tBaseAITimingControllerPrimitive::removeHandlers()
{
    // Interrupts are disabled before their handlers go. This method has no status to report to, so
    // errors are dropped and the removal goes on.
    dropped([&](tStatus2& scratch) { disableInterrupts(scratch); });
    for (const tInterruptSource source : kInterrupts)
        if (dispatcher.isInstalled(source)) dispatcher.remove(source);
}

void tBaseAITimingControllerPrimitive::disableInterrupts(tStatus2& status)
{
    for (const tInterruptSource source : kInterrupts)
        if (dispatcher.isInstalled(source)) dispatcher.disable(source, status);
}

bool tBaseAITimingControllerPrimitive::hasSampleStartObservers() const
{
    // The two lists differ in when the interrupt is switched on: arm does it for kFromArm, while
    // observers in kOnDemand alone wait for a call of enableSampleStartInterrupt.
    return sampleStartObservers[kOnDemand].hasActive() || sampleStartObservers[kFromArm].hasActive();
}

void tBaseAITimingControllerPrimitive::enableSampleStartInterrupt(tStatus2& status)
{
    if (!hasSampleStartObservers() && timing.timedLoopSignal != kScanStartLoop) return;
    // Installed here and not in installHandlers, but removeHandlers finds it too, because it goes
    // through all of kInterrupts.
    dispatcher.install(kAIScanStart, &sampleStartHandler, &sampleStartHandler, status);
    chip.write(aiAcknowledge.scanStarted, 1, status); // of a clock that nobody waited for
    dispatcher.enable(kAIScanStart, status);
}

// ------------------------------------------------------------------------------------------------- a run

void tBaseAITimingControllerPrimitive::prepareArm(tStatus2& status)
{
    // Reached with the flag down when a transfer is armed again without a new commit, unless stop
    // found that the record had ended by itself.
    if (!countersLoaded) loadCounters(status);
}

void tBaseAITimingControllerPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    if (schedulerAction) schedulerAction->start(status);
    const i32 mode = timing.timingMode;
    if (mode == kSoftwareTimed) // scans need no start trigger
        program(chip, kStart, 31, {.inverted = 1, .edge = 0, .synchronized = 0}, status);
    // Both bits are 0 unless an outside convert clock paces scans. With such a clock, sample
    // clocking and pacesConversions 1, a finite acquisition gets 1 in both, a continuous one 1 in
    // bit 14 and 0 in bit 15. armCounters writes them to the chip.
    const bool pacedOutside = hasExternalConvertClock() && mode >= kSoftwareTimed;
    chip.set(aiRecord.bit14, pacedOutside && timing.pacesConversions == 1, status);
    chip.set(aiRecord.bit15,
             pacedOutside && mode == kSampleClocked &&
                 (timing.acquisitionMode != kContinuousAcquisition || !timing.pacesConversions),
             status);

    if (timing.timedLoopSignal == kScanStartLoop || sampleStartObservers[kFromArm].hasActive())
        enableSampleStartInterrupt(status);
    chip.write(aiAcknowledge.scanEnded, 1, status); // of a run that nobody heard
    for (const tInterruptSource source : {kAIScanEnd, kAIRecordEnd})
        if (dispatcher.isInstalled(source)) dispatcher.enable(source, status);

    // Flags, record ends and state are settled before armCounters, because an outside trigger may
    // bring the first interrupt as soon as the counters are armed.
    countersLoaded = isStoppedEarly = false;
    restartRecordEnds(status);
    state.set(kArmed);
    armCounters(status);
    // Undoes the scheduler action, the interrupts and the mode bits, and leaves the state at
    // kCommitted.
    if (status.code < 0) dropped([&](tStatus2& scratch) { disarm(scratch); });
}

void tBaseAITimingControllerPrimitive::armCounters(tStatus2& status)
{
    // The trigger sources and mode bits that arm has set are written first, then the arm bits,
    // with nothing allowed in between.
    runAtomic(chip.getBus(), status, [&](tStatus2& scratch) {
        tAIConfigurationScope configuration(chip, scratch);
        flush(chip, {aiTriggerSources, aiRecord}, scratch);
        const bool pacesConversions = timing.pacesConversions == 1;
        // The four bits are collected and go out in one flush, so the counters are armed together.
        // The convert timer and repeat counter stay out when the engine does not pace the
        // conversions.
        chip.set(aiCommand.armScanCounter, 1, scratch);
        chip.set(aiCommand.armScanTimer, 1, scratch);
        chip.set(aiCommand.armConvertTimer, pacesConversions, scratch);
        chip.set(aiCommand.armRepeatCounter, pacesConversions, scratch);
        chip.flush(aiCommand, scratch);
    });
    chip.flushPostedWrites(status);
}

void tBaseAITimingControllerPrimitive::start(tStatus2& status)
{
    if (status.code < 0) return;
    restartRecordEnds(status);
    const i32 mode = hasStart(timing.timingMode) ? timing.timingMode : startMode;
    // A single sample is converted directly. Software timing asks for a scan, and sample clocking
    // gives the start trigger of a whole record.
    if (mode == kSingleSample) return helper.convertNowAtomic(status);
    chip.write(mode == kSoftwareTimed ? aiTrigger.scanNow : aiTrigger.start, 1, status);
}

// A run that is stopped early gets the end of its record here, so that the observers hear of every end.
void tBaseAITimingControllerPrimitive::stop(tStatus2& status)
{
    // The other modes have no record to end, so there is nothing to wait for.
    if (status.code < 0 || timing.timingMode != kSampleClocked) return;
    // The record has ended by itself, and the next arm can do without loading the counters.
    if (recordEndCount != 0) {
        countersLoaded = true;
    } else {
        // The engine halts before the end of the record is made up below, so that it does not go
        // on scanning after its observers were told.
        hammerStop(status);
        runAtomic(chip.getBus(), status, [&](tStatus2&) {
            isStoppedEarly = recordEndCount == 0; // the last scan may have come meanwhile
            onRecordEnd();
        });
        if (isCutShort()) kSource.report(status, 200010, 202);
    }
    // The code 200010 is positive and so a warning: an early stop still goes through the waits
    // below.
    if (status.code < 0) return;
    recordEndSignal->wait(iSync::kForever, &status.code);
    // If the deferred part has not run yet, it is done here on the caller's thread. The waits have
    // no time limit, so both parts are over when the counts are restarted for the next run.
    if (recordEndSecondaryCount == 0) onRecordEndDeferred();
    recordEndSecondarySignal->wait(iSync::kForever, &status.code);
    restartRecordEnds(status);
}

void tBaseAITimingControllerPrimitive::hammerStop(tStatus2& status)
{
    runAtomic(chip.getBus(), status, [&](tStatus2& scratch) {
        tAIConfigurationScope configuration(chip, scratch);
        chip.write(aiCommand.stop, 1, scratch);
    });
    // Outside the atomic part, so that the stop has reached the chip before the caller goes on.
    chip.flushPostedWrites(status);
}

void tBaseAITimingControllerPrimitive::disarm(tStatus2& status)
{
    merged(status, [&](tStatus2& scratch) {
        // The engine stops before its interrupts are disabled and its mode bits go back to their
        // resting value.
        hammerStop(scratch);
        disableInterrupts(scratch);
        setAIModeHighBits(1, scratch);
        // Takes back the start trigger that arm put in for software timing. Nothing else writes
        // that register here, hence the flush of its own.
        if (timing.timingMode == kSoftwareTimed) {
            tAIConfigurationScope configuration(chip, scratch);
            program(chip, kStart, 0, {.inverted = 0, .edge = 0, .synchronized = 0}, scratch);
            chip.flush(aiTriggerSources, scratch);
        }
        chip.flushPostedWrites(scratch);
    });
    // Stopped after the engine, in the reverse order of arm, and even when the steps above have
    // failed.
    if (schedulerAction) merged(status, [&](tStatus2& scratch) { schedulerAction->stop(scratch); });
    // Set after errors too, so that a following commit or uncommit does not disarm again.
    state.set(kCommitted);
}
}
