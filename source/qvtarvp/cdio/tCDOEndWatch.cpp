#include "source/qvtarvp/cdio/tCDOEndWatch.h"

#include "includes/qvhavr/tCriticalSectionLock.h"

namespace nQVUJP100 {
tCDOEndWatch::tCDOEndWatch(tBaseCDO_FIFOPrimitive& fifo, std::function<void(tStatus2&)> stopTransfer)
    : fifo(fifo), stopTransfer(std::move(stopTransfer))
{
}

void tCDOEndWatch::reset()
{
    tCriticalSectionLock guard(lock);
    state = kIdle;
    stopRequested = false;
}

// The FIFO may be empty already: the state changes before the polling starts.
void tCDOEndWatch::begin(tStatus2& status)
{
    tCriticalSectionLock guard(lock);
    if (state != kIdle || stopRequested) return;
    state = kWaiting;
    fifo.startFIFOEmptyPolling(status);
}

bool tCDOEndWatch::end(tStatus2& status)
{
    tCriticalSectionLock guard(lock);
    stopRequested = true;
    if (state == kWaiting) {
        state = kIdle;
        merged(status, [&](tStatus2& scratch) { fifo.cancelFIFOEmptyPolling(scratch); });
    }
    return state == kComplete;
}

// A late call, after a stop, must not end the next run.
void tCDOEndWatch::onFIFOEmpty(tStatus2& status)
{
    {
        tCriticalSectionLock guard(lock);
        if (state != kWaiting) return;
        state = kComplete;
    }
    if (!stopRequested) stopTransfer(status);
}
}
