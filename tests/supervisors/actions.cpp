// What the supervisors do with a task's actions: the steps of the primitive, in order, and back again.
#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvr/resourcePools.h"
#include "source/qvtarvr/tActionSupervisor.h"
#include "source/qvtarvr/tTrackedSupervisor.h"

#include <gtest/gtest.h>

using namespace nQVDOSK100;
using namespace nQVUJR100;

namespace {
// Drives supervisors with a recording primitive and compares the order of the calls that reach it.
// A bench puts the recorder's pool into the shared resource pool, reserves and links a supervisor
// on it, and then sends control codes or a cancel, after which the log is compared. The typed
// tests put two kinds of supervisor through the same sequence: one whose steps stand in a table,
// and one that runs a command after the step it was asked for. Each control call starts with a
// fresh status, so an earlier failure cannot colour a later answer.
constexpr i32 kFailed = -77777;

// Writes down what it is asked for, and fails where it is told to.
struct tRecorder {
    std::string log, failing;
    void record(const std::string& step, tStatus2& status)
    {
        // The step is logged even when the status already carries an error, so calls made after a
        // failure show up. Only a status without an error is changed: the first failure stands.
        log += step + " ";
        if (status.code >= 0 && failing == step) status.code = kFailed;
    }
    void commit(tStatus2& status) { record("commit", status); }
    void prepare(tStatus2& status) { record("prepare", status); }
    void arm(tStatus2& status) { record("arm", status); }
    void start(tStatus2& status) { record("start", status); }
    void stop(tStatus2& status) { record("stop", status); }
    void flush(tStatus2& status) { record("flush", status); }
    void disarm(tStatus2& status) { record("disarm", status); }
    void uncommit(tStatus2& status) { record("uncommit", status); }
};

struct tTableSupervisor final : tActionSupervisor<tTableSupervisor, tRecorder, tAnalogTriggerSettings> {
    QV_OBJECT(tTableSupervisor, iPrimitiveSupervisor)
    tTableSupervisor() : tActionSupervisor({{"table"}, 1, 2}, kActions) {}
    static const tAction kActions[6];
};
// Each row gives a code, the members to call in order, and the state that follows. Commit and stop
// have two members each, which is what makes the difference visible: after a failed prepare no
// commit is called, after a failed stop flush still is.
const tTableSupervisor::tAction tTableSupervisor::kActions[] = {
    {kCommit, up<&tRecorder::prepare, &tRecorder::commit>, kCommitted},
    {kArm, up<&tRecorder::arm>, kArmed},
    {kStart, up<&tRecorder::start>, kRunning},
    {kStop, down<&tRecorder::stop, &tRecorder::flush>, kArmed},
    {kDisarm, down<&tRecorder::disarm>, kCommitted},
    {kUncommit, down<&tRecorder::uncommit>, kReady},
};

struct tDirectSupervisor final : tTrackedSupervisor<tRecorder, tAnalogTriggerSettings> {
    QV_OBJECT(tDirectSupervisor, iPrimitiveSupervisor)
    tDirectSupervisor()
        : tTrackedSupervisor({{"direct"}, 2}, {kCommit, kArm, kStart, kStop, kDisarm, kUncommit})
    {
    }
    bool runCommand(u32, iControlParameterBlock*, iControlParameterBlock*, tStatus2& status) override
    {
        primitive->record("command", status);
        return false;
    }
    using tTrackedSupervisor::tracker;
};

template <class Supervisor> struct tBench {
    tBench()
    {
        // The shared pool is given the address of a member, so the destructor has to take it out
        // before the bench is gone.
        tResourcePool::instance(status)->addResource(identifier, &pool, status);
        tAnalogTriggerSettings settings;
        settings.identifier = identifier;
        supervisor.initialize(settings, nullptr, status);
        supervisor.reserveResource(status);
        supervisor.linkResource(status);
        EXPECT_EQ(status.code, 0);
    }
    ~tBench()
    {
        // Some tests have released the resource already, so this may be the second release; the
        // pool must come out unreserved either way.
        supervisor.releaseResource(status);
        EXPECT_EQ(pool.isPartiallyReserved(status), 0u);
        tResourcePool::instance(status)->removeResource(identifier, status);
    }
    i32 control(u32 code)
    {
        tStatus2 answer;
        supervisor.control(code, nullptr, nullptr, answer);
        return answer.code;
    }
    std::string takeLog() { return std::exchange(recorder.log, ""); }
    std::string cancel()
    {
        // Drops what earlier control calls logged, so the result holds the steps of the cancel
        // alone.
        takeLog();
        tStatus2 scratch;
        supervisor.commitCancel(scratch);
        return takeLog();
    }

    tStatus2 status;
    tRecorder recorder;
    tSingularResourcePool<tRecorder*> pool{&recorder};
    const tGeneralIdentifier identifier{{9, 9, 9, 9}, "recorder", 0};
    Supervisor supervisor;
};

template <class Supervisor> struct SupervisorActions : testing::Test, tBench<Supervisor> {
};
using tSupervisors = testing::Types<tTableSupervisor, tDirectSupervisor>;
TYPED_TEST_SUITE(SupervisorActions, tSupervisors);
}

