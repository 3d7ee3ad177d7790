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
// Drives the timing engine through a run and serves as the wait interface for a loop. Commands
// reach the private methods through the action table; a loop can instead ask for the interface
// once and then call it directly. Both ways end in the same private wait, but only the direct one
// tells the facade.
class tBaseAOTimingControllerSupervisor final
    : public tActionSupervisor<tBaseAOTimingControllerSupervisor, nQVUJP100::tBaseAOTimingControllerPrimitive,
                               tAOTimingControllerSettings>,
      public iWaitForNextSampleClockSupervisor {
public:
    QV_OBJECT(tBaseAOTimingControllerSupervisor, iPrimitiveSupervisor)
    tBaseAOTimingControllerSupervisor();

    using enum tAOTimingControllerSettings::tControlCode;

    void waitForNextSampleClock(tStatus2& status) override;
    void requestCancel(tStatus2& status) override;

    // Null unless reserved.
    nQVUJP100::tBaseAOTimingControllerPrimitive* getTimingController() const { return primitive.get(); }

private:
    static const tAction kActions[];
    using tBlock = iControlParameterBlock;

    void start(tStatus2& status);
    void stop(tStatus2& status);
    // Takes a member function of the engine, so that each row of the table names its operation at
    // compile time.
    template <auto operation> void whileRunning(tStatus2& status);
    void pause(tStatus2& status);
    void resume(tStatus2& status);
    void setPeriod(tBlock* in, tBlock* out, tStatus2& status);
    // The state is part of the type of the handler, which therefore needs no argument block.
    template <auto state> u32 hasReached(tStatus2& status);
    u32 isPaused(tStatus2& status);
    void writePosition(tBlock* in, tBlock* out, tStatus2& status);
    void wait(tStatus2& status);
    void setTimeout(tBlock* in, tBlock* out, tStatus2& status);
    void writeWaitInterface(tBlock* in, tBlock* out, tStatus2& status);
    // False without hardware, whatever the state of the supervisor.
    bool isRunning() const;

    void configure(tStatus2& status) override;
    void onInitialize(tStatus2& status) override;
    void onReserve(tStatus2& status) override;
    void onRelease(tStatus2& status) override;

    tDoneAndErrorEventRegistrarAndLinker events;
    // Empty until the events are linked, because it needs their stream. It is declared after
    // events and so destroyed before them; keep that order.
    std::optional<tDoneObserver> doneObserver;
};
}
