#include "includes/qvhavr/runAtomic.h"
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvpellox/tDeviceGUIDStatusDescriptionISRSafe.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/ao/tAORun.h"
#include "source/qvtarvp/ao/tBaseAOTimingControllerPrimitive.h"
#include "source/qvtarvp/ao/tBaseAO_FIFOPrimitive.h"
#include "source/qvtarvp/dravik/encoders.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvp/iDoneObserver.h"
#include "source/qvtarvrlp/dravik/tDravikHelper.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <utility>

namespace nQVUJP100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/ao/tDravikAOTimingControllerPrimitive"};
constexpr tInterruptSource kSources[] = {kAOGenerationEnd, kAOStartTrigger, kAORearmedEnd, kAOUpdate};
}

tBaseAOTimingControllerPrimitive::tBaseAOTimingControllerPrimitive(const tAOCaps& caps, tDravikBus& bus,
                                                                   tBaseAO_FIFOPrimitive& fifo, tAORun& run,
                                                                   const tDeviceInfoRecord& deviceInfo,
                                                                   tStatus2& status)
    : tDeviceInfoPrimitive(deviceInfo),
      chip(bus.getChip()),
      helper(bus.getHelper()),
      dispatcher(bus.getDispatcher()),
      fifo(fifo),
      run(run)
{
    helper.resetAO(status);
    helper.setAODefaults(
        {.exportSelect = 0, .option6 = 0, .option5 = 1, .option12 = 1, .fromFIFO = caps.fifoDepth != 0},
        status);
    if (status.code >= 0) state.set(kIdle);
}

tBaseAOTimingControllerPrimitive::~tBaseAOTimingControllerPrimitive()
{
    doneObserver = nullptr; // may be gone already
    dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

// -------------------------------------------------------------------------------------------- life of a run

void tBaseAOTimingControllerPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    dropped([&](tStatus2& scratch) { uncommit(scratch); }); // one that still stands
    options = configuration;
    run.begin();
    {
        tRegisterScope timing(chip, {kAOTimingLock}, status);
        programPause(status);
        programStart(status);
        programCounts(status);
        programUpdates(status);
        helper.programAOTriggerOptions(options.triggerOptionE, options.triggerOptionF, options.triggerOptionG,
                                       status);
    }
    installHandlers(status);
    countsLoaded = true;
    state.set(kCommitted);
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tBaseAOTimingControllerPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    aborted = false;
    samplesSeen = 0;
    lastCount = options.firstPassSamples - 1; // none of them is out
    run.begin();
    run.observerTold.reset();
    if (!std::exchange(countsLoaded, false)) programCounts(status);
    for (const tField event : {aoAcknowledge.generationEnded, aoAcknowledge.startTriggered})
        chip.write(event, 1, status); // may be left of a run that was stopped in that moment
    if (options.sampleMode == kAOFinite) dispatcher.enable(kAOGenerationEnd, status);
    if (options.startTriggerSelect) dispatcher.enable(kAOStartTrigger, status);
    setPause(0, status);

    const bool fromFIFO = !options.withoutFIFO && options.sampleMode != kAOSinglePoint;
    {
        tAOConfigurationScope scope(chip, status);
        chip.write(aoOptions.fromFIFO, fromFIFO, status, kForce);
    }
    state.set(kArmed); // from the next line on a trigger can start it
    helper.armAO(fromFIFO, true, status);
    if (status.code < 0) dropped([&](tStatus2& scratch) { disarm(scratch); });
}

void tBaseAOTimingControllerPrimitive::start(tStatus2& status)
{
    if (status.code < 0 || options.startTriggerSelect) return;
    state.set(kRunning); // a short generation ends before the next line
    tRegisterScope lock(chip, {kAOTriggerLock}, status);
    chip.write(aoTrigger.start, 1, status, kForce);
    chip.flushPostedWrites(status);
}

void tBaseAOTimingControllerPrimitive::stop(tStatus2& status)
{
    const u32 end = endRun(true, status);
    if (end == tAORun::kStoppedEarly && !options.withoutFIFO) reportEarlyStop(status);
}

void tBaseAOTimingControllerPrimitive::reportEarlyStop(tStatus2& status) const
{
    const nQVUJR100::nQVPELLOX_1_0::tDeviceGUIDStatusDescriptionISRSafe device(*deviceInfo.deviceGUID);
    kSource.report(status, 200010, 612, device);
}

// A FIFO that waits for an engine which never ran can be used by the next one.
void tBaseAOTimingControllerPrimitive::disarm(tStatus2& status)
{
    endRun(state.get() == kRunning, status);
}

void tBaseAOTimingControllerPrimitive::uncommit(tStatus2& status)
{
    if (state.get() == kIdle || state.get() == kUnderConstruction) return;
    if (state.get() != kCommitted) disarm(status);
    release(status);
    state.set(kIdle);
}

