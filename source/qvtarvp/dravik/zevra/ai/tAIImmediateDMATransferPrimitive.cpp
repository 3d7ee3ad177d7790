// The reader's side: takes scans out of the ring while the board fills it. The two agree on a scan by its
// first and its last sample.
#include "platform/qvvunp/iSync.h"
#include "platform/qvvunp/thread.h"
#include "source/qvtarvp/ai/tBaseAIImmediateDMATransferPrimitive.h"
#include "source/qvtarvrlp/dravik/tZALTChannel.h"

#include <algorithm>

namespace nQVUJP100 {
using namespace nQVUJRLP100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/zevra/ai/tAIImmediateDMATransferPrimitive"};

// The board writes these samples while the reader polls them. The atomic access makes each poll
// load memory anew and keeps the copy of a scan from moving ahead of the test that found it
// complete.
std::atomic_ref<u32> shared(u32& sample)
{
    return std::atomic_ref<u32>(sample);
}
}

bool tBaseAIImmediateDMATransferPrimitive::isStarted(u32 slot) const
{
    return shared(getScan(slot)[0]) != kNoSample;
}

bool tBaseAIImmediateDMATransferPrimitive::isComplete(u32 slot) const
{
    return shared(getScan(slot)[samplesPerScan - 1]) != kNoSample;
}

u32 tBaseAIImmediateDMATransferPrimitive::readScans(void* buffer, u32 scans, tStatus2& status, u32& bytesRead,
                                                    u32 timeoutValue, u32 timeoutUnit)
{
    // Cleared before the first return, so that a failed call never leaves an old count with the
    // caller.
    bytesRead = 0;
    if (status.code < 0) return 0;
    if (!hasBuffer) {
        status.code = -50004;
        return 0;
    }
    timeout.set(timeoutValue, timeoutUnit, &status.code);
    timeout.start(&status.code);
    // The first lateGrace reads are not checked. With lateGrace 2, calls one and two raise
    // readsDone to 2 and the third is the first to be checked; the counter then stands still and
    // cannot overflow.
    const bool isGraceOver = readsDone >= committed.lateGrace;
    if (!isGraceOver) ++readsDone;

    u32 done = 0;
    u32* place = static_cast<u32*>(buffer);
    const bool checksLateness = committed.lateCheck && isGraceOver;
    // Stops at the first scan that fails, but keeps those before it: 3 scans of 4 samples give 48
    // bytes and return 3.
    for (; done < scans && readScan(place, checksLateness, status); ++done) place += samplesPerScan;
    bytesRead = static_cast<u32>(done * samplesPerScan * sizeof *place);
    return done;
}

bool tBaseAIImmediateDMATransferPrimitive::readScan(u32* scan, bool checksLateness, tStatus2& status)
{
    if (status.code < 0) return false;
    const u32 slot = committed.newestScanMode ? findNewestScan(status) : findOldestScan(status);
    if (status.code < 0) {
        // The run is finished with a status of its own, so the error that ended it stays the one
        // reported.
        dropped([&](tStatus2& scratch) { finishRun(status, scratch); });
        return false;
    }
    if (!waitForScan(slot, status)) return false;
    // The copy must come before the slot is freed, because freeing overwrites its first and last
    // samples.
    std::copy_n(getScan(slot), samplesPerScan, scan);
    const u32 consumed = freeUntil(slot);

    if (!checksLateness) return true;
    // On time means that one scan was waiting, nothing is left in the DMA FIFO and the next scan
    // has not begun. A late read still returns its scan; if it is an error, the next call of
    // readScan stops the loop.
    const bool isOnTime =
        consumed == 1 && !channel->read(dmaFIFOStatus.bytes, status) && !isStarted(currentSlot);
    if (!isOnTime) reportLateRead(committed.lateIsWarning, status);
    return true;
}

// The last one that has begun; the current one when none has. A full ring may have been overwritten.
u32 tBaseAIImmediateDMATransferPrimitive::findNewestScan(tStatus2& status) const
{
    u32 slot = currentSlot;
    // With the current slot at 2 and slots 3 and 4 begun, this returns 4. Coming round to the
    // current slot means that no slot is free.
    while (isStarted(getNext(slot))) {
        slot = getNext(slot);
        if (slot != currentSlot) continue;
        kSource.report(status, -200714, 176);
        break;
    }
    return slot;
}

u32 tBaseAIImmediateDMATransferPrimitive::findOldestScan(tStatus2& status) const
{
    // Adding slots first keeps the unsigned subtraction from wrapping: with 8 slots, the one
    // before 0 is 7. That slot is the last the board fills before it reaches the current one.
    const u32 previous = (currentSlot + slots - 1) % slots;
    if (isStarted(previous)) kSource.report(status, -200714, 194);
    return currentSlot;
}

bool tBaseAIImmediateDMATransferPrimitive::waitForScan(u32 slot, tStatus2& status)
{
    // Whether the run is over is asked first: its last scan came before.
    for (bool isOver = runEnd.isOver(); !isComplete(slot); isOver = runEnd.isOver()) {
        if (isOver) {
            kSource.report(status, runEnd.getReason(), 213);
            return false;
        }
        if (timeout.hasExpired(&status.code)) {
            kSource.report(status, -200474, 227);
            return false;
        }
        if (committed.blockingMode) {
            i32 waiting = 0;
            // Being woken does not prove that the scan is complete, so the loop tests again. A
            // wait that fails is reported with the same code as an expired timeout.
            if (unblockSignal->wait(timeout.getRemainingTime(kMilliseconds, &status.code), &waiting))
                continue;
            kSource.report(status, -200474, 238);
            return false;
        }
        if (committed.yieldMode) tThreadUtility::yield();
    }
    return true;
}

// Gives the ring back up to and with this scan; the one behind it becomes the current one.
u32 tBaseAIImmediateDMATransferPrimitive::freeUntil(u32 slot)
{
    u32 freed = 0;
    // With the current slot at 2 and slot 4 given, this frees 2, 3 and 4 and returns 3. The test
    // for freed == 0 is for a full ring, where end equals the current slot from the start and
    // nothing would be freed.
    for (const u32 end = getNext(slot); freed == 0 || currentSlot != end; ++freed) {
        // Both marks must go back, or the old samples would pass for a new scan when the ring
        // comes round.
        shared(getScan(currentSlot)[0]) = kNoSample;
        shared(getScan(currentSlot)[samplesPerScan - 1]) = kNoSample;
        currentSlot = getNext(currentSlot);
    }
    return freed;
}
}
