#include "source/qvtarvp/cdio/tBaseCDOInterruptTransferPrimitive.h"

#include <algorithm>

namespace nQVUJP100 {
namespace {
constexpr tCDIOTransferErrors kErrors{.source = {"source/qvtarvp/cdio/tBaseCDOInterruptTransferPrimitive"},
                                      .bufferError = {-200016, 463},
                                      .overrun = {-200716, 617},
                                      .stoppedEarly = 297};
}

tBaseCDOInterruptTransferPrimitive::tBaseCDOInterruptTransferPrimitive(tBaseCDO_FIFOPrimitive& fifo)
    : tCDIOInterruptTransferPrimitive(fifo, kErrors),
      output(fifo),
      endWatch(fifo, run, [this](tStatus2& scratch) { stop(scratch); })
{
}

tBaseCDOInterruptTransferPrimitive::~tBaseCDOInterruptTransferPrimitive()
{
    removeObservers();
}

void tBaseCDOInterruptTransferPrimitive::registerObservers(tStatus2& status)
{
    fifo.addObserver(kCDIOOverrun, this, status);
    if (wanted.mode != kCDIORegenerated)
        for (const tCDIOInterrupt kind : {kCDIOData, kCDIOEmpty}) fifo.addObserver(kind, this, status);
    if (wanted.mode == kCDIOFinite) endWatch.registerObserver(status);
    reach(kRegistered, status);
    if (status.code < 0) removeObservers();
}

void tBaseCDOInterruptTransferPrimitive::removeObservers()
{
    for (const tCDIOInterrupt kind : {kCDIOData, kCDIOEmpty, kCDIOOverrun}) fifo.removeObserver(kind, this);
    endWatch.unregisterObserver();
    state = kIdle;
}

void tBaseCDOInterruptTransferPrimitive::commit(tStatus2& status)
{
    commitSettings(status);
    if (status.code >= 0) output.setTransferModeFlag(settings.mode == kCDIORegenerated);
}

// From here on the FIFO may ask for more, even before the start.
void tBaseCDOInterruptTransferPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    const u32 width = fifo.getDeviceInfoValue();
    fifo.clear(status);
    run.begin();
    run.count(partner->transfer(settings.prefillCount * width, status) / width);
    reach(kArmed, status);
}

void tBaseCDOInterruptTransferPrimitive::start(tStatus2& status)
{
    if (status.code < 0) return;
    beginAgain();
    fifo.start(status);
    // A FIFO that asked for samples while there was no run has been silenced.
    if (fifo.isArmed()) fifo.enableInterrupt(kCDIOData, status);
}

void tBaseCDOInterruptTransferPrimitive::stop(tStatus2& status)
{
    endWatch.end(status);
    stopRun(settings.mode == kCDIOFinite, status);
}

// The interrupts go first: a FIFO that was cleared would ask for samples again.
void tBaseCDOInterruptTransferPrimitive::stopFIFO(tStatus2& status)
{
    for (const tCDIOInterrupt kind : {kCDIOData, kCDIOEmpty}) fifo.disableInterrupt(kind, status);
    tCDIOInterruptTransferPrimitive::stopFIFO(status);
}

// Whoever writes the samples may have none for a moment. The FIFO then asks again once it is empty: a writer
// who comes before that goes on without a gap, if the interrupt is served within one clock. When there is
// still nothing then, the run is over: all samples have left.
u32 tBaseCDOInterruptTransferPrimitive::onInterrupt(tCDIOInterrupt kind, tStatus2&)
{
    if (kind == kCDIOOverrun) return 1;
    tStatus2 status;
    if (run.isOver()) { // nobody fills the FIFO, which would ask for ever
        fifo.disableInterrupt(kind, status);
        return 0;
    }
    const bool isWriterAhead = moveSamples(status);
    const bool isLast = countMissing() == 0;
    const tCDIOInterrupt next = isWriterAhead ? kCDIOData : kCDIOEmpty;
    if (isLast || next != kind) fifo.disableInterrupt(kind, status);
    if (!isLast && next != kind) fifo.enableInterrupt(next, status);
    if (status.code >= 0) return isLast;
    dropped([&](tStatus2& scratch) { fifo.disableInterrupt(kCDIOOverrun, scratch); });
    endRunAtInterruptTime(status);
    return 0;
}

void tBaseCDOInterruptTransferPrimitive::onSecondaryInterrupt(tCDIOInterrupt kind, tStatus2& status)
{
    if (kind == kCDIOOverrun)
        tCDIOInterruptTransferPrimitive::onSecondaryInterrupt(kind, status);
    else
        endWatch.begin(status);
}

// Of a finite run.
u32 tBaseCDOInterruptTransferPrimitive::countMissing() const
{
    if (settings.mode != kCDIOFinite) return ~0u;
    return settings.totalSamples - std::min(run.getSampleCount(), settings.totalSamples);
}

// Fills the FIFO. False: the buffer had too little for that.
bool tBaseCDOInterruptTransferPrimitive::moveSamples(tStatus2& status)
{
    for (u32 moved = 0; moved < settings.chunkLimit;) {
        if (countMissing() == 0 || !fifo.hasSamplesToMove(status)) return true;
        const u32 delivered = moveChunk(std::min(countMissing(), settings.transferUnit), status);
        if (delivered == 0) {
            if (fifo.isEmpty(status)) errors.source.report(status, -200290, 453);
            return false;
        }
        moved += delivered;
    }
    errors.source.report(status, -200322, 519); // an earlier error stays
    return false;
}

// The buffer may hold less than a chunk for now, or repeat a short waveform. Answers what came.
u32 tBaseCDOInterruptTransferPrimitive::moveChunk(u32 count, tStatus2& status)
{
    const u32 width = fifo.getDeviceInfoValue();
    const u32 delivered = partner->transfer(count * width, status) / width;
    const bool hasRunDry = fifo.isBufferError(status);
    run.count(delivered);
    if (delivered && hasRunDry)
        errors.source.report(status, errors.bufferError.code,
                             count < settings.transferUnit ? 496 : errors.bufferError.line);
    return delivered;
}
}
