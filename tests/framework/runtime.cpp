// The life cycle of supervisors.
#include "platform/qvvoskp/iRuntime.h"
#include "platform/qvvoskp/tEnvironmentID.h"
#include "platform/qvvoskp/tPlainSupervisor.h"

#include <gtest/gtest.h>

using namespace nQVDOSK110;
using nQVDOSK100::tPlainSupervisor;

namespace {
std::string calls;   // of all supervisors, in order
std::string failing; // the one call that fails

// Writes down each call as the number of its settings and the step: "7link ".
class tRecorder : public tPlainSupervisor {
public:
    QV_OBJECT(tRecorder, tPlainSupervisor)
    ~tRecorder() override { calls += std::to_string(number) + "deleted "; }
    void deploy(const iPrimitiveSettings& settings, tStatus2& status) override
    {
        number = settings.getRuntimePrimitiveID(status) - first;
        record("deploy", status);
    }
    void link(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override
    {
        EXPECT_EQ(nQVBRQ100::cast<tRecorder>(map->getSupervisor(first + number, status)), this);
        record("link", status);
    }
    void reserveResource(tStatus2& status) override { record("reserve", status); }
    void linkResource(tStatus2& status) override { record("linkResource", status); }
    void unlinkResource(tStatus2& status) override { record("unlinkResource", status); }
    void releaseResource(tStatus2& status) override { record("release", status); }
    void unlink(tStatus2& status) override { record("unlink", status); }
    void commitCancel(tStatus2& status) override { record("cancel", status); }
    void control(u32 code, iControlParameterBlock*, iControlParameterBlock*, tStatus2& status) override
    {
        record("control" + std::to_string(code), status);
    }

    static inline u32 first = 0;

private:
    void record(const std::string& step, tStatus2& status)
    {
        EXPECT_EQ(status.code, 0) << step;
        const std::string call = std::to_string(number) + step;
        calls += call + " ";
        if (call == failing) status.code = -1000 - static_cast<i32>(number);
    }
    u32 number = 0;
};
const nQVDOSK100::tRegisteredClass<tRecorder> kRecorder{"test::tRecorder"};

class Runtime : public testing::Test {
protected:
    Runtime()
    {
        tRecorder::first = runtime->allocateHandle(status);
        for (int i = 1; i < 4; ++i) runtime->allocateHandle(status);
        failing.clear();
        add(0);
        add(1);
        calls.clear();
    }
    ~Runtime() override
    {
        if (runtime) tRuntimeFactory::destroyRuntime(runtime, status);
        tRuntimeSpecificationChangeListFactory::destroyChangeList(changes, status);
    }
    void add(u32 number, const std::string& className = "test::tRecorder")
    {
        settings.runtimePrimitiveID = tRecorder::first + number;
        changes->clear(status);
        changes->addSpecification(settings, className, {}, status);
        runtime->applyChangeList(changes, status);
    }
    std::string takeCalls() { return std::exchange(calls, {}); }
    void bringUp()
    {
        runtime->initializeRuntime(status);
        runtime->deployRuntime(status);
    }

    tStatus2 status;
    iRuntime* runtime = tRuntimeFactory::createRuntime("", status);
    iRuntimeSpecificationChangeList* changes =
        tRuntimeSpecificationChangeListFactory::createChangeList(status);
    tPrimitiveSettings settings;
};
}

TEST_F(Runtime, runsEachPhaseOverAllSupervisors)
{
    EXPECT_EQ(runtime->getState(status), 1);
    runtime->initializeRuntime(status);
    EXPECT_EQ(runtime->getState(status), 2);
    runtime->deployRuntime(status);
    EXPECT_EQ(runtime->getState(status), 4);
    EXPECT_EQ(takeCalls(), "0link 1link 0reserve 1reserve 0linkResource 1linkResource ");

    runtime->undeployRuntime(status);
    EXPECT_EQ(runtime->getState(status), 2);
    EXPECT_EQ(takeCalls(), "1cancel 0cancel 1unlinkResource 0unlinkResource 1release 0release ");
    runtime->finalizeRuntime(status);
    EXPECT_EQ(runtime->getState(status), 1);
    tRuntimeFactory::destroyRuntime(runtime, status);
    EXPECT_EQ(takeCalls(), "1unlink 0unlink 1deleted 0deleted ");
    EXPECT_EQ(status.code, 0);
}

TEST_F(Runtime, undoesAFailedBringUp)
{
    const struct {
        const char *failing, *calls;
    } cases[] = {
        {"1link", "0link 1link 1unlink 0unlink "},
        {"1reserve", "0link 1link 0reserve 1reserve 1release 0release "},
        {"0linkResource", "0link 1link 0reserve 1reserve 0linkResource 0unlinkResource 1release 0release "},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.failing);
        failing = test.failing;
        bringUp();
        EXPECT_EQ(takeCalls(), test.calls);
        EXPECT_EQ(status.code, -1000 - (test.failing[0] - '0'));
        status.clear();
        EXPECT_EQ(runtime->getState(status), -1);
        runtime->finalizeRuntime(status);
        EXPECT_EQ(runtime->getState(status), 1);
        EXPECT_EQ(status.code, 0);
        takeCalls();
    }
}

