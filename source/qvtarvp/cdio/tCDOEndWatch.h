// Finds the end of a finite output: all samples are in the FIFO, and the last one has left it.
//
//     endWatch.begin(status);                       // the last sample is in the FIFO
//     const bool complete = endWatch.end(status);   // in the transfer's stop, which the watch calls too
#pragma once

#include "source/qvtarvp/cdio/tBaseCDO_FIFOPrimitive.h"
#include "source/qvtarvp/cdio/tCDIORun.h"

#include <functional>

namespace nQVUJP100 {
class tCDOEndWatch final : public tBaseCDO_FIFOPrimitive::iCDO_FIFOEmptyPolledObserver {
public:
    tCDOEndWatch(tBaseCDO_FIFOPrimitive& fifo, tCDIORun& run, std::function<void(tStatus2&)> stopTransfer);

    void registerObserver(tStatus2& status) { fifo.addFIFOEmptyPolledObserver(this, status); }
    void unregisterObserver() { fifo.removeFIFOEmptyPolledObserver(this); }

    void begin(tStatus2& status);
    bool end(tStatus2& status);         // true when the FIFO has run empty
    bool isFIFOExpectedToRunDry() const // also at interrupt time
    {
        return run.getPhase() == tCDIORun::kRunningOut || run.getPhase() == tCDIORun::kComplete;
    }

    void onFIFOEmpty(tStatus2& status) override;

private:
    tBaseCDO_FIFOPrimitive& fifo;
    tCDIORun& run;
    const std::function<void(tStatus2&)> stopTransfer;
};
}
