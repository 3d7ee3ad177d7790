#include "includes/qvhavr/runAtomic.h"
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvpellox/tDeviceGUIDStatusDescriptionISRSafe.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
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
                                                                   tBaseAO_FIFOPrimitive& fifo,
                                                                   const tDeviceInfoRecord& deviceInfo,
                                                                   tStatus2& status)
    : tDeviceInfoPrimitive(deviceInfo),
      chip(bus.getChip()),
      helper(bus.getHelper()),
      dispatcher(bus.getDispatcher()),
      fifo(fifo)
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
    {
        tRegisterScope timing(chip, {kAOTimingLock}, status);
        programPause(status);
        programStart(status);
        programCounts(status);
        programUpdates(status);
        helper.programAOTriggerOptions(configuration.triggerOptionE, configuration.triggerOptionF,
                                       configuration.triggerOptionG, status);
    }
    installHandlers(status);
    countsLoaded = true;
    position = 0;
    state.set(kCommitted);
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tBaseAOTimingControllerPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    aborted = false;
    samplesSeen = lastCount = 0;
    done.reset();
    if (!std::exchange(countsLoaded, false)) programCounts(status);
    if (configuration.sampleMode == kAOFinite) dispatcher.enable(kAOGenerationEnd, status);
    if (configuration.startTriggerSelect) dispatcher.enable(kAOStartTrigger, status);
    setPause(0, status);

    const bool fromFIFO = !configuration.withoutFIFO && configuration.sampleMode != kAOSinglePoint;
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
    if (status.code < 0 || configuration.startTriggerSelect) return;
    state.set(kRunning); // a short generation ends before the next line
    tRegisterScope lock(chip, {kAOTriggerLock}, status);
    chip.write(aoTrigger.start, 1, status, kForce);
    chip.flushPostedWrites(status);
}

// No update may still ask the FIFO for samples when that is disarmed.
void tBaseAOTimingControllerPrimitive::stop(tStatus2& status)
{
    dropped([&](tStatus2& scratch) { helper.stopAOAtomic(scratch); });
    if (!configuration.withoutFIFO) {
        if (configuration.sampleMode == kAOFinite) reportEarlyStop(status);
        fifo.disarm(status);
    }
    halt();
    merged(status, [&](tStatus2& scratch) { getPosition(scratch, true); });
    tellDone();
}

void tBaseAOTimingControllerPrimitive::reportEarlyStop(tStatus2& status) const
{
    const nQVUJR100::nQVPELLOX_1_0::tDeviceGUIDStatusDescriptionISRSafe device(*deviceInfo.deviceGUID);
    kSource.report(status, 200010, 612, device);
}

void tBaseAOTimingControllerPrimitive::disarm(tStatus2&)
{
    halt();
    tellDone();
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
    state.set(kCommitted);
}

void tBaseAOTimingControllerPrimitive::tellDone()
{
    if (doneObserver && done.tellNow()) doneObserver->signalDone();
}

// -------------------------------------------------------------------------------------------------- set-up

void tBaseAOTimingControllerPrimitive::programPause(tStatus2& status)
{
    tAOConfigurationScope scope(chip, status);
    chip.set(aoPause.source, encodeTimebaseDivisorAlt(configuration.pauseSelect), status);
    chip.set(aoPause.polarity, isNonZeroOne(configuration.pauseFlag), status);
    chip.set(aoPause.enable, configuration.pauseSelect != 0, status);
    chip.flush(aoPause, status, kForce);
}

void tBaseAOTimingControllerPrimitive::programStart(tStatus2& status)
{
    const tAOTimingConfiguration& from = configuration;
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
    helper.programAOCounts(configuration.sampleMode != kAOFinite, configuration.firstPassSamples,
                           configuration.laterPassSamples, configuration.passCount, status);
}

void tBaseAOTimingControllerPrimitive::programUpdates(tStatus2& status)
{
    const tAOTimingConfiguration& from = configuration;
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
    if (configuration.sampleMode == kAOSinglePoint && !configuration.polling)
        dispatcher.install(kAOUpdate, &updateHandler, nullptr, status);
}