void tBaseAOTimingControllerPrimitive::release(tStatus2& status)
{
    for (const tInterruptSource source : kSources)
        if (dispatcher.isInstalled(source)) dispatcher.remove(source);
    if (pauseActive) merged(status, [&](tStatus2& scratch) { setPause(0, scratch); });
    merged(status, [&](tStatus2& scratch) {
        constexpr u32 kOwnTimebase = 28;
        tRegisterScope lock(chip, {kAOTimingLock}, scratch);
        tAOConfigurationScope scope(chip, scratch);
        chip.write(aoPause.enable, 0, scratch);
        chip.write(aoTiming.timebase, kOwnTimebase, scratch);
        chip.write(aoTiming.updateSource, 0, scratch);
        chip.write(aoStartTrigger.source, 0, scratch);
    });
}

// ----------------------------------------------------------------------------------------- the end of a run

// The chip knows of the last sample before its interrupt has come.
void tBaseAOTimingControllerPrimitive::noteEnd(tStatus2& status)
{
    if (options.sampleMode != kAOFinite || run.getEnd() != tAORun::kNotOver) return;
    if (chip.read(aoStatus.generationEnded, status)) run.finish(tAORun::kPlayed);
}

// Holds while the trigger lock is held.
bool tBaseAOTimingControllerPrimitive::isRunning(tStatus2& status)
{
    if (state.get() != kRunning) return false;
    noteEnd(status);
    return run.getEnd() == tAORun::kNotOver;
}

// Every run ends here; answers why. No update may still ask the FIFO for samples when that is disarmed. The
// trigger lock keeps out who asks for the position or changes the period. Whoever hears of the end may do so
// and start again: that comes last.
u32 tBaseAOTimingControllerPrimitive::endRun(bool withFIFO, tStatus2& status)
{
    tStatus2 locking;
    tSyncScope scope(run.ending, locking);
    if (run.getEnd() != tAORun::kPlayed) { // else the engine stands by itself
        dropped([&](tStatus2& scratch) { helper.stopAOAtomic(scratch); });
        dropped([&](tStatus2& scratch) { noteEnd(scratch); }); // the chip may have been faster
        run.finish(options.sampleMode == kAOFinite ? tAORun::kStoppedEarly : tAORun::kStopped);
    }
    const u32 end = run.getEnd();
    if (withFIFO && !options.withoutFIFO) fifo.disarm(status);
    merged(status, [&](tStatus2& scratch) {
        tRegisterScope lock(chip, {kAOTriggerLock}, scratch);
        halt();
        run.position = readPosition(0, scratch);
        if (state.get() != kIdle) state.set(kCommitted);
    });
    if (doneObserver && run.observerTold.tellNow()) doneObserver->signalDone();
    return end;
}

// Stops the engine and loads the start delay again, for the next run.
void tBaseAOTimingControllerPrimitive::halt()
{
    runAtomic(chip.getBus(), nullptr, [&](tStatus2& scratch) {
        helper.stopAOAtomic(scratch);
        chip.write(aoBuffer.periodRegister, 1 - periodRegister, scratch, kForce);
        chip.write(aoCommand.loadPeriod, 1, scratch, kForce);
        chip.write(aoBuffer.periodRegister, periodRegister, scratch, kForce);
        chip.flushPostedWrites(scratch);
    });
    for (const tInterruptSource source : kSources)
        dropped([&](tStatus2& scratch) { dispatcher.disable(source, scratch); });
}

// -------------------------------------------------------------------------------------------------- set-up

void tBaseAOTimingControllerPrimitive::programPause(tStatus2& status)
{
    tAOConfigurationScope scope(chip, status);
    chip.set(aoPause.source, encodeTimebaseDivisorAlt(options.pauseSelect), status);
    chip.set(aoPause.polarity, isNonZeroOne(options.pauseFlag), status);
    chip.set(aoPause.enable, options.pauseSelect != 0, status);
    chip.flush(aoPause, status, kForce);
}

void tBaseAOTimingControllerPrimitive::programStart(tStatus2& status)
{
    const tAOTimingConfiguration& from = options;
    helper.programAOUpdateSource({.startTriggerSelect = encodeAOSourceSelect(from.startTriggerSelect),
                                  .startTriggerFlag = isNonZeroOne(from.startTriggerFlag),
                                  .startOptionA = from.startOptionA,
                                  .startOptionB = from.startOptionB,
                                  .startOptionC = from.startOptionC,
                                  .startEnable = from.startEnable,
                                  .triggerOptionD = isNonZeroOne(from.triggerOptionD)},
                                 status);
}

