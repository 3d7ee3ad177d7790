/*
 * Ends the runs of transfers that move their samples by themselves. Error interrupts, ends found
 * at interrupt time and the user's stop all settle the phase with run.stop, and the first to pass
 * run.tellNow gives the partner its reason.
 */
#include "source/qvtarvp/cdio/tCDIOTransferPrimitive.h"

#include "includes/qvhavr/tCriticalSectionLock.h"

namespace nQVUJP100 {
void tCDIOTransferPrimitive::onSecondaryInterrupt(tCDIOInterrupt kind, tStatus2& status)
{
    const tCDIOTransferErrors::tError& error = kind == kCDIOOverrun ? errors.overrun : errors.bufferError;
    tStatus2 reason;
    errors.source.report(reason, error.code, error.line);
    endRun(reason, status);
}

void tCDIOTransferPrimitive::endRun(const tStatus2& reason, tStatus2& status)
{
    tCriticalSectionLock guard(endLock);
    run.stop();
    if (!run.tellNow()) return;
    merged(status, [&](tStatus2& scratch) { stopFIFO(scratch); });
    merged(status, [&](tStatus2& scratch) {
        if (iCDIOTransferPartner* partner = getPartner()) partner->endOfTransfer(reason, scratch);
    });
}

void tCDIOTransferPrimitive::endRunAtInterruptTime(const tStatus2& reason)
{
    // Takes no lock, since an interrupt cannot wait for a thread that holds it; tellNow alone
    // decides who tells.
    run.stop();
    dropped([&](tStatus2& scratch) { stopFIFO(scratch); });
    if (!run.tellNow()) return;
    dropped([&](tStatus2& scratch) {
        if (iCDIOTransferPartner* partner = getPartner()) partner->endOfTransfer(reason, scratch);
    });
}

void tCDIOTransferPrimitive::stopRun(bool isFinite, tStatus2& status)
{
    constexpr i32 kStoppedEarly = 200010;
    const bool isComplete = run.stop() == tCDIORun::kComplete;
    if (isFinite && !isComplete) errors.source.report(status, kStoppedEarly, errors.stoppedEarly);
    // A copy, because endRun merges new errors into status while the partner is given the reason.
    const tStatus2 reason = status;
    endRun(reason, status);
}

void tCDIOTransferPrimitive::leaveRun(tStatus2& status)
{
    merged(status, [&](tStatus2& scratch) { disarm(scratch); });
    merged(status, [&](tStatus2& scratch) { fifo.stopIfRunning(scratch); });
}

void tCDIOTransferPrimitive::uncommit(tStatus2& status)
{
    leaveRun(status);
    // From kArmed, leaveRun has gone down to kCommitted and this goes on to kRegistered. In a
    // lower state nothing changes.
    leave(kCommitted);
}
}
