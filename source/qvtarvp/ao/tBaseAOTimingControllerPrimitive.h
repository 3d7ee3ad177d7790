// The timing engine of the analog outputs: when they start, how often they take a new sample, when they end.
//
// tBaseAOTimingControllerPrimitive.cpp waits for the sample clock,
// dravik/ao/tDravikAOTimingControllerPrimitive.cpp programs the chip. When to commit, arm and start stands in
// dravik/ao/tDravikAOSubsystem.h.
#pragma once

#include "includes/qvhavr/tInterruptDelegator.h"
#include "platform/qvvoskp/tEvent.h"
#include "source/qvtarvp/tDeviceInfoPrimitive.h"
#include "source/qvtarvp/tPrimitiveState.h"

#include <atomic>

struct tAOCaps;
struct tField;
struct tRegister;

namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}
class tDravikHelper;
class tDravikInterruptDispatcher;
enum tInterruptSource : u8;
}

namespace nQVUJP100 {
class iDoneObserver;
class tAORun;
class tBaseAO_FIFOPrimitive;
class tDravikBus;

enum tAOSampleMode : u32 { kAOFinite, kAOContinuous, kAOSinglePoint };

// Selects take the chip's signal numbers, 0 is none; their flags 1 the falling edge or the low level.
struct tAOTimingConfiguration {
    u32 updateSelectA = 0, updateSelectAFlag = 0; // update clock; none: made by the engine
    u32 updateSelectB = 0, updateSelectBFlag = 0; // its timebase; none: 20 MHz
    u32 period = 50000;                           // ticks of the timebase
    u32 periodFlag = 0;
    u32 firstPassSamples = 400, laterPassSamples = 400; // for each channel
    u32 passCount = 5;                                  // of a finite generation
    u32 sampleMode = kAOFinite;
    u32 startTriggerSelect = 0, startTriggerFlag = 0; // none: by software
    u32 startOptionA = 1, startOptionB = 1, startOptionC = 0;
    u32 initialDelay = 2; // ticks until the first update
    u32 startEnable = 1;
    u32 triggerOptionD = 0, triggerOptionE = 0, triggerOptionF = 0, triggerOptionG = 0;
    u32 pauseSelect = 0, pauseFlag = 0;
    u32 withoutFIFO = 0;
    u32 initialSamples = 100; // so many waits may miss a sample clock
    u32 lateIsWarning = 0;
    u32 polling = 1; // how to wait for the sample clock; 0: by interrupt
};

class tBaseAOTimingControllerPrimitive : public tDeviceInfoPrimitive {
public:
    tBaseAOTimingControllerPrimitive(const tAOCaps& caps, tDravikBus& bus, tBaseAO_FIFOPrimitive& fifo,
                                     tAORun& run, const tDeviceInfoRecord& deviceInfo, tStatus2& status);
    ~tBaseAOTimingControllerPrimitive() override;
    tBaseAOTimingControllerPrimitive(const tBaseAOTimingControllerPrimitive&) = delete;
    tBaseAOTimingControllerPrimitive& operator=(const tBaseAOTimingControllerPrimitive&) = delete;

    tAOTimingConfiguration configuration; // counts from the next commit on
    void setDoneObserver(iDoneObserver* observer) { doneObserver = observer; } // borrowed; null: none

    void commit(tStatus2& status);
    void arm(tStatus2& status);
    void start(tStatus2& status); // with a start trigger, the trigger starts the engine
    void stop(tStatus2& status);  // also ends the FIFO's run; a warning when a finite generation was not over
    void disarm(tStatus2& status);
    void uncommit(tStatus2& status);
    tDrivenState getState() const { return state.get(); }

    // While the engine runs.
    void rearmForEnd(tStatus2& status);
    void rearmForGenerationEnd(tStatus2& status);
    void setPause(u32 on, tStatus2& status);
    bool isPauseActive() const { return pauseActive; }
    bool setPeriod(u32 period, tStatus2& status); // also once armed; from the next update on; false: no run
    void updateNowAtomic(tStatus2& status);       // one update now
    u32 readUpdates(tStatus2& status);            // updates since the start
    u32 readPassSamplesLeft(tStatus2& status);    // after the next one
    u32 readPassesLeft(tStatus2& status);         // after this one

    // What this run has put out, in samples for each channel; 0 until it starts. A run that is over keeps the
    // answer, unless the chip is to be asked again.
    u64 getPosition(tStatus2& status, bool force = false);

    void enableExportA(tStatus2& status); // the update clock leaves the board

    // For a loop of the caller that follows the update clock of a single-point generation.
    void setTimeout(u32 milliseconds, tStatus2& status); // 0xFFFFFFFF: none
    void waitForNextSampleClock(tStatus2& status);       // one of the next two, as committed
    void _waitForNextSampleClockInterrupt(tStatus2& status);
    void _waitForNextSampleClockPolled(tStatus2& status);
    void abortWait(); // from another thread

private:
    // waits
    void reportLate(tStatus2& status) const;
    bool isSampleClockSeen(tStatus2& status);
    void acknowledgeSampleClock(tStatus2& status);
    void enableSampleClockInterrupt(tStatus2& status);

    // chip
    void programPause(tStatus2& status);
    void programStart(tStatus2& status);
    void programCounts(tStatus2& status);
    void programUpdates(tStatus2& status);
    void installHandlers(tStatus2& status);
    void release(tStatus2& status);
    void reportEarlyStop(tStatus2& status) const;
    void noteEnd(tStatus2& status);
    bool isRunning(tStatus2& status);
    u32 endRun(bool withFIFO, tStatus2& status);
    void halt();
    u64 readPosition(u32 latch, tStatus2& status);
    u32 readLatched(tField latch, const tRegister& counter, tStatus2& status);
    void rearm(nQVUJRLP100::tInterruptSource source, tField acknowledge, tField strobe, tStatus2& status);

    // interrupts
    u32 onStartTrigger();
    u32 onRearmedEnd();
    u32 onGenerationEnd();
    u32 onUpdate();
    void onEnded();

    nQVUJRLP100::nDravik::tDravik& chip;
    nQVUJRLP100::tDravikHelper& helper;
    nQVUJRLP100::tDravikInterruptDispatcher& dispatcher;
    tBaseAO_FIFOPrimitive& fifo;
    iDoneObserver* doneObserver = nullptr;
    tAOTimingConfiguration options; // of the last commit; nothing else changes them
    tAORun& run;
    tPrimitiveState state;
    bool countsLoaded = false;
    bool pauseActive = false;
    u32 periodRegister = 0; // the one that holds the running period; written under the trigger lock

    // waits
    u32 waitTimeout = 10000;           // milliseconds
    u32 samplesSeen = 0;               // since the start
    u32 lastCount = 0;                 // samples left in the pass at the previous wait
    std::atomic<bool> aborted = false; // written by whoever aborts, and by arm
    tEvent sampleClock{tEvent::automatic};

    using tHandler = tInterruptDelegator<tBaseAOTimingControllerPrimitive>;
    tHandler startTriggerHandler{*this, &tBaseAOTimingControllerPrimitive::onStartTrigger};
    tHandler rearmedEndHandler{*this, &tBaseAOTimingControllerPrimitive::onRearmedEnd,
                               &tBaseAOTimingControllerPrimitive::onEnded};
    tHandler generationEndHandler{*this, &tBaseAOTimingControllerPrimitive::onGenerationEnd,
                                  &tBaseAOTimingControllerPrimitive::onEnded};
    tHandler updateHandler{*this, &tBaseAOTimingControllerPrimitive::onUpdate};
};
}
