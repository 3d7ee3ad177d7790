// Reads analog-input scans straight from the FIFO, on the caller's thread and into the caller's buffer.
#pragma once

#include "includes/qvhavr/tWaitTimeout.h"
#include "source/qvtarvp/ai/tAITransfer.h"
#include "source/qvtarvp/ai/tBaseAIImmediateTransferPrimitive_waiters.h"
#include "source/qvtarvp/ai/tBaseAI_WFNSCPrimitive.h"

#include <atomic>
#include <memory>
#include <vector>

struct tAICaps;

namespace nQVDOSK110 {
class iSoftwareActionStreamWritable;
}

namespace nQVUJP100 {
class tBaseAIImmediateTransferPrimitive final
    : protected tAITransferPartners,
      private tBaseAITimingControllerPrimitive::iLastConvertObserver {
public:
    tBaseAIImmediateTransferPrimitive(const tAITransferPartners& partners,
                                      tBaseAI_WFNSCPrimitive& wfnscPrimitive, const tAICaps& caps);
    ~tBaseAIImmediateTransferPrimitive() override;

    void onReserve(tStatus2& status);
    void commit(tStatus2& status); // the first step of a commit, the second is commitTransfer
    void commitTransfer(tStatus2& status);
    void arm(tStatus2& status);
    void start(tStatus2& status); // not supported
    void stop(tStatus2& status);  // tells the end of a run that has none of its own
    void disarm(tStatus2& status);
    void uncommit(tStatus2& status);
    void unprepareCommit(tStatus2& status);
    void onRelease(tStatus2& status);
    static constexpr auto kCommitAction = &tBaseAIImmediateTransferPrimitive::commitTransfer;

    // Answers how many scans are complete, and their bytes. What has come of another one opens the next read.
    // Outside a run there are none.
    u32 read(void* buffer, u32 scans, tStatus2& status, u32& bytesRead, u32 timeout, u32 timeoutUnit);
    void abortWait(); // from another thread: a read in progress ends without an error

    struct tReadOptions {        // they count from the next commit on, as the wait mode does
        bool startsScans = true; // each read starts its scan
        bool checksLateness = false;
        bool newestScanOnly = false; // older scans in the FIFO are dropped
        u32 lateReadLimit = 100;     // reads before the first one counts as late
        u32 lateIsWarning = 0;
        bool skipEndCheck = true; // false: a read that leaves samples in the FIFO warns of them
    };
    tReadOptions options;
    void setWaitMode(u32 mode) { waitMode = mode; }
    void setTimeout(u32 value, u32 unit, tStatus2& status); // only checks it: each read brings its own
    void setDoneSink(nQVDOSK110::iSoftwareActionStreamWritable* sink) { doneSink = sink; }

    tTransferState getTransferState() const { return state; }

    bool firstReadPending = true; // since arming; the supervisor's, who clears it

private:
    u32 onInterrupt(tBaseAITimingControllerPrimitive&, tStatus2&) override
    {
        ++run.lastConvertCount;
        return 1;
    }
    void onSecondaryInterrupt(tBaseAITimingControllerPrimitive&, tStatus2& status) override;
    void tellDone(tStatus2& status);

    void lowerTo(tTransferState wanted);
    void copySettings();
    void buildGroups(tStatus2& status);
    void createWaiter(tStatus2& status);
    bool readScan(u8* buffer, u32& bytesRead, tStatus2& status);
    void startScan(tStatus2& status);
    void endOldScan(tStatus2& status);
    bool readGroup(u8* buffer, u32& bytesRead, tStatus2& status);
    u32 readAvailable(u8* place, tStatus2& status);
    void forgetLastRun();
    bool hasReadAll() const { return plan.isLimited && run.scansRead >= plan.scansInRun; }
    void checkForLoss(tStatus2& status);
    void checkForRest(tStatus2& status);
    void report(tStatus2& status, i32 code, u32 line) const;

    std::atomic<tTransferState> state = kTransferReleased;
    tBaseAI_WFNSCPrimitive& wfnscPrimitive;
    const u32 bytesPerSample;
    const u32 extraReads; // samples that may come after the last conversion: the FIFO moves several at once
    const u32 scansInConverter; // of a finite run, they never arrive
    u32 waitMode = kDoNotWait;
    nQVDOSK110::iSoftwareActionStreamWritable* doneSink = nullptr;

    // What the committed task asks for; only `commit` writes it.
    struct tPlan {
        tReadOptions options;
        bool endsOnce = true;   // not retriggered
        bool isLimited = false; // reads end with the last scan of the run
        u32 scansInRun = 0;
        std::vector<u32> groups; // samples of each part that a read delivers at once, in turn
    };
    tPlan plan;
    std::unique_ptr<iWaiter> waiter;

    // How far the current run has come. `arm` begins it; afterwards the reader alone writes what has no other
    // name beside it.
    struct tRun {
        u32 scansRead = 0;
        u32 readCount = 0;
        u32 group = 0;                         // the next one
        u32 samplesMissing = 0;                // of the group that a read has begun
        std::vector<u8> leftover;              // what has come of it, when that read could not finish it
        std::atomic<u32> lastConvertCount = 0; // interrupts count, the reader clears
        tAIRunEnd end;                         // the deferred pass, or the thread that stops the run
    };
    tRun run;
    tWaitTimeout timeout;                     // the reader
    std::atomic<bool> abortRequested = false; // any thread; a new run clears it
};
}
