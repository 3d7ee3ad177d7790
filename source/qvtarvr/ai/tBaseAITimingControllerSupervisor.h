// Reserves the timing engine for a task, and joins it to the action that the task runs with each scan.
#pragma once

#include "source/qvtarvp/ai/tBaseAITimingControllerPrimitive.h"
#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvr/tTrackedSupervisor.h"

namespace nQVUJR100 {
class tBaseAITimingControllerSupervisor final
    : public tTrackedSupervisor<nQVUJP100::tBaseAITimingControllerPrimitive, tAITimingControllerSettings> {
public:
    QV_OBJECT(tBaseAITimingControllerSupervisor, iPrimitiveSupervisor)
    tBaseAITimingControllerSupervisor()
        : tTrackedSupervisor({{"source/qvtarvr/ai/tBaseAITimingControllerSupervisor"}, 165}, {})
    {
    }

private:
    void configure(tStatus2& status) override { primitive->configure(settings.runtimeData, status); }

    void onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override
    {
        scheduler = findScheduler(map, settings.schedulerActionSupervisorIndex, status);
    }
    void onLinkResource(tStatus2& status) override
    {
        if (primitive) primitive->setSchedulerAction(getSchedulerAction(scheduler, status));
    }
    void onUnlinkResource(tStatus2&) override
    {
        if (primitive) primitive->setSchedulerAction(nullptr);
    }
    void onUnlink(tStatus2&) override { scheduler = nullptr; }

    nQVDOSK110::iSchedulerActionSupervisor* scheduler = nullptr; // null: none
};
}
