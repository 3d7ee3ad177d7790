#include "source/qvtarvr/ai/tBaseAI_WFNSCSupervisor.h"

#include "source/qvtarvr/tParameterBlockValidateHelper.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
constexpr tErrorSource kSource{"source/qvtarvr/ai/tBaseAI_WFNSCSupervisor"};

tBaseAI_WFNSCSupervisor::tBaseAI_WFNSCSupervisor()
    : tTrackedSupervisor({kSource, 255}, {kCommit, kArm, kDisarm, kUncommit})
{
}

void tBaseAI_WFNSCSupervisor::configure(tStatus2&)
{
    primitive->parameters = {.lateIsWarning = settings.lateIsWarning,
                             .polling = settings.polling,
                             .checkAfterCount = settings.checkAfterCount,
                             .waitWhenLate = settings.waitWhenLate};
}

bool tBaseAI_WFNSCSupervisor::runCommand(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                                         tStatus2& status)
{
    switch (code) {
    case kWait: waitNow(status); return true;
    case kSetTimeoutAndWait:
        setTimeout(in, status);
        waitNow(status);
        return true;
    case kGetWaitInterface:
        setTimeout(in, status);
        writeResults(out, status, static_cast<iWaitForNextSampleClockSupervisor*>(this));
        return true;
    default: return false;
    }
}

// False without an error: the task does not want its waits.
bool tBaseAI_WFNSCSupervisor::isWaitPossible(tStatus2& status) const
{
    if (status.code < 0 || settings.skipWaitSetup) return false;
    if (tracker.getState() < kCommitted) kSource.report(status, -200475, 89);
    return status.code >= 0;
}

void tBaseAI_WFNSCSupervisor::setTimeout(iControlParameterBlock* in, tStatus2& status)
{
    u32 milliseconds;
    if (readArgs(in, status, milliseconds) && isWaitPossible(status))
        primitive->setTimeout(milliseconds, status);
}

void tBaseAI_WFNSCSupervisor::waitNow(tStatus2& status)
{
    if (isWaitPossible(status)) primitive->waitForNextSampleClock(status);
}

void tBaseAI_WFNSCSupervisor::waitForNextSampleClock(tStatus2& status)
{
    if (!isWaitPossible(status) || !facade->beginWait(status)) return;
    primitive->waitForNextSampleClock(status);
    merged(status, [&](tStatus2& scratch) { facade->endWait(scratch); });
}

void tBaseAI_WFNSCSupervisor::requestCancel(tStatus2&)
{
    if (tracker.getState() >= kCommitted && primitive) primitive->abortWait();
}
}