// ---------------------------------------------------------------------------------------- while it runs

void tBaseAOTimingControllerPrimitive::rearmOnEvent18(tStatus2& status)
{
    rearm(kAORearmedEnd, aoAcknowledge.rearmedEnded, aoTrigger.rearmForEnd, status);
}

void tBaseAOTimingControllerPrimitive::rearmOnEvent8(tStatus2& status)
{
    rearm(kAOGenerationEnd, aoAcknowledge.generationEnded, aoTrigger.rearmForGenerationEnd, status);
}

void tBaseAOTimingControllerPrimitive::rearm(tInterruptSource source, tField acknowledge, tField strobe,
                                             tStatus2& status)
{
    chip.write(acknowledge, 1, status);
    chip.flushPostedWrites(status);
    dispatcher.enable(source, status);
    tRegisterScope lock(chip, {kAOTriggerLock}, status);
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
// then another change is refused.
void tBaseAOTimingControllerPrimitive::setPeriod(u32 period, tStatus2& status)
{
    const u32 inUse = chip.read(aoPeriodStatus.periodRegister, status);
    if (status.code < 0) return;
    if (inUse != periodRegister) return kSource.report(status, -201261, periodRegister ? 944 : 932);
    periodRegister = 1 - periodRegister;

    tRegisterScope lock(chip, {kAOTriggerLock}, status);
    chip.write(aoPeriod[periodRegister], period - 1, status, kForce);
    chip.write(aoTrigger.switchPeriod, 1, status, kForce);
    chip.write(aoPeriod[1 - periodRegister], configuration.initialDelay - 1, status, kForce);
    chip.flushPostedWrites(status);
    configuration.period = period;
}

void tBaseAOTimingControllerPrimitive::strobeRegister22Bit0Atomic(tStatus2& status)
{
    runAtomic(chip.getBus(), status, [&](tStatus2& status) { chip.write(aoCommand.updateNow, 1, status); });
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
    const u32 latch = state.get() == kRunning; // a stopped engine needs none
    if (!latch && !force) return position;
    if (status.code < 0) return 0;
    tRegisterScope lock(chip, {kAOTriggerLock}, status);
    chip.set(aoTrigger.latchSamplesLeft, latch, status);
    chip.write(aoTrigger.latchPassesLeft, latch, status, kForce);
    const u32 samplesLeft = chip.refresh(aoSamplesLeft, status);
    const u32 passesLeft = chip.refresh(aoPassesLeft, status);
    chip.set(aoTrigger.latchSamplesLeft, 0, status);
    chip.write(aoTrigger.latchPassesLeft, 0, status);

    const u64 passes = configuration.passCount - 1 - passesLeft; // behind the engine; counts on without end
    return position =
               passes * configuration.laterPassSamples + configuration.firstPassSamples - samplesLeft - 1;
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

u32 tBaseAOTimingControllerPrimitive::readCounter120(tStatus2& status)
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
    if (dispatcher.isInstalled(kAOUpdate)) dispatcher.enable(kAOUpdate, status);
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
    dropped([&](tStatus2& scratch) { dispatcher.disable(kAORearmedEnd, scratch); });
    return kSecondaryWanted;
}

u32 tBaseAOTimingControllerPrimitive::onGenerationEnd()
{
    dropped([&](tStatus2& scratch) {
        dispatcher.disable(kAOGenerationEnd, scratch);
        dispatcher.disable(kAOUnderflow, scratch); // nothing is missing any more
        if (configuration.laterPassSamples) chip.write(aoTrigger.endOfPass, 1, scratch);
    });
    return kSecondaryWanted;
}

// Whoever hears of the end may ask for the position and start again: that comes last.
void tBaseAOTimingControllerPrimitive::onEnded()
{
    position =
        u64{configuration.passCount - 1} * configuration.laterPassSamples + configuration.firstPassSamples;
    halt();
    if (!configuration.withoutFIFO) dropped([&](tStatus2& scratch) { fifo.disarm(scratch); });
    tellDone();
}
}
