/*
 * Serves transfers whose samples the caller's thread moves: it begins their runs, reports a wait
 * that took too long, and tells the done observer the outcome once a run.
 */
#include "source/qvtarvp/cdio/tCDIOImmediateTransferPrimitive.h"

#include "includes/qvpellox/tDeviceGUIDStatusDescriptionISRSafe.h"
#include "source/qvtarvp/iDoneObserver.h"

namespace nQVUJP100 {
void tCDIOImmediateTransferPrimitive::report(tStatus2& status, i32 code, u32 line) const
{
    using nQVUJR100::nQVPELLOX_1_0::tDeviceGUIDStatusDescriptionISRSafe;
    source.report(status, code, line, tDeviceGUIDStatusDescriptionISRSafe(*deviceInfo.deviceGUID));
}

bool tCDIOImmediateTransferPrimitive::hasTimedOut(u32 line, tStatus2& status) const
{
    const bool isTooLate = wait.hasExpired(&status.code);
    if (isTooLate) report(status, -200474, line);
    return isTooLate;
}

bool tCDIOImmediateTransferPrimitive::hasWaitedInVain(u32 line, tStatus2& status) const
{
    if (run.getPhase() != tCDIORun::kStopped) return hasTimedOut(line, status);
    report(status, -200474, line);
    return true;
}

void tCDIOImmediateTransferPrimitive::beginRun()
{
    aborted = false;
    run.begin();
}

void tCDIOImmediateTransferPrimitive::tellDone(tStatus2& status)
{
    // The run counts as told even without an observer, so one that is set later does not hear of
    // this run.
    if (!run.tellNow() || !doneObserver) return;
    // A copy, so that the outcome stays fixed while the observer's own errors are merged into
    // status.
    const tStatus2 outcome = status;
    merged(status, [&](tStatus2& scratch) { doneObserver->notifyDone(outcome, scratch); });
}
}
