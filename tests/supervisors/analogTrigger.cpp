// Settings that change while the analog trigger is reserved.
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/dravik/settings.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tTask.h"

using enum nQVDOSK100::tActionCode;

TEST(AnalogTriggerTask, CommitsTheNewestSettingsAndDisarmsWhenCancelled)
{
    constexpr u32 kTriggerRegister = 0x17A, kInsideWindow = 2, kArmed = 1 << 3;
    tDrivenBoard bench(kModelQ318);
    const auto getTrigger = [&] { return bench.board.lastWrite(kTriggerRegister).value_or(0) & 0xF; };
    tTask task;
    nQVUJR100::tAnalogTriggerSettings settings;
    settings.identifier = {kDevice, nPrimitiveName::AnalogTrigger, 0};
    settings.triggerSource = 2;
    const u32 trigger = task.add(settings, "nQVUJR100::tBaseAnalogTriggerSupervisor");
    task.deploy();
    settings.triggerMode = kInsideWindow;
    task.update(settings);

    task.control({{trigger, kCommit}, {trigger, kArm}});
    EXPECT_EQ(getTrigger(), kArmed | kInsideWindow);
    task.end();
    EXPECT_FALSE(getTrigger() & kArmed);
    EXPECT_EQ(task.status.code, 0);
}
