// Clocked digital output by DMA. A finite one ends when its last sample has left the FIFO.
#pragma once

#include "source/qvtarvp/cdio/tCDIO_DMATransferPrimitive.h"
#include "source/qvtarvp/cdio/tCDOEndWatch.h"

namespace nQVUJP100 {
class tBaseCDO_DMATransferPrimitive final : public tCDIO_DMATransferPrimitive {
public:
    explicit tBaseCDO_DMATransferPrimitive(tBaseCDO_FIFOPrimitive& fifo);
    ~tBaseCDO_DMATransferPrimitive() override;

    void registerObservers(tStatus2& status);
    void commit(tStatus2& status);
    void arm(tStatus2& status);
    void stop(tStatus2& status);
    void unregisterObservers(tStatus2& status);
    void transferComplete(tStatus2& status) override;

private:
    u32 onInterrupt(tCDIOInterrupt kind, tStatus2& status) override;

    tBaseCDO_FIFOPrimitive& output;
    tCDOEndWatch endWatch;
};
}
