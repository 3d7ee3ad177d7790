/*
 * Writes output samples to the chip's FIFO and, on a thread of its own, polls until the FIFO is
 * empty. installHandlers starts that thread if somebody wants to know, enableInterrupts rearms it
 * for a run, and startFIFOEmptyPolling sets it going. disableInterrupts cancels the poll and waits
 * for it, and removeHandlers ends the thread.
 */
#include "source/qvtarvp/cdio/tBaseCDO_FIFOPrimitive.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

#include <cstring>

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

tBaseCDO_FIFOPrimitive::tBaseCDO_FIFOPrimitive(const tCorrelatedDigitalCaps& caps, tDravikBus& bus,
                                               tStatus2& status)
    : tBaseCDIO_FIFOPrimitive(kOutput, caps, bus), tSingleActionOnceSignallableThread(status, false)
{
}

tBaseCDO_FIFOPrimitive::~tBaseCDO_FIFOPrimitive()
{
    endThread();
}

// --- the life cycle

void tBaseCDO_FIFOPrimitive::installHandlers(tStatus2& status)
{
    tBaseCDIO_FIFOPrimitive::installHandlers(status);
    if (status.code < 0) return;
    if (hasFIFOEmptyPolledObservers()) {
        startThread(status);
        hasThread = status.code >= 0;
    }
    // An error here means that the thread did not start, so the handlers that the base class has
    // just installed are taken out again.
    if (status.code < 0) removeHandlers();
}

void tBaseCDO_FIFOPrimitive::enableInterrupts(tStatus2& status)
{
    if (hasThread) rearm(status);
    tBaseCDIO_FIFOPrimitive::enableInterrupts(status);
}

void tBaseCDO_FIFOPrimitive::disableInterrupts(tStatus2& status)
{
    constexpr u32 kLongestWait = 5000; // ms
    if (hasThread) {
        // The cancel comes first, because action looks for it between polls: the wait then takes
        // about one interval of 10 ms instead of lasting until the FIFO is empty.
        merged(status, [&](tStatus2& scratch) {
            cancelAction(scratch);
            waitForAction(kLongestWait, scratch);
        });
    }
    tBaseCDIO_FIFOPrimitive::disableInterrupts(status);
}

void tBaseCDO_FIFOPrimitive::removeHandlers()
{
    tBaseCDIO_FIFOPrimitive::removeHandlers();
    endThread();
    // From here on enableInterrupts and disableInterrupts leave the ended thread alone.
    hasThread = false;
}

// --- the end of the samples

void tBaseCDO_FIFOPrimitive::addFIFOEmptyPolledObserver(iCDO_FIFOEmptyPolledObserver* observer,
                                                        tStatus2& status)
{
    polledObservers.add(observer, status);
}

void tBaseCDO_FIFOPrimitive::removeFIFOEmptyPolledObserver(const iCDO_FIFOEmptyPolledObserver* observer)
{
    polledObservers.remove(observer);
}

void tBaseCDO_FIFOPrimitive::startFIFOEmptyPolling(tStatus2& status)
{
    triggerAction(status);
}

void tBaseCDO_FIFOPrimitive::cancelFIFOEmptyPolling(tStatus2& status)
{
    cancelAction(status);
}

u32 tBaseCDO_FIFOPrimitive::action(tStatus2& status)
{
    constexpr u32 kPollInterval = 10; // ms
    const auto isOver = [&] { return isStopRequested() || isCancelRequested() || status.code < 0; };
    while (!isOver() && !isEmpty(status)) tThreadUtility::sleep(kPollInterval);
    // Asked again after the loop, since a stop, a cancel or an error also ends it. Without this
    // the observers would hear of an empty FIFO that nobody has seen.
    if (isOver()) return 0;
    polledObservers.forEachActive([](iCDO_FIFOEmptyPolledObserver& observer) {
        dropped([&](tStatus2& scratch) { observer.onFIFOEmpty(scratch); });
    });
    return 1;
}

// --- the chip

u32 tBaseCDO_FIFOPrimitive::write(const void* samples, u32 byteCount, tStatus2& status)
{
    const u32 width = getDeviceInfoValue();
    u32 taken = 0;
    // Moves whole samples, so byteCount must be a multiple of the width: 8 bytes at width 2 make
    // four writes. A sample narrower than 4 bytes leaves the upper bytes of the word 0.
    for (; taken < byteCount && status.code >= 0; taken += width) {
        u32 sample = 0;
        std::memcpy(&sample, static_cast<const u8*>(samples) + taken, width);
        writeOne(sample, status);
    }
    return taken;
}

u32 tBaseCDO_FIFOPrimitive::writeOne(u32 sample, tStatus2& status)
{
    chip.write(cdoFIFO, sample, status, kForce);
    return status.code < 0 ? 0 : getDeviceInfoValue();
}

bool tBaseCDO_FIFOPrimitive::isFull(tStatus2& status)
{
    // After an error the answer is false without a read, so false means room in the FIFO just when
    // the status is good.
    return status.code >= 0 && chip.read(correlatedStatus.outputFull, status);
}

void tBaseCDO_FIFOPrimitive::updateNow(tStatus2& status)
{
    chip.write(correlatedCommand.updateNow, 1, status);
}

void tBaseCDO_FIFOPrimitive::acknowledgeErrors(tStatus2& status)
{
    chip.write(correlatedCommand.acknowledgeOutputErrors, 1, status);
}
}
