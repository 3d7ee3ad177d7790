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
    if (wanted.mode != kCDIORegenerated) fifo.addObserver(kCDIOData, this, status);
    if (wanted.mode == kCDIOFinite) endWatch.registerObserver(status);
    reach(kRegistered, status);
    if (status.code < 0) removeObservers();
}

void tBaseCDOInterruptTransferPrimitive::removeObservers()
{
    for (const tCDIOInterrupt kind : {kCDIOData, kCDIOOverrun}) fifo.removeObserver(kind, this);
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
}

void tBaseCDOInterruptTransferPrimitive::stop(tStatus2& status)
{
    endWatch.end(status);
    stopRun(settings.mode == kCDIOFinite, status);
}

// The interrupt goes first: a FIFO that was cleared would ask for samples again.
void tBaseCDOInterruptTransferPrimitive::stopFIFO(tStatus2& status)
{
    fifo.disableInterrupt(kCDIOData, status);
    tCDIOInterruptTransferPrimitive::stopFIFO(status);
}

u32 tBaseCDOInterruptTransferPrimitive::onInterrupt(tCDIOInterrupt kind, tStatus2&)
{
    if (kind != kCDIOData) return 1;
    tStatus2 status;
    const bool isLast = moveSamples(status);
    if (status.code >= 0) return isLast;
    dropped([&](tStatus2& scratch) { fifo.disableInterrupt(kCDIOOverrun, scratch); });
    endRunAtInterruptTime(status);
    return 0;
}

void tBaseCDOInterruptTransferPrimitive::onSecondaryInterrupt(tCDIOInterrupt kind, tStatus2& status)
{
    if (kind == kCDIOData)
        endWatch.begin(status);
    else
        tCDIOInterruptTransferPrimitive::onSecondaryInterrupt(kind, status);
}

bool tBaseCDOInterruptTransferPrimitive::moveSamples(tStatus2& status)
{
    for (u32 moved = 0; moved < settings.chunkLimit;) {
        if (!fifo.hasSamplesToMove(status)) return false;
        const u32 remaining = settings.totalSamples - std::min(run.getSampleCount(), settings.totalSamples);
        if (settings.mode == kCDIOFinite && remaining < settings.transferUnit) {
            if (remaining > 0) moveLastSamples(remaining, status);
            fifo.disableInterrupt(kCDIOData, status);
            return true;
        }
        moved += moveChunk(settings.transferUnit, status);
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
    if (delivered == 0)
        errors.source.report(status, -200290, 453);
    else if (hasRunDry)
        errors.source.report(status, errors.bufferError.code, errors.bufferError.line);
    return delivered;
}

// A short waveform comes several times.
void tBaseCDOInterruptTransferPrimitive::moveLastSamples(u32 count, tStatus2& status)
{
    const u32 width = fifo.getDeviceInfoValue();
    while (count > 0) {
        const u32 delivered = partner->transfer(count * width, status) / width;
        run.count(delivered);
        count -= delivered;
        if (delivered == 0) return errors.source.report(status, -200222, 487);
    }
    if (fifo.isBufferError(status)) errors.source.report(status, errors.bufferError.code, 496);
}
}
