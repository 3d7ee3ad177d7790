/*
 * Connects the analog input to a DMA channel for a run and tells the stream how the run ended. A
 * normal end goes from the last conversion to the thread, whose action polls the FIFO until it is
 * empty and then calls endTransfer. An error takes the short way through endRun, which calls
 * endTransfer itself and then stops the thread. Both ways meet at runEnd, which decides whether
 * the stream still has to be told. The thread and the watch on the run last from commitObservers
 * to uncommitObservers, across several arms.
 */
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
    // Drops an earlier thread and watch first, so a repeated call does not double them. The new
    // thread starts before the watch, because a last conversion needs a thread to trigger.
    dropped([&](tStatus2& scratch) { uncommitObservers(scratch); });
    startThread(status);
    watchRun(status);
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommitObservers(scratch); });
}

// Nothing but the end of a run that still stands.
void tBaseAI_DMATransferPrimitive::commit(tStatus2& status)
{
    if (status.code >= 0) uncommit(status);
}

void tBaseAI_DMATransferPrimitive::uncommit(tStatus2&)
{
    if (armed) dropped([&](tStatus2& scratch) { disarm(scratch); });
}

void tBaseAI_DMATransferPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    armed = true;
    selectDma(bus.getChip(), analogDMA.input, dmaChannel, status);
    // A stop request outlasts the run it ended, and action would leave its loop at once because of
    // it. Such a thread is replaced, while one without a request is used again.
    if (isStopRequested()) { // the thread of the last run has ended
        stopThread(status);
        startThread(status);
    } else {
        rearm(status);
    }
    if (status.code >= 0) return runEnd.begin();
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
    // The channel is released first, then the action is cancelled and waited for. The loop in
    // action looks for the cancel about every 10 ms, so it normally ends far within the limit.
    // Each step has its own status, so a failed one does not keep the next from running.
    constexpr u32 kLongestAction = 5000; // milliseconds
    armed = false;
    merged(status, [&](tStatus2& scratch) { deselectDma(bus.getChip(), analogDMA.input, scratch); });
    merged(status, [&](tStatus2& scratch) { cancelAction(scratch); });
    merged(status, [&](tStatus2& scratch) { waitForAction(kLongestAction, scratch); });
    awaitEndOfRun();
}

void tBaseAI_DMATransferPrimitive::uncommitObservers(tStatus2& status)
{
    // The run ends first, then the notifications, and the thread last: a last conversion heard
    // after that would trigger a thread that is gone.
    uncommit(status);
    unwatchRun();
    endThread();
}

void tBaseAI_DMATransferPrimitive::onLastConvertDeferred(tStatus2& status)
{
    // Without this wait the FIFO could look empty while the last sample is still on its way, and
    // the thread would report the end too early.
    awaitLastSample(0, 10);
    triggerAction(status);
}

u32 tBaseAI_DMATransferPrimitive::action(tStatus2& status)
{
    constexpr u32 kPollInterval = 10; // milliseconds
    // A FIFO that runs empty 23 ms after the first look is noticed at about 30 ms.
    while (!deviceFIFO.isFIFOEmpty(status) && status.code >= 0 && !isStopRequested() && !isCancelRequested())
        tThreadUtility::sleep(kPollInterval);
    endTransfer(getEndReason(), status);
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
    tStatus2 scratch;
    tSyncScope lock(deviceSync, scratch);
    // Only a failed run has to halt the timing engine. This stop raises no last-conversion event,
    // so it does not trigger the thread.
    if (reason.code < 0) merged(status, [&](tStatus2& stopping) { timingController.hammerStop(stopping); });
    // The end is noted even without a stream, since tell is evaluated before the pointer.
    if (runEnd.tell(reason.code) && dmaStream) dmaStream->endOfTransfer(reason, scratch);
    status.merge(scratch);
}
}
