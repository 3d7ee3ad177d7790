// Power-up states are stored while others use the same EEPROM, or measure.
#include "tests/calibration/tSessionBench.h"
#include "tests/support/powerupStates.h"
#include "tests/support/tUserTask.h"

namespace {
using namespace nQVLUD000;

// Stores the states again and again, on a thread of its own.
class tPowerupUser {
public:
    ~tPowerupUser() { finish(); }
    void finish()
    {
        isDone = true;
        thread.join();
    }

    u32 stored = 0, refused = 0;
    tStatus2 failure; // another one

private:
    void run()
    {
        for (u32 value = 1; !isDone; ++value) {
            const tPowerupState states[] = {{1, 0, value}, {1, 0, ~value}, {1, 0, value}};
            tStatus2 status;
            usePowerupStates(
                status, [&](iProgPowerupPrim& primitive) { primitive.setPowerupStates(states, 3, status); });
            if (status.code == -50103)
                ++refused;
            else if (status.code < 0)
                failure = status;
            else
                ++stored;
            tSimulatedTime::wait(10 * tSimulatedTime::kMillisecond);
        }
    }

    bool isDone = false;
    nSimulation::tHostThread thread{[this] { run(); }};
};

struct BesidePowerupStates : testing::Test, tSessionBench {
    BesidePowerupStates() : tSessionBench(kModelQ318) {}
};

TEST_F(BesidePowerupStates, QuestionsAreAnswered)
{
    tPowerupUser user;
    std::u16string text;
    for (u32 i = 0; i < 50; ++i) {
        manager->getCalibrationText(text, status);
        wait(kMillisecond);
    }
    expectClean();
    user.finish();
    EXPECT_EQ(user.failure.code, 0) << user.failure.getLine();
    EXPECT_GT(user.stored, 0u);
}

// Whoever comes second is refused, and nothing of the first is lost.
TEST_F(BesidePowerupStates, TextsAreStored)
{
    tPowerupUser user;
    u32 stored = 0;
    for (u32 i = 0; i < 50; ++i) {
        wait(10 * kMillisecond);
        const std::u16string text(5, static_cast<char16_t>(u'a' + i % 26));
        manager->setCalibrationText(text, status);
        const i32 code = takeCode();
        EXPECT_TRUE(code == 0 || code == -50103) << code;
        if (code < 0) continue;
        ++stored;
        EXPECT_EQ((*eeprom)[757], text[0]);
    }
    user.finish();
    EXPECT_EQ(user.failure.code, 0) << user.failure.getLine();
    EXPECT_GT(user.stored, 0u);
    EXPECT_GT(user.refused, 0u);
    EXPECT_GT(stored, 0u);
    EXPECT_LT(stored, 50u);
    expectFree();
}

TEST_F(BesidePowerupStates, TasksMeasureRight)
{
    board.setInput(1, 2.5);
    board.faults.adcGainError = board.faults.adcOffset = board.faults.adcCubic = 0;
    tPowerupUser user;
    tUserTask task(u"Dev1/ai1", nQVBEVA100::kAnalogInputChannel);
    ASSERT_EQ(task.start(), 0) << task.report();
    while (user.stored < 3 && user.failure.code == 0) {
        const std::vector<double> values = task.read(1);
        ASSERT_EQ(task.status.code, 0) << task.report();
        ASSERT_NEAR(values[0], 2.5, 1e-2);
    }
    user.finish();
    EXPECT_EQ(user.failure.code, 0) << user.failure.getLine();
}
}
