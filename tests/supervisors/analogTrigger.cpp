// The analog trigger of a task, on a board with its driver.
#include "platform/qvvoskp/iRuntime.h"
#include "platform/qvvoskp/tEnvironmentID.h"
#include "source/qvtarvr/dravik/settings.h"
#include "tests/analogInputTasks/tTaskBench.h"

using namespace nQVDOSK100;

TEST(AnalogTriggerTask, ArmsWhatItsSettingsSayAndDisarmsWhenCancelled)
{
    constexpr u32 kTriggerRegister = 0x17A, kInsideWindow = 2, kArmed = 1 << 3;
    tTaskBench bench;
    tStatus2& status = bench.status;
    struct tAccess : tAnalogInputTask {
        using tAnalogInputTask::add, tAnalogInputTask::control, tAnalogInputTask::runtime;
        using tAnalogInputTask::findSupervisor, tAnalogInputTask::tAnalogInputTask;
    } trigger(tTaskBench::kDevice, {.channels = {0}}, status);

    nQVUJR100::tAnalogTriggerSettings settings;
    settings.identifier = {tTaskBench::kDevice, nPrimitiveName::AnalogTrigger, 0};
    settings.triggerSource = 2;
    const u32 id = trigger.add(settings, "nQVUJR100::tBaseAnalogTriggerSupervisor", status);
    trigger.deploy(status);
    settings.triggerMode = 2; // inside the window
    trigger.findSupervisor<iPrimitiveSupervisor>(id, status)->deploy(settings, status);

    trigger.control(id, kCommit, status);
    trigger.control(id, kArm, status);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(bench.board.lastWrite(kTriggerRegister).value_or(0) & 0xF, kArmed | kInsideWindow);

    tStatus2 refused;
    trigger.control(id, kDisarm, refused);
    EXPECT_EQ(refused.code, -50256);
    EXPECT_EQ(refused.getLine(), 214u);

    trigger.runtime->finalizeRuntime(status);
    EXPECT_EQ(status.code, 0);
    EXPECT_FALSE(bench.board.lastWrite(kTriggerRegister).value_or(0) & kArmed);
    bench.expectFree();
}
