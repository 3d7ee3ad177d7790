/*
 * Runs a clocked output whose samples a DMA channel puts into the FIFO, and finds the end of a
 * finite one. When the channel has moved all samples, transferComplete hands over to the end
 * watch, which polls until the FIFO is empty and then calls stop through the callback given in the
 * constructor.
 */
#include "source/qvtarvp/cdio/tBaseCDO_DMATransferPrimitive.h"

namespace nQVUJP100 {
namespace {
constexpr tCDIOTransferErrors kErrors{.source = {"source/qvtarvp/cdio/tBaseCDO_DMATransferPrimitive"},
                                      .bufferError = {-200016, 471},
                                      .overrun = {-200716, 493},
                                      .stoppedEarly = 383};
}

tBaseCDO_DMATransferPrimitive::tBaseCDO_DMATransferPrimitive(tBaseCDO_FIFOPrimitive& fifo)
    : tCDIO_DMATransferPrimitive(fifo, kErrors, {.partner = 53, .settings = 109}),
      output(fifo),
      endWatch(fifo, run, [this](tStatus2& scratch) { stop(scratch); })
{
}

tBaseCDO_DMATransferPrimitive::~tBaseCDO_DMATransferPrimitive()
{
    // release runs just the base class's unregisterObservers, so the FIFO has to forget the watch
    // here, before that member is destroyed.
    endWatch.unregisterObserver();
    release();
}

void tBaseCDO_DMATransferPrimitive::registerObservers(tStatus2& status)
{
    if (settings.mode == kCDIOFinite) endWatch.registerObserver(status);
    tCDIO_DMATransferPrimitive::registerObservers(status);
}

void tBaseCDO_DMATransferPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    output.setTransferModeFlag(settings.mode == kCDIORegenerated);
    tCDIO_DMATransferPrimitive::commit(status);
}

void tBaseCDO_DMATransferPrimitive::arm(tStatus2& status)
{
    output.clear(status); // before the channel begins to fill it
    tCDIO_DMATransferPrimitive::arm(status);
}

void tBaseCDO_DMATransferPrimitive::stop(tStatus2& status)
{
    // Ends the run and cancels a running poll. stopRun then finds the phase settled: kComplete if
    // the FIFO ran empty, else kStopped, which gives a finite output its warning.
    endWatch.end(status);
    stopRun(settings.mode == kCDIOFinite, status);
}

void tBaseCDO_DMATransferPrimitive::unregisterObservers(tStatus2& status)
{
    endWatch.unregisterObserver();
    tCDIO_DMATransferPrimitive::unregisterObservers(status);
}

// The last samples are still in the FIFO.
void tBaseCDO_DMATransferPrimitive::transferComplete(tStatus2& status)
{
    if (settings.mode == kCDIOFinite) endWatch.begin(status);
}

u32 tBaseCDO_DMATransferPrimitive::onInterrupt(tCDIOInterrupt kind, tStatus2& status)
{
    const u32 answer = tCDIO_DMATransferPrimitive::onInterrupt(kind, status);
    // An empty FIFO is the expected end once the last sample is in. The base class has disabled
    // the interrupt by then, whichever answer is given.
    return kind == kCDIOBufferError && endWatch.isFIFOExpectedToRunDry() ? 0 : answer;
}
}