void tBaseAOTimingControllerPrimitive::programCounts(tStatus2& status)
{
    helper.programAOCounts(options.sampleMode != kAOFinite, options.firstPassSamples,
                           options.laterPassSamples, options.passCount, status);
}

void tBaseAOTimingControllerPrimitive::programUpdates(tStatus2& status)
{
    const tAOTimingConfiguration& from = options;
    periodRegister = 0;
    helper.programAOUpdateInterval({.updateSelectA = encodeTimebaseDivisor(from.updateSelectA),
                                    .updateSelectAFlag = isNonZeroOne(from.updateSelectAFlag),
                                    .updateSelectB = encodeConvertSelect(from.updateSelectB),
                                    .updateSelectBFlag = isNonZeroOne(from.updateSelectBFlag),
                                    .period = from.period,
                                    .periodFlag = from.periodFlag,
                                    .initialDelay = from.initialDelay},
                                   status);
}

void tBaseAOTimingControllerPrimitive::installHandlers(tStatus2& status)
{
    dispatcher.install(kAOStartTrigger, &startTriggerHandler, nullptr, status);
    dispatcher.install(kAORearmedEnd, &rearmedEndHandler, &rearmedEndHandler, status);
    dispatcher.install(kAOGenerationEnd, &generationEndHandler, &generationEndHandler, status);
    if (options.sampleMode == kAOSinglePoint && !options.polling)
        dispatcher.install(kAOUpdate, &updateHandler, nullptr, status);
}

// ---------------------------------------------------------------------------------------- while it runs

void tBaseAOTimingControllerPrimitive::rearmForEnd(tStatus2& status)
{
    rearm(kAORearmedEnd, aoAcknowledge.rearmedEnded, aoTrigger.rearmForEnd, status);
}

void tBaseAOTimingControllerPrimitive::rearmForGenerationEnd(tStatus2& status)
{
    rearm(kAOGenerationEnd, aoAcknowledge.generationEnded, aoTrigger.rearmForGenerationEnd, status);
}

void tBaseAOTimingControllerPrimitive::rearm(tInterruptSource source, tField acknowledge, tField strobe,
                                             tStatus2& status)
{
    tRegisterScope lock(chip, {kAOTriggerLock}, status);
    if (status.code < 0 || !isRunning(status)) return; // nobody would switch the interrupt off again
    chip.write(acknowledge, 1, status);
    chip.flushPostedWrites(status);
    dispatcher.enable(source, status);
    chip.write(strobe, 1, status);
    chip.flushPostedWrites(status);
}

void tBaseAOTimingControllerPrimitive::setPause(u32 on, tStatus2& status)
{
    if (status.code < 0) return;
    chip.write(aoControl.paused, on, status, kForce);
    pauseActive = on != 0;
}

// The new period takes the register that the engine does not use. It changes over with the next update; until
// then another change is refused. While the engine waits for its trigger, the register in use can take it:
// the first update loads it from there.
bool tBaseAOTimingControllerPrimitive::setPeriod(u32 period, tStatus2& status)
{
    tRegisterScope lock(chip, {kAOTriggerLock}, status);
    const u32 inUse = chip.read(aoPeriodStatus.periodRegister, status);
    if (status.code >= 0 && state.get() == kArmed) {
        chip.write(aoPeriod[periodRegister], period - 1, status, kForce);
        chip.flushPostedWrites(status);
        return true;
    }
    if (status.code < 0 || !isRunning(status)) return false;
    if (inUse != periodRegister) {
        kSource.report(status, -201261, periodRegister ? 944 : 932);
        return true;
    }
    periodRegister = 1 - periodRegister;
    chip.write(aoPeriod[periodRegister], period - 1, status, kForce);
    chip.write(aoTrigger.switchPeriod, 1, status, kForce);
    chip.write(aoPeriod[1 - periodRegister], options.initialDelay - 1, status, kForce);
    chip.flushPostedWrites(status);
    return true;
}

void tBaseAOTimingControllerPrimitive::updateNowAtomic(tStatus2& status)
{
    runAtomic(chip.getBus(), status, [&](tStatus2& scratch) { chip.write(aoCommand.updateNow, 1, scratch); });
    chip.flushPostedWrites(status);
}

void tBaseAOTimingControllerPrimitive::enableExportA(tStatus2& status)
{
    constexpr u32 kLine = 5, kUpdateClock = 3;
    {
        tRegisterScope lock(chip, {kPFILock}, status);
        chip.write(pfiDirection.line(kLine), 1, status);
    }
    tRegisterScope lock(chip, {kAOTimingLock}, status);
    chip.write(aoPause.exportSelect, kUpdateClock, status, kForce);
    chip.flushPostedWrites(status);
}

// ------------------------------------------------------------------------------------------------ counters

