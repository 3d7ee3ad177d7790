/*
 * Empties the FIFO at interrupt time into a destination that the supervisor lends. Each FIFO
 * interrupt runs transferAvailable, which tells the destination how many bytes to take and leaves
 * the reading itself to it. A failure there, or the end of the run through endRun, leads to
 * endTransfer, which passes the reason on to the destination. Commit and arm prepare this in
 * steps, and lowerTo undoes them in reverse; the destination has to be set before arm.
 */
#include "source/qvtarvp/ai/tBaseAIInterruptTransferPrimitive.h"

#include "includes/qvhavr/tSyncScope.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <limits>

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAIInterruptTransferPrimitive"};
constexpr i32 kNoDestination = -50004;
}

tBaseAIInterruptTransferPrimitive::tBaseAIInterruptTransferPrimitive(const tAITransferPartners& partners,
                                                                     tStatus2& status)
    : tAITransfer(partners, {.source = kSource, .overflow = 253, .overrun = 280}, status)
{
}

tBaseAIInterruptTransferPrimitive::~tBaseAIInterruptTransferPrimitive()
{
    lowerTo(kTransferReleased);
}

void tBaseAIInterruptTransferPrimitive::lowerTo(tTransferState wanted)
{
    using tSelf = tBaseAIInterruptTransferPrimitive;
    lowerTransfer<tSelf>(
        *this, state, wanted,
        {&tSelf::disarm, &tSelf::uncommit, &tSelf::uncommitObservers, &tSelf::notifyReleased});
}

void tBaseAIInterruptTransferPrimitive::notifyReserved(tStatus2& status)
{
    if (status.code >= 0) state = kTransferReserved;
}

void tBaseAIInterruptTransferPrimitive::commitObservers(tStatus2& status)
{
    if (status.code < 0) return;
    lowerTo(kTransferReserved);
    // A threshold of 512 samples of 2 bytes makes chunks of 1024 bytes, and a threshold of 0
    // counts as one sample. The product is kept in 64 bits so that it cannot wrap before
    // transferAvailable checks it.
    chunkSize = u64{std::max(deviceFIFO.getSettings().interruptThreshold, 1u)} *
                deviceFIFO.getSampleCaps().sampleSize;
    deviceFIFO.addFIFOObserver(this, status);
    watchRun(status);
    state = kTransferPrepared;
    // The undoing removes the observers again and leaves the state reserved, while status keeps
    // the error that made the commit fail.
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommitObservers(scratch); });
}

void tBaseAIInterruptTransferPrimitive::commit(tStatus2& status)
{
    if (status.code >= 0) state = kTransferCommitted;
}

void tBaseAIInterruptTransferPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    if (!destination) return reportCode(&status.code, kNoDestination);
    runEnd.begin();
    state = kTransferArmed;
}

void tBaseAIInterruptTransferPrimitive::start(tStatus2& status)
{
    kSource.unsupported(status, 155);
}

void tBaseAIInterruptTransferPrimitive::stop(tStatus2& status)
{
    kSource.unsupported(status, 164);
}

void tBaseAIInterruptTransferPrimitive::disarm(tStatus2&)
{
    // The end of the run is awaited while the state is still armed; only then does the transfer
    // count as committed again.
    awaitEndOfRun();
    state = kTransferCommitted;
}

void tBaseAIInterruptTransferPrimitive::uncommit(tStatus2&)
{
    state = kTransferPrepared;
}

void tBaseAIInterruptTransferPrimitive::uncommitObservers(tStatus2&)
{
    unwatchRun();
    deviceFIFO.removeFIFOObserver(this);
    state = kTransferReserved;
}

void tBaseAIInterruptTransferPrimitive::notifyReleased(tStatus2&)
{
    state = kTransferReleased;
}

// An error ends the transfer and, through the status, the FIFO's interrupts: what it holds would raise them
// for ever.
void tBaseAIInterruptTransferPrimitive::onFIFOInterrupt(tBaseAIDeviceFIFOPrimitive&, tStatus2& status)
{
    tStatus2 reason;
    transferAvailable(reason, status);
    if (reason.code >= 0) return;
    endTransfer(reason, status);
    status.merge(reason);
}

// A FIFO that is not half full may hold less than a chunk: samples come one by one.
void tBaseAIInterruptTransferPrimitive::transferAvailable(tStatus2& reason, tStatus2& status)
{
    const tAISampleCaps& samples = deviceFIFO.getSampleCaps();
    // A chunk beyond 32 bits cannot be passed to write. It is reported like a short write, before
    // the narrowed value is used.
    const bool isChunkPossible = chunkSize <= std::numeric_limits<u32>::max();
    u64 moved = 0;
    for (bool isMore = deviceFIFO.wasDataAvailable(); isMore; isMore = deviceFIFO.isDataAvailable(status)) {
        if (!destination) {
            reason.code = kNoDestination;
            return;
        }
        const u32 chunk = deviceFIFO.wasHalfFull() ? static_cast<u32>(chunkSize) : samples.sampleSize;
        if (!isChunkPossible || destination->write(chunk, status) != chunk)
            return kSource.report(reason, -200222, 201);
        moved += chunk;
        // Bounds the time spent in one interrupt when samples arrive as fast as they are taken.
        // With a fifoSize of 4096 and chunks of 1024 bytes, the eighth write reaches 8192 and ends
        // the transfer with an error.
        if (moved >= 2 * samples.fifoSize) return kSource.report(reason, -200322, 211);
    }
}

// Takes the device lock around the end of the transfer, whereas onFIFOInterrupt calls endTransfer
// directly.
void tBaseAIInterruptTransferPrimitive::endRun(const tStatus2& reason, tStatus2& status)
{
    tStatus2 scratch;
    tSyncScope lock(deviceSync, scratch);
    endTransfer(reason, status);
}

void tBaseAIInterruptTransferPrimitive::endTransfer(const tStatus2& reason, tStatus2& status)
{
    // After an error the timing is stopped first, even if the end has been told before. The
    // destination hears of the end only when tell accepts it. Each call gets a scratch status, so
    // that an earlier error does not keep it from running.
    if (reason.code < 0) merged(status, [&](tStatus2& scratch) { timingController.hammerStop(scratch); });
    if (!runEnd.tell(reason.code) || !destination) return;
    merged(status, [&](tStatus2& scratch) { destination->endOfTransfer(reason, scratch); });
}
}