TEST_F(Runtime, tearsDownEverythingAndKeepsTheFirstError)
{
    bringUp();
    takeCalls();
    failing = "1unlinkResource";
    runtime->finalizeRuntime(status);
    EXPECT_EQ(takeCalls(),
              "1cancel 0cancel 1unlinkResource 0unlinkResource 1release 0release 1unlink 0unlink ");
    EXPECT_EQ(status.code, -1001);
}

TEST_F(Runtime, bringsUpOnlyWhatIsNew)
{
    bringUp();
    takeCalls();
    add(2);
    EXPECT_EQ(runtime->getState(status), 1);
    failing = "2linkResource";
    bringUp();
    EXPECT_EQ(takeCalls(), "2deploy 2link 2reserve 2linkResource 2unlinkResource 2release ");
    status.clear();
    runtime->control({tRecorder::first, 2}, nullptr, nullptr, status);
    EXPECT_EQ(takeCalls(), "0control2 ") << "the others are still up";
    runtime->control({tRecorder::first + 2, 2}, nullptr, nullptr, status);
    EXPECT_EQ(status.code, -88700);
}

TEST_F(Runtime, changesAndRemovesSupervisorsWhileItRuns)
{
    bringUp();
    takeCalls();
    changes->clear(status);
    settings.runtimePrimitiveID = tRecorder::first;
    changes->updateSpecification(settings, {}, 1, status);
    changes->removeSpecification(tRecorder::first + 1, {}, status);
    runtime->applyChangeList(changes, status);
    EXPECT_EQ(takeCalls(), "0deploy 1cancel 1unlinkResource 1release 1unlink 1deleted ");
    EXPECT_EQ(runtime->getState(status), 4);
    runtime->releaseHandle(tRecorder::first, status);
    EXPECT_EQ(runtime->getSupervisor(tRecorder::first, status), nullptr);
    EXPECT_EQ(status.code, 0);
}

TEST_F(Runtime, keepsNoSupervisorThatFailedToBegin)
{
    failing = "3deploy";
    add(3);
    EXPECT_EQ(takeCalls(), "3deploy 3deleted ");
    EXPECT_EQ(status.code, -1003);
    status.clear();
    add(3, "test::unknown");
    EXPECT_EQ(status.code, -50004);
}

TEST(SoftwareActions, keepTheFirstErrorAndEndTheWait)
{
    tStatus2 status, first, second, outcome;
    first.code = -200010;
    second.code = -200019;
    tSoftwareActionStream stream;
    stream.write(tSoftwareActionForIsDoneEvent(), status); // nobody has registered: dropped
    EXPECT_EQ(stream.waitUntilDone(5, outcome), 0u);
    EXPECT_EQ(outcome.code, -200474);

    stream.registerEvent(1, status);
    stream.write(tSoftwareActionForStatusEvent(first), status);
    stream.write(tSoftwareActionForStatusEvent(second), status);
    stream.write(tSoftwareActionForIsDoneEvent(), status);
    outcome.clear();
    EXPECT_EQ(stream.waitUntilDone(5, outcome), 1u);
    EXPECT_EQ(outcome.code, -200010);

    stream.reset();
    outcome.clear();
    EXPECT_EQ(stream.waitUntilDone(0, outcome), 0u);
    EXPECT_EQ(outcome.code, -200474);
    EXPECT_EQ(status.code, 0);
}
