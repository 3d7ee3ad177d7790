// Finds the end of a finite output: all samples are in the FIFO, and the last one has left it.
//
//     endWatch.reset();                             // before a run
//     endWatch.begin(status);                       // the last sample is in the FIFO
//     const bool complete = endWatch.end(status);   // in the transfer's stop, which the watch calls too
#pragma once

#include "platform/crt/tCriticalSection.h"
#include "source/qvtarvp/cdio/tBaseCDO_FIFOPrimitive.h"

#include <atomic>
#include <functional>

namespace nQVUJP100 {
class tCDOEndWatch final : public tBaseCDO_FIFOPrimitive::iCDO_FIFOEmptyPolledObserver {
public:
    tCDOEndWatch(tBaseCDO_FIFOPrimitive& fifo, std::function<void(tStatus2&)> stopTransfer);

    void registerObserver(tStatus2& status) { fifo.addFIFOEmptyPolledObserver(this, status); }
    void unregisterObserver() { fifo.removeFIFOEmptyPolledObserver(this); }

    void reset();
    void begin(tStatus2& status);
    bool end(tStatus2& status);         // true when the FIFO has run empty
    bool isFIFOExpectedToRunDry() const // also at interrupt time
    {
        return state == kWaiting || state == kComplete;
    }

    void onFIFOEmpty(tStatus2& status) override;

private:
    tBaseCDO_FIFOPrimitive& fifo;
    const std::function<void(tStatus2&)> stopTransfer;
    tCriticalSection lock; // the polling thread and a stop meet here
    enum tState { kIdle, kWaiting, kComplete };
    std::atomic<tState> state = kIdle;
    std::atomic<bool> stopRequested = false;
};
}
