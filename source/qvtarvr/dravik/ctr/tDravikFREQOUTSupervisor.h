// Runs the frequency output for a task.
#pragma once

#include "includes/qvhavr/tDoneAndErrorEventRegistrarAndLinker.h"
#include "source/qvtarvp/dravik/tDravikFREQOUTPrimitive.h"
#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
class tDravikFREQOUTSupervisor final
    : public tActionSupervisor<tDravikFREQOUTSupervisor, nQVUJP100::tDravikFREQOUTPrimitive,
                               tDravikFREQOUTPrimitiveSettings> {
public:
    QV_OBJECT(tDravikFREQOUTSupervisor, iPrimitiveSupervisor)
    tDravikFREQOUTSupervisor();

private:
    static const tAction kActions[];
    // Listed ahead of the output's stop in kActions. Without an event stream it reports -50004
    // instead of writing the done event.
    void tellDone(tStatus2& status);

    // Named in the commit action too, so that timebase and divisor are set again after an uncommit
    // has reset the output.
    void configure(tStatus2& status) override;
    void onInitialize(tStatus2& status) override { events.link(facade, status); }
    // Reserves the done and status events only when the device is not simulated.
    void onReserve(tStatus2& status) override;
    void onRelease(tStatus2& status) override { events.release(status); }

    tDoneAndErrorEventRegistrarAndLinker events;
};
}
