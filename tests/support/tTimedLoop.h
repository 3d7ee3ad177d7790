// A timed loop as the tasks of a program see it. It has an action to run only while its resources are
// reserved:
//
//     tPrimitiveSettings none;
//     settings.schedulerKey = task.add(none, "tTimedLoop");
//     ... run the task ...
//     EXPECT_EQ(tTimedLoop::runs, 10u);
#pragma once

#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/iSchedulerAction.h"
#include "platform/qvvoskp/tPlainSupervisor.h"

struct tTimedLoop final : nQVDOSK100::tPlainSupervisor,
                          nQVDOSK110::iSchedulerActionSupervisor,
                          nQVDOSK110::iSchedulerAction {
    QV_OBJECT(tTimedLoop, nQVDOSK100::tPlainSupervisor, nQVDOSK110::iSchedulerActionSupervisor)
    static inline u32 runs;

    void reserveResource(tStatus2&) override { action = this; }
    void releaseResource(tStatus2&) override { action = nullptr; }
    nQVDOSK110::iSchedulerAction* getSchedulerAction(tStatus2&) override { return action; }
    void fire(u64, u32) override { ++runs; }
    void start(tStatus2&) override { runs = 0; }
    void stop(tStatus2&) override {}

    nQVDOSK110::iSchedulerAction* action = nullptr;
};
inline const nQVDOSK100::tRegisteredClass<tTimedLoop> kTimedLoopClass{"tTimedLoop"};
