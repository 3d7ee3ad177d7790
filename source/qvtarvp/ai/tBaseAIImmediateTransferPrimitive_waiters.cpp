/*
 * Lets a read sleep until the timing controller's sample-end interrupt signals that a scan is
 * over. The signal is also given by wake, so a wait that succeeds does not prove that samples are
 * there: the reader has to check for an abort and look into the FIFO.
 */
#include "source/qvtarvp/ai/tBaseAIImmediateTransferPrimitive_waiters.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvpellox/tDeviceGUIDStatusDescriptionISRSafe.h"
#include "platform/qvvunp/iSync.h"

namespace nQVUJP100 {
using nQVUJR100::nQVPELLOX_1_0::tDeviceGUIDStatusDescriptionISRSafe;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAIImmediateTransferPrimitive"};
constexpr iSync::tParam kScanEnded{.kind = 2, .argument = 44};
}

tBlockingWaiter::tBlockingWaiter(const tGUID& device, tBaseAITimingControllerPrimitive& timingController,
                                 const tWaitTimeout& timeout, tStatus2& status)
    : device(device),
      timingController(timingController),
      timeout(timeout),
      scanEnded(syncOpen(kScanEnded, &status.code))
{
    // The signal exists before the observer is added, and if opening it failed, the error in
    // status keeps the observer from being added.
    timingController.addSampleEndObserver(this, status);
}

tBlockingWaiter::~tBlockingWaiter()
{
    // The observer goes first, so that no interrupt signals a closed object.
    timingController.removeSampleEndObserver(this);
    syncClose(scanEnded, nullptr);
}

bool tBlockingWaiter::wait(tStatus2& status)
{
    i32 waiting = 0;
    if (scanEnded->wait(timeout.getRemainingTime(kMilliseconds, &status.code), &waiting)) return true;
    kSource.report(status, -200474, 288, tDeviceGUIDStatusDescriptionISRSafe(device));
    return false;
}

void tBlockingWaiter::prepare()
{
    i32 waiting = 0;
    // A wait of zero takes a pending signal without blocking. Left in place, it would end the next
    // wait before its scan is over.
    scanEnded->wait(0, &waiting); // a signal of the scan that has been read
}

void tBlockingWaiter::wake()
{
    scanEnded->signal(nullptr);
}

u32 tBlockingWaiter::onInterrupt(tBaseAITimingControllerPrimitive&, tStatus2&)
{
    scanEnded->signal(nullptr);
    return 0;
}

void tBlockingWaiter::onSecondaryInterrupt(tBaseAITimingControllerPrimitive&, tStatus2& status)
{
    kSource.unsupported(status, 326);
}
}
