// Whatever allocation fails: the user learns it, and the next try works.
#include "tests/support/allocationFailure.h"
#include "tests/userAnalogOutput/tOutputBench.h"

using namespace nQVBEVA100;

namespace {
// Lets allocations fail inside a single call and checks that the task survives it. Each body
// passed to failEachAllocation makes a new task, wraps the call under test in failing, and then
// uses the task normally. tryTwice() demands the out-of-memory code from a failed try and success
// from the repetition.
struct OutputWithoutMemory : testing::Test {
    // Answers whether the first try failed.
    void tryTwice(auto&& failing, auto&& work)
    {
        i32 code = 0;
        failing([&] { code = work(); });
        // A call that went through must not be repeated, or the waveform would be written a second
        // time.
        if (code == 0) return;
        EXPECT_EQ(code, -50352);
        EXPECT_EQ(work(), 0);
    }
    tOutputBench bench{kModelQ318};
};

TEST_F(OutputWithoutMemory, TriesAgain)
{
    const tWString names(u"Dev1/ao0:1");
    failEachAllocation([&](auto&& failing) {
        tUserTask task;
        tryTwice(failing, [&] { return task.create(names, kAnalogOutputChannel); });
        EXPECT_EQ(task.verify(), 0) << task.report();
    });

    const std::vector<double> waveform = bench.makeSine(100, 2), scan{1.0, 2.0};
    failEachAllocation([&](auto&& failing) {
        const auto task = bench.makeClockedTask(2, kFinite, 1e5, 100);
        tryTwice(failing, [&] { return task->write(waveform); });
        // Drops what was put out before the start, so that the comparison covers this run alone.
        bench.board.outputs.clear();
        ASSERT_EQ(task->start(), 0) << task->report();
        EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
        bench.expectWaveform(waveform, 2, 100);
    });
    failEachAllocation([&](auto&& failing) {
        const auto task = bench.makeClockedTask(2, kFinite, 1e5, 100);
        ASSERT_EQ(task->write(waveform), 0) << task->report();
        // The result of start() is ignored because the run may fail or succeed here. What counts
        // is that waiting afterwards does not end in -200016.
        failing([&] { task->start(); });
        EXPECT_NE(task->waitUntilDone(100), -200016) << "nothing was missing";
    });
    failEachAllocation([&](auto&& failing) {
        const auto task = bench.makeTask(2);
        tryTwice(failing, [&] { return task->write(scan); });
        EXPECT_NEAR(bench.board.getOutput(1), 2.0, bench.tolerance);
    });
}
}
