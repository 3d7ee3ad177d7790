#include "source/qvtarvr/ai/tAIImmediateDMATransferSupervisor.h"

namespace nQVUJR100 {
using tReads = tBaseAIImmediateTransferSupervisor<nQVUJP100::tBaseAIImmediateDMATransferPrimitive>;

void tAIImmediateDMATransferSupervisor::reservePrimitive(tStatus2& status)
{
    tTracked::reservePrimitive(status);
    if (status.code >= 0) primitive->reserveChannel(status);
}

void tAIImmediateDMATransferSupervisor::releasePrimitive(tStatus2& status)
{
    if (primitive) primitive->releaseChannel(status);
    tTracked::releasePrimitive(status);
}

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
    scheduler = findScheduler(map, settings.schedulerKey, status);
}

void tAIImmediateDMATransferSupervisor::onLinkResource(tStatus2& status)
{
    tReads::onLinkResource(status);
    auto* action = getSchedulerAction(scheduler, status);
    if (status.code >= 0) primitive->schedulerAction = action;
}

void tAIImmediateDMATransferSupervisor::onUnlinkResource(tStatus2& status)
{
    if (primitive) primitive->schedulerAction = nullptr;
    tReads::onUnlinkResource(status);
}

void tAIImmediateDMATransferSupervisor::onUnlink(tStatus2& status)
{
    scheduler = nullptr;
    tReads::onUnlink(status);
}

void tAIImmediateDMATransferSupervisor::requestCancel(tStatus2& status)
{
    if (tracker.getState() < kReady || !primitive) return;
    dropped([&](tStatus2& scratch) { primitive->finishRun(status, scratch); });
}
}
