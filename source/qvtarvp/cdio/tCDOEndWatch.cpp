#include "source/qvtarvp/cdio/tCDOEndWatch.h"

namespace nQVUJP100 {
tCDOEndWatch::tCDOEndWatch(tBaseCDO_FIFOPrimitive& fifo, tCDIORun& run,
                           std::function<void(tStatus2&)> stopTransfer)
    : fifo(fifo), run(run), stopTransfer(std::move(stopTransfer))
{
}

// The FIFO may be empty already: the run changes before the polling starts.
void tCDOEndWatch::begin(tStatus2& status)
{
    if (run.runOut()) fifo.startFIFOEmptyPolling(status);
}

bool tCDOEndWatch::end(tStatus2& status)
{
    const tCDIORun::tPhase ended = run.stop();
    if (ended == tCDIORun::kRunningOut)
        merged(status, [&](tStatus2& scratch) { fifo.cancelFIFOEmptyPolling(scratch); });
    return ended == tCDIORun::kComplete;
}

// A late call, after a stop, must not end the next run.
void tCDOEndWatch::onFIFOEmpty(tStatus2& status)
{
    if (run.finishOutput() && !run.isTold()) stopTransfer(status);
}
}
