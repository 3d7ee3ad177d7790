// Reads analog-input scans one by one, on the caller's thread, out of a ring that a DMA channel fills by
// itself.
//
// tBaseAIImmediateDMATransferPrimitive.cpp sets ring and channel up and ends a run,
// dravik/zevra/ai/tAIImmediateDMATransferPrimitive.cpp takes the scans out of the ring.
#pragma once

#include "includes/qvhavr/tWaitTimeout.h"
#include "platform/bus/iBus.h"
#include "platform/qvvunp/memory.h"
#include "source/qvtarvp/ai/tAITransfer.h"

#include <atomic>
#include <memory>

namespace nQVDOSK110 {
class iSchedulerAction;
class iSoftwareActionStreamWritable;
}
namespace nQVUJRLP100 {
class tZALTChannel;
}

namespace nQVUJP100 {
class tBaseAIImmediateDMATransferPrimitive final : public tAITransfer, private iBusInterruptResolver {
public:
    tBaseAIImmediateDMATransferPrimitive(const tAITransferPartners& partners, tStatus2& status);
    ~tBaseAIImmediateDMATransferPrimitive() override;

    void reserveChannel(tStatus2& status);
    void commit(tStatus2& status);       // the first step of a commit, the second is commitBuffer
    void commitBuffer(tStatus2& status); // may be repeated
    void arm(tStatus2& status);
    void start(tStatus2& status); // not supported, and neither is stop: the timing engine runs the transfer
    void stop(tStatus2& status);
    void disarm(tStatus2& status);
    void uncommit(tStatus2& status);
    void uncommitObservers(tStatus2& status);
    void releaseChannel(tStatus2& status);
    static constexpr auto kCommitAction = &tBaseAIImmediateDMATransferPrimitive::commitBuffer;

    // Answers how many scans were read; each is one 32-bit word a sample.
    u32 readScans(void* buffer, u32 scans, tStatus2& status, u32& bytesRead, u32 timeout, u32 timeoutUnit);
    void finishRun(const tStatus2& reason, tStatus2& status); // every later read answers with the reason

    struct tRunOptions {        // they count from the next commitBuffer on
        u32 newestScanMode = 1; // older scans are dropped
        u32 blockingMode = 0;   // a read blocks or yields while it waits; at most one of the two
        u32 yieldMode = 0;
        u32 lateCheck = 1;
        u32 lateGrace = 100; // reads before the first one counts as late
        u32 lateIsWarning = 0;
    };
    tRunOptions options;

    // Lent by the supervisor.
    nQVDOSK110::iSoftwareActionStreamWritable* doneSink = nullptr;
    nQVDOSK110::iSchedulerAction* schedulerAction = nullptr; // runs with each scan

    bool firstReadPending = true; // since arming; the supervisor's, who clears it

private:
    struct tFreeBlock {
        void operator()(void* block) const { _memDelete(block); }
    };
    using tDMABlock = std::unique_ptr<void, tFreeBlock>; // memory that the board reaches

    void endRun(const tStatus2& reason, tStatus2& status) override { finishRun(reason, status); }
    void onLastConvertDeferred(tStatus2& status) override { finishRun({}, status); }
    u32 resolveInterrupt() override;

    void lowerTo(tTransferState wanted);
    u64 countSamplesPerScan() const;
    void emptyRing();
    void buildRing(tStatus2& status);
    void registerInterrupt(tStatus2& status);
    void programChannel(tStatus2& status);
    void resetChannel(tStatus2& status);

    bool readScan(u32* scan, bool checksLateness, tStatus2& status);
    u32 findNewestScan(tStatus2& status) const;
    u32 findOldestScan(tStatus2& status) const;
    bool waitForScan(u32 slot, tStatus2& status);
    u32 freeUntil(u32 slot);
    u32 getNext(u32 slot) const { return (slot + 1) % slots; }
    u32* getScan(u32 slot) const { return static_cast<u32*>(ring.get()) + slot * samplesPerScan; }
    bool isStarted(u32 slot) const;  // its first sample has come
    bool isComplete(u32 slot) const; // its last one

    static constexpr u32 kNoSample = 0xAAAAAAAA; // marks a free place; no sample has this value

    std::atomic<tTransferState> state = kTransferReleased;
    i32 channelNumber = -1;
    nQVUJRLP100::tZALTChannel* channel = nullptr;

    // Of the committed task: only the two steps of the commit write these, and uncommit.
    u64 samplesPerScan = 0;
    tRunOptions committed;
    u32 slots = 0; // of the ring, one scan each
    tDMABlock ring, links;
    std::atomic<bool> hasBuffer = false; // changes under deviceSync, as an end of the run is told
    iSync* unblockSignal = nullptr;      // in blocking mode
    u32 interruptRegistration = 0;

    // Of the current run, besides runEnd: `arm` begins it, then the reader writes.
    u32 currentSlot = 0;
    u32 readsDone = 0;
    tWaitTimeout timeout;

    u64 scheduleCount = 0; // interrupts
};
}
