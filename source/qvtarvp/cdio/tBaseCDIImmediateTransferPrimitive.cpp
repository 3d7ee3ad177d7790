#include "source/qvtarvp/cdio/tBaseCDIImmediateTransferPrimitive.h"

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <algorithm>
#include <cstring>

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/cdio/tBaseCDIImmediateTransferPrimitive"};
}

tBaseCDIImmediateTransferPrimitive::tBaseCDIImmediateTransferPrimitive(const tDeviceInfoRecord& deviceInfo,
                                                                       tBaseCDI_FIFOPrimitive& fifo)
    : tCDIOImmediateTransferPrimitive(deviceInfo, kSource), fifo(fifo)
{
}

void tBaseCDIImmediateTransferPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    fifo.stopIfRunning(status);
    beginRun(); // the last one may have been cancelled
    settings = wanted;
}

void tBaseCDIImmediateTransferPrimitive::start(tStatus2& status)
{
    if (status.code < 0) return;
    beginRun();
    fifo.start(status);
}

void tBaseCDIImmediateTransferPrimitive::stop(tStatus2& status)
{
    const bool isComplete = run.stop() == tCDIORun::kComplete;
    if (settings.mode == kCDIOFinite && !isComplete) kSource.report(status, 200010, 187);
    merged(status, [&](tStatus2& scratch) { fifo.stopAndClear(scratch); });
    tellDone(status);
}

u32 tBaseCDIImmediateTransferPrimitive::read(void* buffer, u32 sampleCount, tStatus2& status)
{
    if (status.code < 0) return 0;
    if (run.getPhase() == tCDIORun::kComplete) {
        report(status, -200278, 326);
        return 0;
    }
    const u32 width = fifo.getDeviceInfoValue();
    u8* const samples = static_cast<u8*>(buffer);
    wait.start(&status.code);

    u32 count = 0;
    while (count < sampleCount) {
        if (!waitForSample(status)) return count; // what came before the time-out is the caller's
        if (isOver(status)) return count;
        if (!takeSample(samples + count * width, status)) continue;
        ++count;
        checkFIFO(status);
        run.count(1);
        if (settings.mode != kCDIOFinite || run.getSampleCount() != settings.totalSamples) continue;
        run.finish();
        tellDone(status);
        return count;
    }

    if (count == 0 || !(settings.keepNewest || settings.warnWhenDataRemain)) return count;
    if (isOver(status) || fifo.isEmpty(status)) return count;
    if (settings.keepNewest) replaceByNewest(samples, count, status);
    if (status.code == 0) status.code = 209800;
    return count;
}

bool tBaseCDIImmediateTransferPrimitive::waitForSample(tStatus2& status)
{
    while (!isOver(status) && fifo.isEmpty(status))
        if (hasWaitedInVain(348, status)) return false;
    return true;
}

// False: a stop may have emptied the FIFO since it was seen to hold a sample. Then nothing is stored.
bool tBaseCDIImmediateTransferPrimitive::takeSample(u8* target, tStatus2& status)
{
    u32 sample = 0;
    const u32 byteCount = fifo.read(&sample, fifo.getDeviceInfoValue(), status);
    if (run.getPhase() == tCDIORun::kStopped) return false;
    std::memcpy(target, &sample, byteCount);
    return true;
}

// Each new sample takes the place of the oldest; in the end they are put in order.
void tBaseCDIImmediateTransferPrimitive::replaceByNewest(u8* samples, u32 count, tStatus2& status)
{
    const u32 width = fifo.getDeviceInfoValue();
    u32 oldest = 0;
    for (u32 left = fifo.getCaps().inputFIFODepth; left > 0; --left) {
        if (isOver(status) || fifo.isEmpty(status)) break;
        if (wait.isWaitAllowed() && hasTimedOut(379, status)) break;
        if (!takeSample(samples + oldest * width, status)) break;
        oldest = (oldest + 1) % count;
    }
    std::rotate(samples, samples + oldest * width, samples + count * width);
    checkFIFO(status);
}

void tBaseCDIImmediateTransferPrimitive::checkFIFO(tStatus2& status)
{
    if (fifo.isOverrun(status))
        report(status, -200715, 440);
    else if (fifo.isBufferError(status))
        report(status, -200010, 443);
}
}