TYPED_TEST(SupervisorActions, ACancelledTaskIsTakenBackFromWhereItStands)
{
    const bool hasFlush = std::is_same_v<TypeParam, tTableSupervisor>;
    const std::string stop = hasFlush ? "stop flush " : "stop command ";
    const std::string gap = hasFlush ? "" : "command ";
    // Cancelled while running, the table supervisor gives "stop flush disarm uncommit ", the
    // direct one "stop command disarm command uncommit command ".
    const std::string uncommit = "uncommit " + gap, disarm = "disarm " + gap + uncommit;

    EXPECT_EQ(this->cancel(), "");
    this->control(kCommit);
    EXPECT_EQ(this->cancel(), uncommit);
    EXPECT_EQ(this->cancel(), "");
    this->control(kCommit);
    this->control(kArm);
    EXPECT_EQ(this->cancel(), disarm);
    for (const u32 code : {kCommit, kArm, kStart}) this->control(code);
    EXPECT_EQ(this->cancel(), stop + disarm);
    for (const u32 code : {kCommit, kArm, kStart, kStop}) this->control(code);
    EXPECT_EQ(this->cancel(), disarm);
}

TYPED_TEST(SupervisorActions, StepsUpCountOnlyWhenTheySucceedAndStepsDownAlways)
{
    this->recorder.failing = "commit";
    EXPECT_EQ(this->control(kCommit), kFailed);
    EXPECT_EQ(this->cancel(), "");

    // Arm is taken from ready and moves the state to armed. The failing disarm still moves it down
    // to committed, so the cancel begins with uncommit; had the state stayed armed, it would begin
    // with disarm.
    this->control(kArm);
    this->recorder.failing = "disarm";
    EXPECT_EQ(this->control(kDisarm), kFailed);
    EXPECT_EQ(this->cancel().substr(0, 8), "uncommit");

    EXPECT_EQ(this->control(7), -50256);
    this->supervisor.releaseResource(this->status);
    EXPECT_EQ(this->control(kCommit), -50004);
}

TEST(SupervisorSteps, ThoseUpStopAtAnErrorAndThoseDownGoOn)
{
    tBench<tTableSupervisor> bench;
    bench.recorder.failing = "prepare";
    EXPECT_EQ(bench.control(kCommit), kFailed);
    bench.recorder.failing = "stop";
    EXPECT_EQ(bench.control(kStop), kFailed);
    EXPECT_EQ(bench.takeLog(), "prepare stop flush ");
}

TEST(SupervisorSteps, AFailedCommandTakesTheCompletedActionBack)
{
    tBench<tDirectSupervisor> bench;
    bench.recorder.failing = "command";
    // The commit itself succeeds and its command fails, so uncommit is called, with no command
    // after it. Start is undone by stop in the same way.
    EXPECT_EQ(bench.control(kCommit), kFailed);
    EXPECT_EQ(bench.control(kStart), kFailed);
    EXPECT_EQ(bench.takeLog(), "commit command uncommit start command stop ");
}

TEST(SupervisorSteps, WithoutAPrimitiveTheStateGoesDownAllTheSame)
{
    tBench<tDirectSupervisor> bench;
    bench.supervisor.releaseResource(bench.status);
    bench.supervisor.tracker.setState(tSupStateTracker::kRunning);
    // The rows depend on their order, as each starts from the state the one before has left. All
    // fail with the same code, but only stop, disarm and uncommit move the state.
    const std::pair<u32, tSupStateTracker::tState> steps[] = {{kStart, tSupStateTracker::kRunning},
                                                              {kStop, tSupStateTracker::kArmed},
                                                              {kDisarm, tSupStateTracker::kCommitted},
                                                              {kUncommit, tSupStateTracker::kReady},
                                                              {kCommit, tSupStateTracker::kReady}};
    for (const auto& [code, state] : steps) {
        EXPECT_EQ(bench.control(code), -50004);
        EXPECT_EQ(bench.supervisor.tracker.getState(), state) << code;
    }
}
