// Whatever allocation fails: the user learns it, and the next try works.
#include "tests/support/allocationFailure.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

TEST(FrequencyOutputWithoutMemory, TriesAgain)
{
    const tWString name(u"Dev1/freqout");
    tDrivenBoard bench(kModelQ318);
    // The first try runs while an allocation fails; code 0 means that it managed all the same.
    // Otherwise the code has to be the one for lack of memory, and the second try, outside
    // failing, must succeed on the same task.
    const auto tryTwice = [](auto&& failing, auto&& work) {
        i32 code = 0;
        failing([&] { code = work(); });
        if (code == 0) return;
        EXPECT_EQ(code, -50352);
        EXPECT_EQ(work(), 0);
    };
    failEachAllocation([&](auto&& failing) {
        tUserTask task;
        tryTwice(failing, [&] { return task.create(name, nQVBEVA100::kFrequencyOutputChannel); });
        EXPECT_EQ(task.start(), 0) << task.report();
    });
    // The channel exists already, so the failures fall on start alone.
    failEachAllocation([&](auto&& failing) {
        tUserTask task(name, nQVBEVA100::kFrequencyOutputChannel);
        tryTwice(failing, [&] { return task.start(); });
        EXPECT_EQ(task.getChannel<double>(nQVBEVA100::kFrequency, name), 1e7);
        EXPECT_EQ(task.stop(), 0) << task.report();
    });
}
