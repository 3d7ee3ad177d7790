/*
 * Moves samples from the input FIFO to the partner's buffer when the data interrupt comes, and
 * ends the run from there on an error or once a finite total is reached. Samples go in units of
 * settings.transferUnit until a finite end is near; then unit drops to 1 and the FIFO's mode flag
 * is saved and changed to match. Commit, start and stop put both back through moveInUnits.
 */
#include "source/qvtarvp/cdio/tBaseCDIInterruptTransferPrimitive.h"

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
namespace {
constexpr tCDIOTransferErrors kErrors{.source = {"source/qvtarvp/cdio/tBaseCDIInterruptTransferPrimitive"},
                                      .bufferError = {-200010, 361},
                                      .overrun = {-200715, 457},
                                      .stoppedEarly = 243};
}

tBaseCDIInterruptTransferPrimitive::tBaseCDIInterruptTransferPrimitive(tBaseCDI_FIFOPrimitive& fifo)
    : tCDIOInterruptTransferPrimitive(fifo, kErrors)
{
}

tBaseCDIInterruptTransferPrimitive::~tBaseCDIInterruptTransferPrimitive()
{
    removeObservers();
}

// Buffer errors are not observed here: moveSamples reads them from the FIFO after each transfer.
void tBaseCDIInterruptTransferPrimitive::registerObservers(tStatus2& status)
{
    fifo.addObserver(kCDIOOverrun, this, status);
    fifo.addObserver(kCDIOData, this, status);
    reach(kRegistered, status);
    if (status.code < 0) removeObservers();
}

void tBaseCDIInterruptTransferPrimitive::removeObservers()
{
    for (const tCDIOInterrupt kind : {kCDIOData, kCDIOOverrun}) fifo.removeObserver(kind, this);
    state = kIdle;
}

void tBaseCDIInterruptTransferPrimitive::commit(tStatus2& status)
{
    commitSettings(status);
    moveInUnits(status); // the FIFO may ask as soon as it is armed
}

void tBaseCDIInterruptTransferPrimitive::start(tStatus2& status)
{
    if (status.code < 0) return;
    beginAgain();
    moveInUnits(status);
    moveOneByOneNearTheEnd(status);
    fifo.start(status);
}

void tBaseCDIInterruptTransferPrimitive::stop(tStatus2& status)
{
    stopRun(settings.mode == kCDIOFinite, status);
    moveInUnits(status);
}

// Undoes moveOneByOneNearTheEnd. The scratch status lets the flag be restored after a failed run
// too.
void tBaseCDIInterruptTransferPrimitive::moveInUnits(tStatus2& status)
{
    unit = settings.transferUnit;
    if (!savedModeFlag) return;
    merged(status, [&](tStatus2& scratch) { fifo.applyPrimaryModeFlag(*savedModeFlag, scratch); });
    savedModeFlag.reset();
}

u32 tBaseCDIInterruptTransferPrimitive::onInterrupt(tCDIOInterrupt kind, tStatus2&)
{
    if (kind != kCDIOData) return 1;
    tStatus2 status;
    moveSamples(status);
    if (status.code < 0 || hasAll()) endRunAtInterruptTime(status);
    return 0;
}

void tBaseCDIInterruptTransferPrimitive::moveSamples(tStatus2& status)
{
    for (u64 moved = 0; !hasAll() && fifo.hasSamplesToMove(status);) {
        const u64 byteCount = u64{unit} * fifo.getDeviceInfoValue(); // too many for any buffer beyond 32 bits
        const bool isBufferFull =
            byteCount > ~u32{0} || partner->transfer(static_cast<u32>(byteCount), status) != byteCount;
        // Read before either report, because isBufferError answers false once an error is set. A
        // full buffer is reported ahead of lost samples; in both cases the move stays uncounted.
        const bool haveSamplesBeenLost = fifo.isBufferError(status);
        if (isBufferFull) return errors.source.report(status, -200222, 352);
        if (haveSamplesBeenLost)
            return errors.source.report(status, errors.bufferError.code, errors.bufferError.line);

        run.count(unit);
        moved += unit;
        if (hasAll()) run.finish();
        moveOneByOneNearTheEnd(status);
        if (!hasAll() && moved >= settings.chunkLimit) return errors.source.report(status, -200322, 406);
    }
}

// The FIFO counts no further than half full. The last samples of a finite acquisition would never get there.
void tBaseCDIInterruptTransferPrimitive::moveOneByOneNearTheEnd(tStatus2& status)
{
    const u32 remaining = settings.totalSamples - run.getSampleCount();
    if (settings.mode != kCDIOFinite || unit == 1 || remaining == 0) return;
    // With a depth of 16, a unit of 8 and a total of 20, the first move leaves 12 and units go on;
    // the second leaves 4 and single moves begin. The test for unit == 1 above also keeps the
    // saved flag from being overwritten by the 0 applied below.
    if (remaining >= unit && remaining >= fifo.getCaps().inputFIFODepth / 2) return;
    unit = 1;
    savedModeFlag = fifo.getProgrammedPrimaryModeFlag(status);
    fifo.applyPrimaryModeFlag(0, status);
}
}
