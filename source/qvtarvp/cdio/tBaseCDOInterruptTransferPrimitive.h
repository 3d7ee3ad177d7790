// Clocked digital output at interrupt time. A finite one ends when its last sample has left the FIFO.
#pragma once

#include "source/qvtarvp/cdio/tCDIOInterruptTransferPrimitive.h"
#include "source/qvtarvp/cdio/tCDOEndWatch.h"

namespace nQVUJP100 {
class tBaseCDOInterruptTransferPrimitive final : public tCDIOInterruptTransferPrimitive {
public:
    explicit tBaseCDOInterruptTransferPrimitive(tBaseCDO_FIFOPrimitive& fifo);
    ~tBaseCDOInterruptTransferPrimitive() override;

    // The steps of a run, in this order; the last four also after an error. The FIFO is committed and armed
    // after registerObservers.
    void registerObservers(tStatus2& status);
    void commit(tStatus2& status);
    void arm(tStatus2& status); // with first samples in the FIFO
    void start(tStatus2& status);
    void stop(tStatus2& status);
    void unregisterObservers(tStatus2&) { removeObservers(); }

private:
    u32 onInterrupt(tCDIOInterrupt kind, tStatus2& status) override;
    void onSecondaryInterrupt(tCDIOInterrupt kind, tStatus2& status) override;
    void stopFIFO(tStatus2& status) override;
    void removeObservers();
    u32 countMissing() const;
    bool moveSamples(tStatus2& status);
    u32 moveChunk(u32 count, tStatus2& status);

    tBaseCDO_FIFOPrimitive& output;
    tCDOEndWatch endWatch;
};
}
