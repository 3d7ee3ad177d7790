#include "source/qvtarvp/ai/tBaseAI_DMATransferPrimitive.h"

#include "includes/qvhavr/tSyncScope.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/qvgrop/tDMATransferCoordinator.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/selectDma.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAI_DMATransferPrimitive"};
}

tBaseAI_DMATransferPrimitive::tBaseAI_DMATransferPrimitive(const tAITransferPartners& partners,
                                                           tStatus2& status)
    : tAITransfer(partners, {.source = kSource, .overflow = 165, .overrun = 194}, status),
      tSingleActionOnceSignallableThread(status, false)
{
    ended.tellNow(); // no run yet
}

tBaseAI_DMATransferPrimitive::~tBaseAI_DMATransferPrimitive()
{
    dropped([&](tStatus2& scratch) { uncommitObservers(scratch); });
}

void tBaseAI_DMATransferPrimitive::configure(const tAI_DMATransferRuntimeData& given, tStatus2& status)
{
    if (status.code >= 0) settings = given;
}

void tBaseAI_DMATransferPrimitive::commitObservers(tStatus2& status)
{
    if (status.code < 0) return;
    startThread(status);
    watchRun(status);
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommitObservers(scratch); });
}

void tBaseAI_DMATransferPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    selectDma(bus.getChip(), analogDMA.input, dmaChannel, status);
    if (isStopRequested()) { // the thread of the last run has ended
        stopThread(status);
        startThread(status);
    } else {
        rearm(status);
    }
    if (status.code >= 0) return ended.reset();
    dropped([&](tStatus2& scratch) { disarm(scratch); });
}

void tBaseAI_DMATransferPrimitive::start(tStatus2& status)
{
    kSource.unsupported(status, 122);
}

void tBaseAI_DMATransferPrimitive::stop(tStatus2& status)
{
    kSource.unsupported(status, 130);
}

void tBaseAI_DMATransferPrimitive::disarm(tStatus2& status)
{
    constexpr u32 kLongestAction = 5000; // milliseconds
    merged(status, [&](tStatus2& scratch) { deselectDma(bus.getChip(), analogDMA.input, scratch); });
    merged(status, [&](tStatus2& scratch) { cancelAction(scratch); });
    merged(status, [&](tStatus2& scratch) { waitForAction(kLongestAction, scratch); });
}

void tBaseAI_DMATransferPrimitive::uncommitObservers(tStatus2&)
{
    unwatchRun();
    endThread();
}

void tBaseAI_DMATransferPrimitive::onLastConvertDeferred(tStatus2& status)
{
    awaitLastSample(0, 10);
    triggerAction(status);
}

u32 tBaseAI_DMATransferPrimitive::action(tStatus2& status)
{
    constexpr u32 kPollInterval = 10; // milliseconds
    while (!deviceFIFO.isFIFOEmpty(status) && status.code >= 0 && !isStopRequested() && !isCancelRequested())
        tThreadUtility::sleep(kPollInterval);
    endTransfer({}, status);
    return 1;
}

// The thread hears of the error last: it would report a good end.
void tBaseAI_DMATransferPrimitive::endRun(const tStatus2& reason, tStatus2& status)
{
    endTransfer(reason, status);
    merged(status, [&](tStatus2& scratch) { signalThread(scratch); });
}

void tBaseAI_DMATransferPrimitive::endTransfer(const tStatus2& reason, tStatus2& status)
{
    if (reason.code < 0) merged(status, [&](tStatus2& scratch) { timingController.hammerStop(scratch); });
    tStatus2 scratch;
    tSyncScope lock(deviceSync, scratch);
    if (dmaStream && ended.tellNow()) dmaStream->endOfTransfer(reason, scratch);
    status.merge(scratch);
}
}
