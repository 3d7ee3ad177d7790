// What follows the last conversion: the FIFO no longer asks, but still holds samples.
#include "includes/qvhavr/tSyncScope.h"
#include "source/qvtarvp/ai/tBaseAIInterruptTransferPrimitive.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/zevra/ai/tAIInterruptTransferPrimitive"};
}

bool tBaseAIInterruptTransferPrimitive::onLastConvert()
{
    if (runEnd.isOver()) return false;
    dropped([&](tStatus2& scratch) { deviceFIFO.disableFIFOInterrupt(scratch); });
    if (!timingController.wasStoppedEarly()) awaitLastSample(1, 30); // nobody else's interrupts run meanwhile
    return true;
}

void tBaseAIInterruptTransferPrimitive::onLastConvertDeferred(tStatus2& status)
{
    tStatus2 locking;
    tSyncScope lock(deviceSync, locking);
    if (runEnd.isOver()) return;
    tStatus2 reason = getEndReason();
    drainFIFO(reason, status);
    endTransfer(reason, status);
    deviceFIFO.enableFIFOInterrupt(status);
}

// Sample by sample: a larger chunk would read past the end of the FIFO.
void tBaseAIInterruptTransferPrimitive::drainFIFO(tStatus2& reason, tStatus2& status)
{
    const u32 byteCount = deviceFIFO.getSampleCaps().sampleSize;
    while (!deviceFIFO.isFIFOEmpty(status) && status.code >= 0 && destination)
        if (destination->write(byteCount, status) != byteCount) return kSource.report(reason, -200222, 298);
}
}
