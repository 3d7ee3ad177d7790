/*
 * Turns interrupts of the FIFO and the ADC into errors that end a run, and waits for what trails
 * behind it. Their deferred handlers build the reason with the lines that the derived class
 * supplied and pass it to its endRun.
 */
#include "source/qvtarvp/ai/tAITransfer.h"

#include "includes/qvhavr/tSyncScope.h"
#include "includes/qvhavr/tTimeoutTimer.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/tDravikBus.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

tAITransfer::tAITransfer(const tAITransferPartners& partners, const tErrorLines& lines, tStatus2& status)
    : tAITransferPartners(partners), deviceSync(openDeviceSync(partners.deviceInfo, status)), lines(lines)
{
}

tAITransfer::~tAITransfer()
{
    dropped([&](tStatus2& scratch) { closeDeviceSync(deviceSync, scratch); });
}

void tAITransfer::watchRun(tStatus2& status)
{
    deviceFIFO.addOverflowObserver(this, status);
    adc.addObserver(this, status);
    timingController.addLastConvertObserver(this, status);
}

void tAITransfer::unwatchRun()
{
    // Removed in the reverse order of watchRun.
    timingController.removeLastConvertObserver(this);
    adc.removeObserver(this);
    deviceFIFO.removeOverflowObserver(this);
}

void tAITransfer::onSecondaryInterrupt(tBaseAIDeviceFIFOPrimitive&, tStatus2& status)
{
    tStatus2 reason;
    lines.source.report(reason, -200010, lines.overflow);
    endRun(reason, status);
}

void tAITransfer::onSecondaryInterrupt(tBaseAI_ADCPrimitive&, tStatus2& status)
{
    tStatus2 reason;
    lines.source.report(reason, -200019, lines.overrun);
    endRun(reason, status);
}

tStatus2 tAITransfer::getEndReason() const
{
    // Positive, hence a warning: tAIRunEnd::tell records it as 0, while an overflow's -200010 is
    // kept.
    constexpr i32 kStoppedEarly = 200010;
    tStatus2 reason;
    if (timingController.isCutShort()) reason.code = kStoppedEarly;
    return reason;
}

void tAITransfer::awaitEndOfRun()
{
    tStatus2 scratch;
    // Taking the lock and releasing it at once waits until its present holder is done.
    tSyncScope lock(deviceSync, scratch);
}

void tAITransfer::awaitLastSample(u32 endStatus, u32 milliseconds)
{
    tStatus2 scratch;
    tTimeoutTimer timer;
    timer.restart(milliseconds, kMilliseconds, &scratch.code);
    // The bit is read before the timer is asked, so a match ends the wait even with 0
    // milliseconds.
    while (bus.getChip().read(aiEndStatus.bit15, scratch) != endStatus && !timer.hasExpired(&scratch.code)) {}
}
}
