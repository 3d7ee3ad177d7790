/*
 * Writes output samples on the caller's thread, either filling the FIFO ahead of the clock or
 * handing over one sample per clock, as settings.writePath says. Samples are counted in run; when
 * a finite total is in the FIFO, fill starts endWatch, which was given a call to stop for the end
 * of the run. Commit copies the wanted settings, so a later configure does not disturb a run.
 */
#include "source/qvtarvp/cdio/tBaseCDOImmediateTransferPrimitive.h"

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/cdio/tBaseCDOImmediateTransferPrimitive"};
}

tBaseCDOImmediateTransferPrimitive::tBaseCDOImmediateTransferPrimitive(const tDeviceInfoRecord& deviceInfo,
                                                                       tBaseCDO_FIFOPrimitive& fifo)
    : tCDIOImmediateTransferPrimitive(deviceInfo, kSource),
      fifo(fifo),
      endWatch(fifo, run, [this](tStatus2& scratch) { stop(scratch); })
{
}

void tBaseCDOImmediateTransferPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    uncommit(status); // it may come twice
    beginRun();       // the last one may have been cancelled
    settings = wanted;
    endWatch.registerObserver(status);
    // Output must not repeat what the FIFO holds. The flag is just stored here and reaches the
    // chip with the FIFO's own commit, which has to follow.
    fifo.setTransferModeFlag(0);
}

void tBaseCDOImmediateTransferPrimitive::uncommit(tStatus2& status)
{
    fifo.stopIfRunning(status);
    endWatch.unregisterObserver();
}

void tBaseCDOImmediateTransferPrimitive::start(tStatus2& status)
{
    if (status.code < 0) return;
    beginRun();
    // Drops whatever was written before the start, so samples have to be written after it.
    fifo.clear(status);
    fifo.start(status);
}

void tBaseCDOImmediateTransferPrimitive::stop(tStatus2& status)
{
    const bool isComplete = endWatch.end(status);
    // A positive code is a warning and does not keep the steps below from running. The FIFO is
    // stopped and cleared even on an error status.
    if (settings.mode == kCDIOFinite && !isComplete) kSource.report(status, 200010, 212);
    merged(status, [&](tStatus2& scratch) { fifo.stopAndClear(scratch); });
    tellDone(status);
}

u32 tBaseCDOImmediateTransferPrimitive::write(u32 sampleCount, const void* buffer, tStatus2& status)
{
    if (status.code < 0 || sampleCount == 0) return 0;
    wait.start(&status.code);
    const u8* const samples = static_cast<const u8*>(buffer);
    return settings.writePath ? writeWithClock(sampleCount, samples, status)
                              : fill(sampleCount, samples, status);
}

u32 tBaseCDOImmediateTransferPrimitive::fill(u32 sampleCount, const u8* samples, tStatus2& status)
{
    const u32 width = fifo.getDeviceInfoValue();
    const bool isFinite = settings.mode == kCDIOFinite;
    if (isFinite && run.getSampleCount() >= settings.totalSamples) report(status, -200288, 308);

    u32 count = 0;
    while (count < sampleCount && !isOver(status)) {
        if (wait.isWaitAllowed() && hasTimedOut(319, status)) break;
        // A full FIFO is an error here, not a reason to wait; count still tells how many samples
        // went in.
        if (fifo.isFull(status)) {
            report(status, -200795, 327);
            break;
        }
        fifo.write(samples + count * width, width, status);
        ++count;
        run.count(1);
        // With a total of 10 and 8 already counted, a write of 5 puts in two samples, begins the
        // end watch and returns 2.
        if (!isFinite || run.getSampleCount() != settings.totalSamples) continue;
        endWatch.begin(status);
        break;
    }
    return count;
}

// The FIFO never holds more than the sample that goes out next.
u32 tBaseCDOImmediateTransferPrimitive::writeWithClock(u32 sampleCount, const u8* samples, tStatus2& status)
{
    const u32 width = fifo.getDeviceInfoValue();
    // A single sample is left in the FIFO for the next clock and the call returns. In a series
    // each sample, the last one too, has to leave before the call goes on; if that wait fails, the
    // count includes the sample still waiting.
    const bool isSeries = sampleCount > 1;
    while (!isOver(status) && !fifo.isEmpty(status)) fifo.updateNow(status);

    u32 count = 0;
    while (count < sampleCount && !isOver(status)) {
        fifo.write(samples + count * width, width, status);
        ++count;
        if (fifo.isOverrun(status)) report(status, -200715, 469);
        while (isSeries && !isOver(status) && !fifo.isEmpty(status))
            if (hasWaitedInVain(413, status)) return count;
    }
    if (fifo.isBufferError(status)) { // a clock came too early for a sample
        fifo.acknowledgeErrors(status);
        report(status, 209801, isSeries ? 424 : 452);
    }
    return count;
}
}
