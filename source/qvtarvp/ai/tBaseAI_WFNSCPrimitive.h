// Lets a loop that processes one scan at a time wait for the next sample clock, and tells it when it was
// late.
#pragma once

#include "includes/qvhavr/tWaitTimeout.h"
#include "source/qvtarvp/ai/tBaseAITimingControllerPrimitive.h"
#include "source/qvtarvp/ai/tBaseAI_ADCPrimitive.h"

#include <atomic>

namespace nQVUJP100 {
class tBaseAI_WFNSCPrimitive final : public tBaseAITimingControllerPrimitive::iSampleStartObserver {
public:
    struct tWaitParameters { // they count from the next commit on
        i32 lateIsWarning = 0;
        i32 polling = 1;           // 0: wait for the interrupt
        u32 checkAfterCount = 100; // waits before the first one counts as late
        u32 waitWhenLate = 1;      // 0: a late wait returns at once
    };

    tBaseAI_WFNSCPrimitive(tBaseAITimingControllerPrimitive& timingController, tBaseAI_ADCPrimitive& adc);
    ~tBaseAI_WFNSCPrimitive() override;

    void commit(tStatus2& status);
    void arm(tStatus2& status);
    void start(tStatus2& status); // not supported, and neither is stop
    void stop(tStatus2& status);
    void disarm(tStatus2&) {}
    void uncommit(tStatus2& status);

    void setTimeout(u32 milliseconds, tStatus2& status); // 0: do not wait; 0xFFFFFFFF: for ever
    void waitForNextSampleClock(tStatus2& status);
    void abortWait(); // from another thread: the wait ends without an error

    tWaitParameters parameters;
    bool dataPending = false; // the last immediate read left samples in the FIFO, if it looked

private:
    u32 onInterrupt(tBaseAITimingControllerPrimitive&, tStatus2&) override;
    void onSecondaryInterrupt(tBaseAITimingControllerPrimitive&, tStatus2& status) override; // not supported
    bool waitsAlthough(bool isLate) const;
    void waitPolled(tStatus2& status);
    void waitInterrupt(tStatus2& status);
    bool poll(bool isLimited, tStatus2& status);
    bool waitForClockAfter(u32 lastClock, tStatus2& status);
    void reportLate(tStatus2& status) const;

    tBaseAITimingControllerPrimitive& timingController;
    tBaseAI_ADCPrimitive& adc;
    tWaitParameters committed;
    iSync* clockEvent = nullptr; // from commit to uncommit, unless the committed mode is polling
    u32 timeout = 10000;         // milliseconds

    // Since arming. The thread that waits writes them, but for two.
    tWaitTimeout pollLimit;
    u32 waitsDone = 0;                        // up to checkAfterCount
    u32 handledCount = 0;                     // the clock that the last wait ended with
    bool hearsClock = false;                  // from the first wait on
    std::atomic<u32> clockCount = 0;          // interrupts
    std::atomic<bool> abortRequested = false; // any thread
};
}
