/*
 * Ends clocked input that is moved by DMA: stop goes through the shared stopRun, while
 * transferComplete marks the run finished and then stops and empties the FIFO.
 */
#include "source/qvtarvp/cdio/tBaseCDI_DMATransferPrimitive.h"

namespace nQVUJP100 {
namespace {
constexpr tCDIOTransferErrors kErrors{.source = {"source/qvtarvp/cdio/tBaseCDI_DMATransferPrimitive"},
                                      .bufferError = {-200010, 330},
                                      .overrun = {-200715, 352},
                                      .stoppedEarly = 282};
}

tBaseCDI_DMATransferPrimitive::tBaseCDI_DMATransferPrimitive(tBaseCDI_FIFOPrimitive& fifo)
    : tCDIO_DMATransferPrimitive(fifo, kErrors, {.partner = 181, .settings = 235})
{
}

void tBaseCDI_DMATransferPrimitive::stop(tStatus2& status)
{
    // Only a finite run has a total to fall short of, so other modes pass false.
    stopRun(settings.mode == kCDIOFinite, status);
}

void tBaseCDI_DMATransferPrimitive::transferComplete(tStatus2& status)
{
    run.finish();
    fifo.stopAndClear(status);
}
}
