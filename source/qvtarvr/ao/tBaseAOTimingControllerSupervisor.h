// Runs the timing engine of the analog outputs for a task, and lets a loop of the task follow its clock.
#pragma once

#include "includes/qvhavr/tDoneAndErrorEventRegistrarAndLinker.h"
#include "source/qvtarvp/ao/tBaseAOTimingControllerPrimitive.h"
#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvr/iWaitForNextSampleClockSupervisor.h"
#include "source/qvtarvr/tActionSupervisor.h"
#include "source/qvtarvr/tDoneObserver.h"

#include <optional>

namespace nQVUJR100 {
class tBaseAOTimingControllerSupervisor final
    : public tActionSupervisor<tBaseAOTimingControllerSupervisor, nQVUJP100::tBaseAOTimingControllerPrimitive,
                               tAOTimingControllerSettings>,
      public iWaitForNextSampleClockSupervisor {
public:
    QV_OBJECT(tBaseAOTimingControllerSupervisor, iPrimitiveSupervisor)
    tBaseAOTimingControllerSupervisor();

    // Besides a task's actions. Arguments and answers take 4 bytes, unless it says more.
    enum tControlCode : u32 {
        kRearmOnEvent18 = 257,
        kRearmOnEvent8 = 258,
        kStopNow = 259,
        kPause = 260,
        kResume = 261,
        kSetPeriod = 262, // answers whether there was a run to change
        kIsCommitted = 263,
        kIsArmed = 264,
        kIsRunning = 265,
        kIsPaused = 266,
        kGetPosition = 267,       // answers 8 bytes, then the status of the question
        kWait = 400,              // for the next sample clock
        kSetTimeoutAndWait = 401, // milliseconds
        kGetWaitInterface = 402,  // the same; answers the 8 bytes of an iWaitForNextSampleClockSupervisor*
    };

    void waitForNextSampleClock(tStatus2& status) override;
    void requestCancel(tStatus2& status) override;

    // Null unless reserved.
    nQVUJP100::tBaseAOTimingControllerPrimitive* getTimingController() const { return primitive.get(); }

private:
    static const tAction kActions[];
    using tBlock = iControlParameterBlock;

    void start(tStatus2& status);
    void stop(tStatus2& status);
    template <auto operation> void whileRunning(tStatus2& status);
    void pause(tStatus2& status);
    void resume(tStatus2& status);
    void setPeriod(tBlock* in, tBlock* out, tStatus2& status);
    template <auto state> u32 hasReached(tStatus2& status);
    u32 isPaused(tStatus2& status);
    void writePosition(tBlock* in, tBlock* out, tStatus2& status);
    void wait(tStatus2& status);
    void setTimeout(tBlock* in, tBlock* out, tStatus2& status);
    void writeWaitInterface(tBlock* in, tBlock* out, tStatus2& status);
    bool isRunning() const;

    void configure(tStatus2& status) override;
    void onInitialize(tStatus2& status) override;
    void onReserve(tStatus2& status) override;
    void onRelease(tStatus2& status) override;

    tDoneAndErrorEventRegistrarAndLinker events;
    std::optional<tDoneObserver> doneObserver;
};
}
