// Settings that change while the analog trigger is reserved.
#include "includes/qvhavr/tSingularReserver.h"
#include "source/qvtarvp/dravik/tDravikAnalogTriggerPrimitive.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/dravik/settings.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tTask.h"

using enum nQVDOSK100::tActionCode;

// Changes an analog trigger's settings after the task is deployed, then checks that commit and arm
// write the newer ones to the board, that ending the task clears the armed bit, and that two
// values can be read back from the primitive itself.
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
    settings.settingsValue = 11;
    settings.coupledAC = 1;
    task.update(settings);

    task.control({{trigger, kCommit}, {trigger, kArm}});
    // Only the low four bits are compared: 8 for armed and 2 for the window mode make 0xA.
    EXPECT_EQ(getTrigger(), kArmed | kInsideWindow);
    task.end();
    EXPECT_FALSE(getTrigger() & kArmed);
    EXPECT_EQ(task.status.code, 0);

    // What is of no use to the chip stays with the primitive.
    tSingularReserver<nQVUJP100::tDravikAnalogTriggerPrimitive> primitive;
    // The task has ended by now, so the test can reserve the primitive itself; it gives it back at
    // the end.
    primitive.reserve(settings.identifier, nullptr, task.status);
    ASSERT_TRUE(primitive);
    EXPECT_EQ(primitive->getConfiguration().value5, 11u);
    EXPECT_EQ(primitive->getConfiguration().value6, 1u);
    primitive.release(task.status);
}
