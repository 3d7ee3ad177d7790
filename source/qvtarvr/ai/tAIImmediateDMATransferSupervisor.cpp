#include "source/qvtarvr/ai/tAIImmediateDMATransferSupervisor.h"

namespace nQVUJR100 {
using tReads = tBaseAIImmediateTransferSupervisor<nQVUJP100::tBaseAIImmediateDMATransferPrimitive>;

void tAIImmediateDMATransferSupervisor::configure(tStatus2& status)
{
    constexpr tErrorSource kSource{"source/qvtarvr/ai/tAIImmediateDMATransferSupervisor"};
    enum : u32 { kPoll = 1, kBlock = 2, kYield = 3 };
    primitive->options = {.newestScanMode = settings.newestScanOnly != 0,
                          .blockingMode = settings.waitMode == kBlock,
                          .yieldMode = settings.waitMode == kYield,
                          .lateCheck = settings.lateCheck != 0,
                          .lateGrace = settings.lateLimit,
                          .lateIsWarning = settings.lateIsWarning};
    if (settings.waitMode < kPoll || settings.waitMode > kYield) kSource.report(status, -50150, 190);
}

void tAIImmediateDMATransferSupervisor::onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status)
{
    tReads::onLink(map, status);
    schedulerAction = findSchedulerAction(map, settings.schedulerKey, status);
}

void tAIImmediateDMATransferSupervisor::onReserve(tStatus2& status)
{
    tReads::onReserve(status);
    primitive->reserveChannel(status);
}

void tAIImmediateDMATransferSupervisor::onLinkResource(tStatus2& status)
{
    tReads::onLinkResource(status);
    if (status.code >= 0) primitive->schedulerAction = schedulerAction;
}

void tAIImmediateDMATransferSupervisor::onUnlinkResource(tStatus2& status)
{
    if (primitive) primitive->schedulerAction = nullptr;
    tReads::onUnlinkResource(status);
}

void tAIImmediateDMATransferSupervisor::onRelease(tStatus2& status)
{
    if (primitive) primitive->releaseChannel(status);
    tReads::onRelease(status);
}

void tAIImmediateDMATransferSupervisor::onUnlink(tStatus2& status)
{
    schedulerAction = nullptr;
    tReads::onUnlink(status);
}

void tAIImmediateDMATransferSupervisor::requestCancel(tStatus2& status)
{
    if (tracker.getState() < kReady || !primitive) return;
    dropped([&](tStatus2& scratch) { primitive->finishRun(status, scratch); });
}
}
