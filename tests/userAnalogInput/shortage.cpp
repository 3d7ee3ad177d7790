// A verification that runs out of memory says so; the next one, with enough, gives a working task.
#include "tests/support/allocationFailure.h"
#include "tests/userAnalogInput/tInputTask.h"

// Runs each body through failEachAllocation and puts only the verification inside failing, so that
// setting up and checking stay outside it. The verification may succeed or answer -50352; any
// other code means that the shortage was taken for something else. Afterwards the same task has to
// prove itself, by measuring in the first test and by a second verification in the last.
TEST(AnalogInputShortage, LeavesAWorkingTask)
{
    constexpr u32 kScans = 40;
    tDrivenBoard bench(kModelQ318);
    bench.board.setInput(0, 1.0);
    bench.board.logsWrites = false;
    tInputTask task(u"Dev1/ai0");
    task.setClock(kFinite, 10000, kScans);
    const auto read = [&] {
        const std::vector<double> values = task.read(kScans);
        EXPECT_EQ(task.status.code, 0) << task.report();
        for (const double value : values) EXPECT_NEAR(value, 1.0, 1e-3);
        EXPECT_EQ(task.stop(), 0) << task.report();
    };
    struct tWay {
        i32 acquisition, mechanism;
    };
    constexpr tWay kWays[] = {{kFinite, kTransferByDMA},
                              {kFinite, kTransferByInterrupt},
                              {kHardwareTimedSinglePoint, kTransferByDMA}};
    for (const tWay& way : kWays) {
        SCOPED_TRACE(testing::Message() << way.acquisition << ' ' << way.mechanism);
        failEachAllocation([&](auto&& failing) {
            task.setClock(kFinite); // so that all settings change
            // None of the ways uses this mechanism, so the one set below is a change each time.
            task.setMechanism(kTransferImmediate);
            // Settles the task on a configuration that works, so that the verification under test
            // starts from a finished one.
            ASSERT_EQ(task.verify(), 0) << task.report();

            task.setClock(way.acquisition);
            task.setMechanism(way.mechanism);
            i32 code = 0;
            failing([&] { code = task.verify(); });
            EXPECT_TRUE(code == 0 || code == -50352) << task.report();
            // Nothing is set again after the shortage: start has to make up for whatever the
            // verification left undone.
            ASSERT_EQ(task.start(), 0) << task.report();
            read();
        });
    }
}

TEST(AnalogInputShortage, IsNoUnknownChannel)
{
    tDrivenBoard bench(kModelQ318);
    bench.board.logsWrites = false;
    failEachAllocation([&](auto&& failing) {
        tInputTask task(u"Dev1/ai0");
        task.expectGood(task.setChannel(kPhysicalChannel, tWString(u"Dev1/ai5")));
        i32 code = 0;
        failing([&] { code = task.verify(); });
        // The code for an input that does not exist, -200170, would blame the user's channel name
        // for a lack of memory.
        EXPECT_TRUE(code == 0 || code == -50352) << task.report();
    });
}

// The task chooses for one channel after the other.
TEST(AnalogInputShortage, LeavesChannelsThatAgree)
{
    tDrivenBoard bench(kModelQ318);
    bench.board.logsWrites = false;
    failEachAllocation([&](auto&& failing) {
        tInputTask task(u"Dev1/ai0:1");
        task.setClock(kFinite, 10000, 10);
        i32 code = 0;
        failing([&] { code = task.verify(); });
        EXPECT_TRUE(code == 0 || code == -50352) << task.report();
        // If the shortage struck between the two channels, a choice kept for only one of them
        // would make them disagree now.
        ASSERT_EQ(task.verifyAgain(), 0) << task.report();
    });
}
