// Lets the user of a hardware-timed task wait for its next sample clock. A device expert creates it, and says
// under which run-time id the waits are:
//
//     waits.setRuntimeHandle(waitSettings.getRuntimeID()); // kNoRuntimeID when there are none any more
#pragma once

#include "platform/qvbevfp/iDeviceExpert.h"
#include "platform/qvbevfp/iTaskFacade.h"

namespace nQVUJR100 {
class iWaitForNextSampleClockSupervisor;
}

namespace nQVUJX100 {
class tWaitForNextSampleClockExpert : public nQVJUV200::iWaitForNextSampleClockExpert {
public:
    QV_OBJECT(tWaitForNextSampleClockExpert, nQVJUV200::iWaitForNextSampleClockExpert)
    tWaitForNextSampleClockExpert() = default; // cannot wait
    explicit tWaitForNextSampleClockExpert(iTaskFacade* task) : task(task) {}

    // Forgets the supervisor of the last run: it may be gone.
    void setRuntimeHandle(u32 newHandle);
    void waitForNextSampleClock(double timeoutSeconds, u32& late, tStatus2& status) override;

private:
    void open(double timeout, tStatus2& status);
    void sendTimeout(u32 code, double timeout, iControlParameterBlock* answer, tStatus2& status);

    static constexpr double kNoTimeout = -10.0;

    iTaskFacade* task = nullptr;
    u32 handle = nQVDOSK100::kNoRuntimeID;
    nQVUJR100::iWaitForNextSampleClockSupervisor* supervisor = nullptr;
    double lastTimeout = kNoTimeout; // that the supervisor has
};
}
