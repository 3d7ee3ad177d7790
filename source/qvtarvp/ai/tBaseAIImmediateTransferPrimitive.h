// Reads analog-input scans straight from the FIFO, on the caller's thread and into the caller's buffer.
#pragma once

#include "includes/qvhavr/tToldOnce.h"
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

    // Answers how many scans are complete. The bytes can be more: the next read goes on with the rest.
    u32 read(void* buffer, u32 scans, tStatus2& status, u32& bytesRead, u32 timeout, u32 timeoutUnit);
    void abortWait(); // from another thread: a read in progress ends without an error

    struct tReadOptions {
        bool startsScans = true; // each read starts its scan
        bool checksLateness = false;
        bool newestScanOnly = false; // older scans in the FIFO are dropped
        u32 lateReadLimit = 100;     // reads before the first one counts as late
        u32 lateIsWarning = 0;
    };
    tReadOptions options;
    bool skipEndCheck = true;   // false: a read that leaves samples in the FIFO warns of them
    void setWaitMode(u32 mode); // before the commit
    void setTimeout(u32 timeout, u32 unit, tStatus2& status); // until a read brings its own
    void setDoneSink(nQVDOSK110::iSoftwareActionStreamWritable* sink) { doneSink = sink; }

    tTransferState getTransferState() const { return state; }

    bool firstReadPending = true; // since arming; the supervisor's, who clears it

private:
    u32 onInterrupt(tBaseAITimingControllerPrimitive&, tStatus2&) override
    {
        ++lastConvertCount;
        return 1;
    }
    void onSecondaryInterrupt(tBaseAITimingControllerPrimitive&, tStatus2& status) override;
    void tellDone(tStatus2& status);

    void buildGroups(tStatus2& status);
    void createWaiter(tStatus2& status);
    bool readScan(u8* buffer, u32& bytesRead, tStatus2& status);
    bool readGroup(u8* buffer, u32& bytesRead, tStatus2& status);
    u32 readAvailable(u8* place, tStatus2& status);
    void checkForLoss(tStatus2& status);
    void checkForRest(tStatus2& status);
    void report(tStatus2& status, i32 code, u32 line) const;

    std::atomic<tTransferState> state = kTransferReleased;
    tBaseAI_WFNSCPrimitive& wfnscPrimitive;
    const u32 bytesPerSample;
    const u32 extraReads; // samples that may come after the last conversion: the FIFO moves several at once
    const u32 scansInConverter; // of a finite run, they never arrive

    u32 waitMode = kDoNotWait;
    std::unique_ptr<iWaiter> waiter;
    tWaitTimeout timeout;
    std::atomic<bool> abortRequested = false;

    std::vector<u32> groups; // samples of each part that a read delivers at once, in turn
    u32 group = 0;
    u32 samplesMissing = 0; // of the current group

    std::atomic<u32> lastConvertCount = 0;
    u32 scansRead = 0;
    u32 readCount = 0;
    bool finished = false; // all scans of the run have been read
    tToldOnce ended;
    nQVDOSK110::iSoftwareActionStreamWritable* doneSink = nullptr;
};
}