u64 tBaseAOTimingControllerPrimitive::getPosition(tStatus2& status, bool force)
{
    tRegisterScope lock(chip, {kAOTriggerLock}, status);
    const u32 latch = state.get() == kRunning; // a stopped engine needs none
    if (!latch && !force) return run.position;
    return status.code < 0 ? 0 : readPosition(latch, status);
}

// Under the trigger lock. After the last sample the counters stay where they were before it.
u64 tBaseAOTimingControllerPrimitive::readPosition(u32 latch, tStatus2& status)
{
    chip.set(aoTrigger.latchSamplesLeft, latch, status);
    chip.write(aoTrigger.latchPassesLeft, latch, status, kForce);
    const u32 samplesLeft = chip.refresh(aoSamplesLeft, status);
    const u32 passesLeft = chip.refresh(aoPassesLeft, status);
    chip.set(aoTrigger.latchSamplesLeft, 0, status);
    chip.write(aoTrigger.latchPassesLeft, 0, status);

    noteEnd(status);
    const bool isFinite = options.sampleMode == kAOFinite;
    const u64 first = options.firstPassSamples;
    const u64 later = isFinite && options.laterPassSamples ? options.laterPassSamples : first;
    if (isFinite && run.getEnd() == tAORun::kPlayed) return (options.passCount - 1) * later + first;
    const u32 passes = options.passCount - 1 - passesLeft; // behind the engine; counts on without end
    return passes * later + first - samplesLeft - 1;
}

u32 tBaseAOTimingControllerPrimitive::readPassSamplesLeft(tStatus2& status)
{
    return readLatched(aoTrigger.latchSamplesLeft, aoSamplesLeft, status);
}

u32 tBaseAOTimingControllerPrimitive::readPassesLeft(tStatus2& status)
{
    return readLatched(aoTrigger.latchPassesLeft, aoPassesLeft, status);
}

u32 tBaseAOTimingControllerPrimitive::readLatched(tField latch, const tRegister& counter, tStatus2& status)
{
    tRegisterScope lock(chip, {kAOTriggerLock}, status);
    chip.write(latch, 1, status);
    const u32 left = chip.refresh(counter, status);
    chip.write(latch, 0, status);
    return left;
}

u32 tBaseAOTimingControllerPrimitive::readUpdates(tStatus2& status)
{
    return chip.refresh(aoUpdates, status);
}

// -------------------------------------------------------------------------------------------- sample clock

bool tBaseAOTimingControllerPrimitive::isSampleClockSeen(tStatus2& status)
{
    return chip.read(aoStatus.updated, status);
}

void tBaseAOTimingControllerPrimitive::acknowledgeSampleClock(tStatus2& status)
{
    chip.write(aoAcknowledge.updated, 1, status);
}

void tBaseAOTimingControllerPrimitive::enableSampleClockInterrupt(tStatus2& status)
{
    if (!dispatcher.isInstalled(kAOUpdate)) return;
    acknowledgeSampleClock(status); // the next one counts, not an old one
    dispatcher.enable(kAOUpdate, status);
}

u32 tBaseAOTimingControllerPrimitive::onUpdate()
{
    sampleClock.signal();
    return kHandled;
}

// -------------------------------------------------------------------------------------- start and end events

u32 tBaseAOTimingControllerPrimitive::onStartTrigger()
{
    if (state.get() == kRunning) return kNotMine;
    dropped([&](tStatus2& scratch) { dispatcher.disable(kAOStartTrigger, scratch); });
    state.set(kRunning);
    return kHandled;
}

u32 tBaseAOTimingControllerPrimitive::onRearmedEnd()
{
    if (state.get() != kRunning) return kNotMine;
    run.finish(tAORun::kPlayed);
    dropped([&](tStatus2& scratch) { dispatcher.disable(kAORearmedEnd, scratch); });
    return kSecondaryWanted;
}

u32 tBaseAOTimingControllerPrimitive::onGenerationEnd()
{
    run.finish(tAORun::kPlayed);
    dropped([&](tStatus2& scratch) {
        dispatcher.disable(kAOGenerationEnd, scratch);
        dispatcher.disable(kAOUnderflow, scratch); // nothing is missing any more
        if (options.laterPassSamples) chip.write(aoTrigger.endOfPass, 1, scratch);
    });
    return kSecondaryWanted;
}

// By now the run may have been stopped, and another one begun.
void tBaseAOTimingControllerPrimitive::onEnded()
{
    tStatus2 locking;
    tSyncScope scope(run.ending, locking);
    const bool isArmed = state.get() == kArmed || state.get() == kRunning;
    if (isArmed && run.getEnd() == tAORun::kPlayed)
        dropped([&](tStatus2& scratch) { endRun(true, scratch); });
}
}
