// Channels that could not be made for want of memory leave nothing behind: the next try makes them.
#include "tests/experts/tConnectedAccessory.h"
#include "tests/support/allocationFailure.h"
#include "tests/support/tUserTask.h"

TEST(ExpertShortage, ChannelsAreMadeAtTheNextTry)
{
    tDrivenBoard bench(kModelQ318);
    bench.board.setInput(5, 1.25);
    bench.board.logsWrites = false;
    const tConnectedAccessory accessory(0x44A, 0); // with experts of its own
    const tWString channel(u"Dev1/ai5");
    failEachAllocation([&](auto&& failing) {
        tUserTask task;
        i32 code = 0;
        failing([&] { code = task.create(channel, nQVBEVA100::kAnalogInputChannel); });
        EXPECT_TRUE(code == 0 || code == -50352) << task.report();
        if (code < 0) {
            ASSERT_EQ(task.create(channel, nQVBEVA100::kAnalogInputChannel), 0) << task.report();
        }
        ASSERT_EQ(task.start(), 0) << task.report();
        EXPECT_NEAR(task.read(1).at(0), 1.25, 0.01) << task.report();
    });
}
