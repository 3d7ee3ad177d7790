// Clocked digital input by DMA.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDI_FIFOPrimitive.h"
#include "source/qvtarvp/cdio/tCDIO_DMATransferPrimitive.h"

namespace nQVUJP100 {
class tBaseCDI_DMATransferPrimitive final : public tCDIO_DMATransferPrimitive {
public:
    explicit tBaseCDI_DMATransferPrimitive(tBaseCDI_FIFOPrimitive& fifo);
    ~tBaseCDI_DMATransferPrimitive() override { release(); }

    void stop(tStatus2& status);
    void transferComplete(tStatus2& status) override;
    using tCDIO_DMATransferPrimitive::endRun; // for those who clock it: no warning when it comes early
};
}
