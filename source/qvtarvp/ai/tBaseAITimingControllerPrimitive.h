// The timing engine of the analog inputs: when scans start, how their conversions are spaced, how many there
// are. Tells its observers of scans and of the last conversion.
//
// tBaseAITimingControllerPrimitive.cpp holds what the module itself keeps of a run,
// dravik/ai/tDravikAITimingControllerPrimitive.cpp the programming of the chip.
#pragma once

#include "includes/qvhavr/tInterruptDelegator.h"
#include "includes/qvhavr/tObserverList.h"
#include "source/qvtarvp/ai/runtimeData.h"
#include "source/qvtarvp/tPrimitiveState.h"

class iSync;
struct tAIConverterCaps;

namespace nQVDOSK110 {
class iSchedulerAction;
}
namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}
class tDravikHelper;
class tDravikInterruptDispatcher;
}

namespace nQVUJP100 {
class tDravikBus;

class tBaseAITimingControllerPrimitive {
public:
    class iSampleStartObserver : public iInterruptObserver<tBaseAITimingControllerPrimitive> {};
    class iSampleEndObserver : public iInterruptObserver<tBaseAITimingControllerPrimitive> {};
    class iLastConvertObserver : public iInterruptObserver<tBaseAITimingControllerPrimitive> {};

    tBaseAITimingControllerPrimitive(const tAIConverterCaps& converter, tDravikBus& bus, tStatus2& status);
    ~tBaseAITimingControllerPrimitive();
    tBaseAITimingControllerPrimitive(const tBaseAITimingControllerPrimitive&) = delete;
    tBaseAITimingControllerPrimitive& operator=(const tBaseAITimingControllerPrimitive&) = delete;

    // Which sample starts an observer hears of: those from enableSampleStartInterrupt on, or all of a run.
    enum tSampleStartKind : u32 { kOnDemand = 0, kFromArm = 1 };

    // Observers register before the commit. A change of them ends an armed run's notifications. The last
    // conversion is that of a finite acquisition or of a stopped one; with sample-end observers, also that of
    // each software-timed scan.
    void addSampleStartObserver(iSampleStartObserver* observer, tSampleStartKind kind, tStatus2& status);
    void addSampleEndObserver(iSampleEndObserver* observer, tStatus2& status);
    void addLastConvertObserver(iLastConvertObserver* observer, tStatus2& status);
    void removeSampleStartObserver(iSampleStartObserver* observer);
    void removeSampleEndObserver(iSampleEndObserver* observer);
    void removeLastConvertObserver(iLastConvertObserver* observer);
    void setSchedulerAction(nQVDOSK110::iSchedulerAction* action) { schedulerAction = action; } // null: none

    bool isUsable() const { return state.isUsable(); }
    void configure(const tAITimingControllerRuntimeData& settings, tStatus2& status);
    void configureTriggers(const tAITriggerRecord& given);
    void setTimingMode(i32 mode, tStatus2& status);
    // As the next commit will take them.
    const tAITimingRecord& getTiming() const { return givenTiming; }
    const tAITriggerRecord& getTriggers() const { return givenTriggers; }

    void commit(tStatus2& status);
    void prepareArm(tStatus2& status);
    void arm(tStatus2& status);
    void start(tStatus2& status); // software-timed: one scan
    void stop(tStatus2& status);  // returns once the last conversion has been told
    void disarm(tStatus2& status);
    void uncommit(tStatus2& status);
    void control(tStatus2& status); // not supported

    void hammerStop(tStatus2& status); // at once and without an event, also at interrupt time
    // For those who hear of the last conversion: the run was stopped before, and no sample is on its way.
    bool wasStoppedEarly() const { return isStoppedEarly; }
    // For those who move the samples: the run was finite, and lacks some of them.
    bool isCutShort() const { return isStoppedEarly && countMode != kEndless && !timing.softwareTimed; }
    void enableSampleStartInterrupt(tStatus2& status);
    bool areCountersLoaded() const { return countersLoaded; } // the next run needs no new programming

private:
    void programConversions(tStatus2& status);
    void programScans(tStatus2& status);
    void programRecord(tStatus2& status);
    void loadCounters(tStatus2& status);
    void resetScans(tStatus2& status);
    void resetRecordTriggers(tStatus2& status);
    void armCounters(tStatus2& status);
    void installHandlers(tStatus2& status);
    void removeHandlers();
    void disableInterrupts(tStatus2& status);
    void setAIModeHighBits(u32 value, tStatus2& status);

    auto whileArmed() const
    {
        return [this] { return state.get() == kArmed; };
    }
    bool hasSampleStartObservers() const;
    bool hasExternalConvertClock() const;
    void restartRecordEnds(tStatus2& status);
    void fireTimedLoop(tAITimedLoopSignal signal, u32 value);
    u32 onSampleStart();
    void onSampleStartDeferred();
    u32 onSampleEnd();
    void onSampleEndDeferred();
    u32 onRecordEnd();
    void onRecordEndDeferred();

    using tHandler = tInterruptDelegator<tBaseAITimingControllerPrimitive>;

    nQVUJRLP100::nDravik::tDravik& chip;
    nQVUJRLP100::tDravikHelper& helper;
    nQVUJRLP100::tDravikInterruptDispatcher& dispatcher;

    // From settings and routes, at any time. Nothing but the commit reads them.
    tAITimingRecord givenTiming;
    tAITriggerRecord givenTriggers;
    i32 startMode = kSingleSample; // the last timing mode with a start of its own

    // Of the committed task. Interrupts read them; only the commit writes.
    tAITimingRecord timing;
    tAITriggerRecord triggers;
    enum { kNoReferenceTrigger, kWithReferenceTrigger, kEndless } countMode = kEndless;
    tPrimitiveState state;
    bool countersLoaded = false;

    tObserverList<iSampleStartObserver> sampleStartObservers[2]; // by tSampleStartKind
    tObserverList<iSampleEndObserver> sampleEndObservers;
    tObserverList<iLastConvertObserver> lastConvertObservers;
    tHandler sampleStartHandler{*this, &tBaseAITimingControllerPrimitive::onSampleStart,
                                &tBaseAITimingControllerPrimitive::onSampleStartDeferred};
    tHandler sampleEndHandler{*this, &tBaseAITimingControllerPrimitive::onSampleEnd,
                              &tBaseAITimingControllerPrimitive::onSampleEndDeferred};
    tHandler recordEndHandler{*this, &tBaseAITimingControllerPrimitive::onRecordEnd,
                              &tBaseAITimingControllerPrimitive::onRecordEndDeferred};

    // Of the current run: only the first end of a record counts, whether it comes from the chip or from stop.
    // Interrupts, the deferred pass and `stop` write these; `arm`, `start` and the end of `stop` reset them.
    bool isStoppedEarly = false; // stays until the next `arm`: the deferred pass asks, too
    tSyncAtomicU32 recordEndCount = 0;
    tSyncAtomicU32 recordEndSecondaryCount = 0;
    iSync* recordEndSignal;
    iSync* recordEndSecondarySignal;

    // A timed loop runs its action with each scan, once the first conversions have left the converter.
    nQVDOSK110::iSchedulerAction* schedulerAction = nullptr;
    const u64 scansInConverter;
    u64 timedLoopCount = 0; // interrupts
};
}
