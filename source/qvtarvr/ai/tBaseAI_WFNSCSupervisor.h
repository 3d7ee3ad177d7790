// Lets a task that reads one scan at a time wait for its next sample clock.
#pragma once

#include "source/qvtarvp/ai/tBaseAI_WFNSCPrimitive.h"
#include "source/qvtarvr/ai/tAI_WFNSCSettings.h"
#include "source/qvtarvr/iWaitForNextSampleClockSupervisor.h"
#include "source/qvtarvr/tTrackedSupervisor.h"

namespace nQVUJR100 {
// Joins two roles in one object: a tracked supervisor of the wait primitive with its settings, and
// the interface a loop calls to wait for the next sample clock or to cancel. Commands arrive by
// code in runCommand, waits directly.
class tBaseAI_WFNSCSupervisor final
    : public tTrackedSupervisor<nQVUJP100::tBaseAI_WFNSCPrimitive, tAI_WFNSCSettings>,
      public iWaitForNextSampleClockSupervisor {
public:
    QV_OBJECT(tBaseAI_WFNSCSupervisor, iPrimitiveSupervisor)
    tBaseAI_WFNSCSupervisor();

    void waitForNextSampleClock(tStatus2& status) override;
    void requestCancel(tStatus2& status) override;

private:
    void configure(tStatus2& status) override;
    bool runCommand(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                    tStatus2& status) override;

    bool isWaitPossible(tStatus2& status) const;
    // There is no output block here, so a bad argument can be told through status alone.
    void setTimeout(iControlParameterBlock* in, tStatus2& status);
    void waitNow(tStatus2& status);
};
}
