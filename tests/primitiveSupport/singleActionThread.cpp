// The background thread of primitives that poll the hardware.
#include "platform/qvvunp/simulation.h"
#include "source/qvtarvp/tSingleActionOnceSignallableThread.h"

#include <gtest/gtest.h>

namespace {
struct tWorker : nQVUJP100::tSingleActionOnceSignallableThread {
    explicit tWorker(tStatus2& status) : tSingleActionOnceSignallableThread(status, true) {}
    // The thread calls action() and uses the fields of this class, so it has to end before they
    // are destroyed; the base destructor would be too late.
    ~tWorker() override { endThread(); }

    u32 action(tStatus2& status) override
    {
        ++runs;
        // Looks for a stop or cancel request about every millisecond, so a long action ends soon
        // after one.
        for (u32 i = 0; i < duration && !isStopRequested() && !isCancelRequested(); ++i)
            tThreadUtility::sleep(1);
        status.code = error;
        return result;
    }

    u32 duration = 5; // ms
    u32 result = 0;
    i32 error = 0;
    u32 runs = 0;
};

struct SingleActionThread : testing::Test {
    // Checks the shared status at the end of each test, so tests that expect an error use a status
    // of their own.
    ~SingleActionThread() override { EXPECT_EQ(status.code, 0); }
    tStatus2 status;
    tWorker worker{status};
};

TEST_F(SingleActionThread, RunsOnceForEachRearm)
{
    for (u32 run = 1; run <= 2; ++run) {
        worker.rearm(status);
        worker.triggerAction(status);
        EXPECT_EQ(worker.waitForAction(100, status), 1u);
        // Without a rearm this trigger must do nothing. The 20 ms that follow would be enough for
        // another 5 ms action to show in runs.
        worker.triggerAction(status);
        tThreadUtility::sleep(20);
        EXPECT_EQ(worker.runs, run);
    }
}

TEST_F(SingleActionThread, AFailedActionEndsItsRunAndNotTheThread)
{
    worker.error = -200010;
    for (u32 run = 1; run <= 2; ++run) {
        worker.rearm(status);
        worker.triggerAction(status);
        // The action's error does not reach the caller: the wait reports a finished run and status
        // stays 0.
        EXPECT_EQ(worker.waitForAction(100, status), 1u);
        EXPECT_EQ(worker.runs, run);
    }
}

TEST_F(SingleActionThread, CancelEndsARunningActionAndOneThatNeverStarted)
{
    worker.duration = 1000;
    for (const bool triggered : {true, false}) {
        worker.rearm(status);
        if (triggered) worker.triggerAction(status);
        tThreadUtility::sleep(2);
        worker.cancelAction(status);
        EXPECT_EQ(worker.waitForAction(5, status), 0u);
    }
    // The round without a trigger counts too, as cancelling lets the action run with the request
    // already set, and its loop ends at once.
    EXPECT_EQ(worker.runs, 2u);
    worker.result = 1;
    worker.rearm(status);
    worker.cancelAction(status);
    EXPECT_EQ(worker.waitForAction(5, status), 1u) << "a result counts all the same";
}

TEST_F(SingleActionThread, AWaitWithoutARunTimesOut)
{
    tStatus2 waiting;
    EXPECT_EQ(worker.waitForAction(5, waiting), 0u);
    EXPECT_EQ(waiting.code, -224606);
    EXPECT_EQ(waiting.getLine(), 342u);
}

TEST_F(SingleActionThread, StopsInTheMiddleOfAnActionAndStartsAgain)
{
    worker.duration = 1000;
    worker.triggerAction(status);
    tThreadUtility::sleep(2);
    const u64 before = nSimulation::now();
    // Without this request the action would go on for 1000 ms; with it the thread ends within 2
    // ms.
    worker.requestStop(status);
    worker.stopThread(status);
    EXPECT_LT(nSimulation::now() - before, 2'000'000u);
    tStatus2 again;
    worker.stopThread(again);
    EXPECT_EQ(again.code, -50004);

    worker.startThread(status);
    worker.startThread(status); // in the place of the first, which would never end
    // At the old 1000 ms the wait below would time out.
    worker.duration = 1;
    worker.triggerAction(status);
    EXPECT_EQ(worker.waitForAction(100, status), 1u);
}
}
