// A thread that sleeps until it is triggered, runs one action of its owner, and sleeps again.
//
//     class tExample : tSingleActionOnceSignallableThread {
//         u32 action(tStatus2& status) override { while (!isStopRequested() && !isCancelRequested()) ...; }
//     };
//     startThread, then for each run: rearm, triggerAction, waitForAction; at the end requestStop, stopThread
//
// The most derived destructor stops a running thread first (endThread): afterwards the action is gone.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "platform/qvvunp/iSync.h"
#include "platform/qvvunp/thread.h"

#include <atomic>

namespace nQVUJP100 {
class tSingleActionOnceSignallableThread : public iThread {
public:
    tSingleActionOnceSignallableThread(tStatus2& status, bool startNow);
    ~tSingleActionOnceSignallableThread() override;
    tSingleActionOnceSignallableThread(const tSingleActionOnceSignallableThread&) = delete;
    tSingleActionOnceSignallableThread& operator=(const tSingleActionOnceSignallableThread&) = delete;

    void startThread(tStatus2& status);   // ends a former one first
    void triggerAction(tStatus2& status); // one run a rearm, however often it is called
    void rearm(tStatus2& status);
    void cancelAction(tStatus2& status);
    u32 waitForAction(u32 timeoutMs, tStatus2& status); // 1: done and not cancelled, or it had a result
    void requestStop(tStatus2& status);
    void stopThread(tStatus2& status); // after requestStop

    bool isStopRequested() const { return stopRequested; }
    bool isCancelRequested() const { return cancelRequested; }

protected:
    // Runs on the thread. Must look at both requests and return soon when one is set; only the result
    // reaches the owner, errors in the status do not.
    virtual u32 action(tStatus2& status) = 0;

    void endThread(); // requestStop and stopThread, when there is a thread

private:
    u32 run(void* argument) final;
    void publish(u32 result);

    std::atomic<bool> stopRequested = false;
    std::atomic<bool> cancelRequested = false;
    std::atomic<bool> actionDone = false;
    std::atomic<u32> actionResult = 0;
    iSync* lock = nullptr;      // around the flags and the events
    iSync* goEvent = nullptr;   // for the thread
    iSync* doneEvent = nullptr; // for the owner
    tThreadController* threadController = nullptr;
};
}
