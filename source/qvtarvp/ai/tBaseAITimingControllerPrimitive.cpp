// The part that needs no chip: settings, observers, and the end of a record.
#include "source/qvtarvp/ai/tBaseAITimingControllerPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvvoskp/iSchedulerAction.h"
#include "platform/qvvunp/iSync.h"

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAITimingControllerPrimitive"};
// Marks a setting that the caller left open. The defaults replace this value and leave a given 0
// or 1 alone.
constexpr i32 kUnset = -1;

// Source 0 and kKeptConvertTimer count as internal; configureTriggers clears the inversion for
// both.
bool isExternal(const tAISignal& convertClock)
{
    return convertClock.source != 0 && convertClock.source != kKeptConvertTimer;
}

void setDefault(i32& value, i32 otherwise)
{
    if (value == kUnset) value = otherwise;
}

// Some sources are looked at in one way only, whatever the settings say.
void normalise(tAITrigger& trigger, std::initializer_list<tAITrigger> fixedTriggers)
{
    for (const tAITrigger& fixed : fixedTriggers) {
        if (trigger.source != fixed.source) continue;
        // A matching row replaces the whole trigger, and only an inversion that the row leaves
        // unset is taken from the caller. A start trigger with source 31 gets inverted 1, edge 0
        // and synchronized 1, whatever was given. A source without a row keeps its settings, and
        // the defaults 0, 1 and 1 fill the gaps.
        const i32 inverted = fixed.inverted == kUnset ? trigger.inverted : fixed.inverted;
        trigger = fixed;
        trigger.inverted = inverted;
        return;
    }
    setDefault(trigger.inverted, 0);
    setDefault(trigger.edge, 1);
    setDefault(trigger.synchronized, 1);
}
}

void tBaseAITimingControllerPrimitive::addSampleStartObserver(iSampleStartObserver* observer,
                                                              tSampleStartKind kind, tStatus2& status)
{
    if (status.code < 0) return;
    sampleStartObservers[kind].add(observer, status);
    // A change of observers sets the state to idle, here and in the other add and remove methods.
    // The handlers below that ask for kArmed then pass nothing on until the controller is armed
    // again, so observers belong to a commit and not to a run.
    state.set(kIdle);
}

void tBaseAITimingControllerPrimitive::addSampleEndObserver(iSampleEndObserver* observer, tStatus2& status)
{
    if (status.code < 0) return;
    sampleEndObservers.add(observer, status);
    state.set(kIdle);
}

void tBaseAITimingControllerPrimitive::addLastConvertObserver(iLastConvertObserver* observer,
                                                              tStatus2& status)
{
    if (status.code < 0) return;
    lastConvertObservers.add(observer, status);
    state.set(kIdle);
}

void tBaseAITimingControllerPrimitive::removeSampleStartObserver(iSampleStartObserver* observer)
{
    // The kind is not asked for, so an observer is taken out of the list of every kind.
    for (auto& observers : sampleStartObservers) observers.remove(observer);
    state.set(kIdle);
}

void tBaseAITimingControllerPrimitive::removeSampleEndObserver(iSampleEndObserver* observer)
{
    sampleEndObservers.remove(observer);
    state.set(kIdle);
}

void tBaseAITimingControllerPrimitive::removeLastConvertObserver(iLastConvertObserver* observer)
{
    lastConvertObservers.remove(observer);
    state.set(kIdle);
}

void tBaseAITimingControllerPrimitive::configure(const tAITimingControllerRuntimeData& settings,
                                                 tStatus2& status)
{
    if (status.code < 0) return;
    givenTiming = settings.timing;
    // The mode is already in givenTiming; this call is there to keep startMode in step.
    setTimingMode(givenTiming.timingMode, status);
    // Without applyTriggers the triggers given earlier stay in force.
    if (settings.applyTriggers) configureTriggers(settings.triggers);
}

void tBaseAITimingControllerPrimitive::setTimingMode(i32 mode, tStatus2& status)
{
    if (status.code < 0) return;
    givenTiming.timingMode = mode;
    // A mode without a start leaves startMode at the last one that had it.
    if (hasStart(mode)) startMode = mode;
}

void tBaseAITimingControllerPrimitive::control(tStatus2& status)
{
    kSource.unsupported(status, 534);
}

