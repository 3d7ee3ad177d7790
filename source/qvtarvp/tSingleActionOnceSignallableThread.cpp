#include "source/qvtarvp/tSingleActionOnceSignallableThread.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tSyncScope.h"

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/tSingleActionOnceSignallableThread"};
constexpr iSync::tParam kLock{.kind = 4};
constexpr iSync::tParam kGoEvent{.kind = 2, .argument = 108};
constexpr iSync::tParam kDoneEvent{.kind = 3, .argument = 76};

iSync* open(const iSync::tParam& param, u32 line, tStatus2& status)
{
    i32 code = status.code;
    iSync* sync = syncOpen(param, &code);
    if (!sync) kSource.report(status, -50150, line);
    return sync;
}

void signal(iSync* sync, tStatus2& status)
{
    merged(status, [&](tStatus2& scratch) { sync->signal(&scratch.code); });
}
}

tSingleActionOnceSignallableThread::tSingleActionOnceSignallableThread(tStatus2& status, bool startNow)
{
    if (!(goEvent = open(kGoEvent, 65, status))) return;
    if (!(doneEvent = open(kDoneEvent, 79, status))) return;
    if (!(lock = open(kLock, 88, status))) return;
    if (startNow) startThread(status);
}

tSingleActionOnceSignallableThread::~tSingleActionOnceSignallableThread()
{
    endThread();
    for (iSync* sync : {goEvent, lock, doneEvent}) syncClose(sync, nullptr);
}

void tSingleActionOnceSignallableThread::startThread(tStatus2& status)
{
    if (status.code < 0) return;
    endThread();
    stopRequested = cancelRequested = actionDone = false;
    actionResult = 0;
    goEvent->reset(&status.code);
    doneEvent->reset(&status.code);
    threadController = tThreadControllerFactory::create({.thread = this}, &status.code);
}

void tSingleActionOnceSignallableThread::triggerAction(tStatus2& status)
{
    if (tSyncScope scope(lock, status); scope) goEvent->signal(&status.code);
}

void tSingleActionOnceSignallableThread::rearm(tStatus2& status)
{
    tSyncScope scope(lock, status);
    if (!scope) return;
    cancelRequested = actionDone = false;
    actionResult = 0;
    doneEvent->reset(&status.code);
}

// A thread that never started the action wakes up and runs it; the action finds the request at once.
void tSingleActionOnceSignallableThread::cancelAction(tStatus2& status)
{
    tSyncScope scope(lock, status);
    if (!scope) return;
    cancelRequested = true;
    if (!actionDone) goEvent->signal(&status.code);
}

u32 tSingleActionOnceSignallableThread::waitForAction(u32 timeoutMs, tStatus2& status)
{
    constexpr i32 kTimedOut = -50550;
    if (status.code < 0) return 0;
    tStatus2 waiting;
    const bool ended = doneEvent->wait(timeoutMs, &waiting.code) == 1;
    if (waiting.code == kTimedOut)
        kSource.report(status, -224606, 342);
    else
        status.merge(waiting);
    if (actionResult) return 1;
    return ended && waiting.code >= 0 && !cancelRequested && !stopRequested;
}

void tSingleActionOnceSignallableThread::requestStop(tStatus2& status)
{
    if (status.code < 0) return;
    stopRequested = true;
    signal(doneEvent, status);
    if (tSyncScope scope(lock, status); scope) signal(goEvent, status);
}

void tSingleActionOnceSignallableThread::stopThread(tStatus2& status)
{
    if (status.code < 0) return;
    signal(doneEvent, status);
    if (!threadController) return kSource.report(status, -50004, 204);
    merged(status, [&](tStatus2& scratch) { threadController->join(&scratch.code); });
    merged(status,
           [&](tStatus2& scratch) { tThreadControllerFactory::destroy(threadController, &scratch.code); });
    threadController = nullptr;
}

void tSingleActionOnceSignallableThread::endThread()
{
    if (!threadController) return;
    dropped([&](tStatus2& scratch) { requestStop(scratch); });
    dropped([&](tStatus2& scratch) { stopThread(scratch); });
}

u32 tSingleActionOnceSignallableThread::run(void*)
{
    while (!stopRequested) {
        i32 waiting = 0;
        if (!goEvent->wait(iSync::kForever, &waiting) || stopRequested) break;
        if (actionDone) continue;
        tStatus2 status; // a new one for each run: an error must not end the thread
        publish(action(status));
    }
    return 0;
}

void tSingleActionOnceSignallableThread::publish(u32 result)
{
    tStatus2 status;
    tSyncScope scope(lock, status);
    if (!scope) return;
    actionDone = true;
    actionResult = result;
    if (!stopRequested) goEvent->reset(&status.code);
    signal(doneEvent, status);
}
}