void tBaseAITimingControllerPrimitive::configureTriggers(const tAITriggerRecord& given)
{
    constexpr i32 kSoftware = 18, kSlowTimebase = 19, kAlwaysLow = 31, kNoScanEnd = 32;
    tAITriggerRecord& triggers = givenTriggers;
    triggers = given;

    tAISignal& convertClock = triggers.convertClock;
    if (!isExternal(convertClock)) convertClock.inverted = 0;
    setDefault(convertClock.inverted, 0);

    const i32 sampleClock = triggers.sampleClock.source;
    // Source 0 and the software source both count as an internal sample clock.
    triggers.internalSampleClock = sampleClock == 0 || sampleClock == kSoftware;

    // clang-format off
    //                                    source     inverted edge synchronized
    normalise(triggers.sampleClock,      {{0,             0,  1, 1}, {kSoftware,     0, 1, 1}});
    normalise(triggers.scanEnd,          {{0,             0,  1, 1}, {kNoScanEnd,    0, 1, 1},
                                          {kLastOfGroup,  0,  0, 1}, {kAlwaysLow, kUnset, 0, 0}});
    normalise(triggers.startTrigger,     {{0,             0,  1, 1}, {kAlwaysLow,    1, 0, 1}});
    normalise(triggers.referenceTrigger, {{0,             0,  1, 1}});
    // clang-format on

    tAISignal& timebase = triggers.sampleClockTimebase;
    if (timebase.source == 0 || timebase.source == kSlowTimebase) timebase.inverted = 0;
    setDefault(timebase.inverted, 0);
    tAISignal& pause = triggers.pauseTrigger;
    if (pause.source == 0) pause.inverted = 0;
    setDefault(pause.inverted, 0);
}

bool tBaseAITimingControllerPrimitive::hasExternalConvertClock() const
{
    // Asks the triggers in use, not givenTriggers, which configureTriggers has changed.
    return isExternal(triggers.convertClock);
}

// -------------------------------------------------------------------------------------- while a run lasts

void tBaseAITimingControllerPrimitive::restartRecordEnds(tStatus2& status)
{
    // Both signals and both counts have to be cleared before a new run. An old signal would end
    // the wait in stop too early, and an old count would make the handlers take the first record
    // end for a repetition.
    recordEndSignal->reset(&status.code);
    recordEndSecondarySignal->reset(&status.code);
    recordEndCount = 0;
    recordEndSecondaryCount = 0;
}

void tBaseAITimingControllerPrimitive::fireTimedLoop(tAITimedLoopSignal signal, u32 value)
{
    if (timing.timedLoopSignal != signal || state.get() != kArmed) return;
    // The first scans of a run are still in the converter and fire nothing. If scansInConverter is
    // 2, the counts 0 and 1 are passed over and the third signal fires with 2. The count rises
    // even when there is no action to fire.
    if (schedulerAction && timedLoopCount >= scansInConverter) schedulerAction->fire(timedLoopCount, value);
    ++timedLoopCount;
}

u32 tBaseAITimingControllerPrimitive::onSampleStart()
{
    fireTimedLoop(kScanStartLoop, timing.timedLoopTimeout);
    bool deferred = false;
    for (auto& observers : sampleStartObservers) {
        deferred |= observers.notify(*this, whileArmed());
        // An observer may have ended the run. The remaining kinds are then skipped, and no
        // deferred pass is asked for, even if an earlier observer wanted one.
        if (state.get() != kArmed) return kHandled;
    }
    return deferred ? kSecondaryWanted : kHandled;
}

void tBaseAITimingControllerPrimitive::onSampleStartDeferred()
{
    for (auto& observers : sampleStartObservers) observers.notifyDeferred(*this, whileArmed());
}

// A software-timed scan has a last conversion of its own, which the observers only count.
u32 tBaseAITimingControllerPrimitive::onSampleEnd()
{
    fireTimedLoop(kScanEndLoop, timing.conversionPeriod);
    const bool deferred = sampleEndObservers.notify(*this, whileArmed());
    // The state is asked again because a sample-end observer may have ended the run. The answer of
    // the last-convert observers is not used, so they cannot ask for a deferred pass here.
    if (timing.timingMode == kSoftwareTimed && state.get() == kArmed)
        lastConvertObservers.notify(*this, whileArmed());
    return deferred ? kSecondaryWanted : kHandled;
}

void tBaseAITimingControllerPrimitive::onSampleEndDeferred()
{
    sampleEndObservers.notifyDeferred(*this, whileArmed());
}

// Both record-end handlers signal in any case: stop waits for them.
u32 tBaseAITimingControllerPrimitive::onRecordEnd()
{
    // Only the first record end since restartRecordEnds counts; later ones neither notify nor
    // signal.
    if (recordEndCount++ != 0) return kHandled;
    const bool deferred = timing.timingMode == kSampleClocked && state.get() == kArmed &&
                          lastConvertObservers.notify(*this, whileArmed());
    // The signal comes after the observers, so that stop does not go on while they are still at
    // work. It has a scratch status because this handler has none to report to.
    dropped([&](tStatus2& scratch) { recordEndSignal->signal(&scratch.code); });
    return deferred ? kSecondaryWanted : kHandled;
}

void tBaseAITimingControllerPrimitive::onRecordEndDeferred()
{
    if (recordEndSecondaryCount++ != 0) return;
    // In the other timing modes the observers are left out, but the signal below is still given.
    if (timing.timingMode == kSampleClocked) lastConvertObservers.notifyDeferred(*this, whileArmed());
    dropped([&](tStatus2& scratch) { recordEndSecondarySignal->signal(&scratch.code); });
}
}
