// Clocked digital tasks, from the settings of their parts to the lines and back.
#include "tests/support/tClockedTask.h"

#include <optional>

using namespace nQVUJR100;

namespace {
// Runs clocked input and output tasks against a simulated board, for both directions and three
// ways of moving samples. A normal run commits and starts the task, then starts the line clock,
// moves the samples, waits for the end and stops. The board collects what it puts out in
// lineOutputs, and output tests compare that with the samples written. Output by the caller is
// written once the clock runs, for the other ways before the start. The same board serves several
// tasks in turn, so what one leaves behind shows in the next.
struct tClockedBoard : tDrivenBoard {
    tClockedBoard() : tDrivenBoard(kModelQ325) { board.logsWrites = false; }

    // Empties lineOutputs before a new clock begins, so that what is found there later belongs to
    // this run alone. The bench never holds two clocks at once.
    void startClock()
    {
        board.lineOutputs.clear();
        clock.reset();
        clock.emplace(board);
    }
    std::vector<u32> getOutputs() const
    {
        std::vector<u32> levels;
        for (const auto& each : board.lineOutputs) levels.push_back(each.levels);
        return levels;
    }

private:
    // As a member of the derived struct it is destroyed before the board in the base, on which it
    // was made.
    std::optional<tLineClock> clock;
};

struct ClockedLinesTask : testing::TestWithParam<std::tuple<bool, tWay>> {
    const bool isOutput = std::get<0>(GetParam());
    const tWay way = std::get<1>(GetParam());
    tClockedBoard bench;
};
std::string getName(const testing::TestParamInfo<std::tuple<bool, tWay>>& info)
{
    // Indexed by the value of the way, so the order must follow the enum, and a new way needs a
    // name here or the index runs past the end. Output with the first way gives "OutputByDMA".
    constexpr const char* kWays[] = {"ByDMA", "AtInterruptTime", "ByCaller"};
    return std::string(std::get<0>(info.param) ? "Output" : "Input") + kWays[std::get<1>(info.param)];
}
// Two directions times three ways make six cases of each TEST_P.
INSTANTIATE_TEST_SUITE_P(Each, ClockedLinesTask,
                         testing::Combine(testing::Bool(),
                                          testing::Values(kByDMA, kAtInterruptTime, kByCaller)),
                         getName);

TEST_P(ClockedLinesTask, MovesEachSampleOnceAndTellsItsEnd)
{
    constexpr u32 kTotal = 5000; // more than the FIFO holds
    const std::vector<u32> samples = countUp(kTotal);
    tClockedTask task(way, isOutput, kTotal);
    // Two commits with two runs each move the samples four times through one task: stop must leave
    // it ready for another start, and uncommit for another commit.
    for (u32 commit = 0; commit < 2; ++commit) {
        task.commit();
        for (u32 run = 0; run < 2; ++run) {
            const bool isWrittenBefore = isOutput && way != kByCaller;
            if (isWrittenBefore) {
                EXPECT_EQ(task.write(samples), kTotal);
            }
            task.start();
            bench.startClock();
            if (isOutput && !isWrittenBefore) task.writeWithClock(samples);
            if (!isOutput) {
                // One comparison covers count, order and values: a lost, doubled or swapped sample
                // makes the vectors differ.
                EXPECT_EQ(task.read(kTotal), samples);
            }
            // Asked before stop, so that it is the last sample that ends the task and not the
            // stop.
            EXPECT_EQ(task.getActions().waitUntilDone(1000, task.status), 1u);
            if (isOutput) {
                EXPECT_EQ(bench.getOutputs(), samples);
            }
            task.stop();
            // Leaves the test at the first failed run, as the later ones would go on with the same
            // status.
            ASSERT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
        }
        task.uncommit();
    }
    task.end();
    EXPECT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
}

TEST_P(ClockedLinesTask, LeavesTheBoardToTheNextWhenItIsCancelled)
{
    const std::vector<u32> samples = countUp(2000);
    for (u32 run = 0; run < 2; ++run) {
        // A total of 0 sets no end, so the task is still running when end comes without a stop or
        // an uncommit.
        tClockedTask task(way, isOutput, 0);
        task.commit();
        if (isOutput && way != kByCaller) task.write(samples);
        task.start();
        bench.startClock();
        if (isOutput && way == kByCaller) task.write(samples);
        if (!isOutput) {
            EXPECT_EQ(task.read(2000), samples);
        }
        bench.wait(100 * kClockPeriod);
        task.end();
        EXPECT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();

        // Counted after the end. The clock goes on for another 100 periods, and a higher count
        // after them would mean that the board still puts out samples of a task that has gone.
        const std::size_t atEnd = bench.board.lineOutputs.size();
        EXPECT_EQ(atEnd > 0, isOutput);
        bench.wait(100 * kClockPeriod);
        EXPECT_EQ(bench.board.lineOutputs.size(), atEnd);
        EXPECT_FALSE(bench.board.isInterruptAsserted());
    }
}

// The framework does not send them so, but a task that does must not spoil the next one.
TEST_P(ClockedLinesTask, SurvivesStepsThatComeTwiceOrOutOfOrder)
{
    using tStep = void (tClockedTask::*)();
    constexpr tStep kCommits = &tClockedTask::commit, kStarts = &tClockedTask::start,
                    kUncommits = &tClockedTask::uncommit;
    // None of these orders calls end, and the second does not even uncommit, so the destructor of
    // the task has to clear up what is left.
    const std::vector<tStep> kOrders[] = {
        {kCommits, kCommits, kUncommits},          {kCommits, kCommits, kStarts},
        {kCommits, kStarts, kCommits, kUncommits}, {kCommits, kStarts, kUncommits},
        {kStarts, kCommits, kUncommits},           {kUncommits, kStarts, kUncommits},
    };
    constexpr u32 kTotal = 2000;
    const std::vector<u32> samples = countUp(kTotal);
    for (const auto& order : kOrders) {
        // The loop variable must stay a reference into the array: its address gives the index, 0
        // to 5, that is shown with a failure.
        SCOPED_TRACE(&order - kOrders);
        {
            // Lives in this block only, so that it is destroyed before the board is checked below.
            tClockedTask task(way, isOutput, kTotal);
            for (const tStep step : order) {
                (task.*step)();
                EXPECT_GE(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
            }
            bench.startClock();
            bench.wait(100 * kClockPeriod);
        }
        // Starting the clock anew also drops what the task put out while it lived; outputs found
        // after this come from something left running.
        bench.startClock();
        bench.wait(100 * kClockPeriod);
        EXPECT_TRUE(bench.getOutputs().empty()) << "it still drives its lines";
        EXPECT_FALSE(bench.board.isInterruptAsserted());

        // An ordinary run from commit to end on the same board, which must give exactly what it
        // would give on a fresh one.
        tClockedTask next(way, isOutput, kTotal);
        next.commit();
        if (isOutput && way != kByCaller) next.write(samples);
        next.start();
        bench.startClock();
        if (isOutput && way == kByCaller) next.writeWithClock(samples);
        if (!isOutput) {
            EXPECT_EQ(next.read(kTotal), samples);
        }
        EXPECT_EQ(next.getActions().waitUntilDone(1000, next.status), 1u);
        if (isOutput) {
            EXPECT_EQ(bench.getOutputs(), samples);
        }
        next.stop();
        next.uncommit();
        next.end();
        EXPECT_EQ(next.status.code, 0) << next.status.getFile() << ' ' << next.status.getLine();
    }
}

TEST(ClockedInputTask, TellsWhenTheSamplesOfEachReadWereTaken)
{
    const tSSTimeAbsolute interval(kClockPeriod * 1e-9);
    struct tTimes final : nQVPIRK100::iTimingSink {
        void setFirstSampleTime(const tSSTimeAbsolute& time, tStatus2&) override { times.push_back(time); }
        void setSampleInterval(const tSSTimeAbsolute& time, tStatus2&) override { interval = time; }
        std::vector<tSSTimeAbsolute> times;
        tSSTimeAbsolute interval;
    } sink;
    tClockedBoard bench;
    tClockedTask task(kByCaller, false, 0);
    task.commit();
    task.start();
    bench.startClock();
    task.read(10, &sink);
    task.read(20); // nobody asks, but time goes on
    task.read(0, &sink);
    task.read(10, &sink);
    ASSERT_EQ(sink.times.size(), 2u);
    // The read of no samples reports no time, which leaves two. Between their first samples lie 10
    // + 20 = 30 intervals, as the read without a sink counts too. The sum is stored in times[0],
    // which is not used again.
    EXPECT_EQ(sink.times[1], sink.times[0] += interval * 30);
    EXPECT_EQ(sink.interval, interval);

    nSimulation::tHostThread other([&] {
        bench.wait(tDrivenBoard::kMillisecond);
        dropped([&](tStatus2& scratch) {
            task.find<iPrimitiveSupervisor>(task.transfer).requestCancel(scratch);
        });
    });
    // The cancel from the other thread ends this read long before its 100,000 samples. It returns
    // the few that had come, and being cancelled is not an error.
    EXPECT_LT(task.read(100'000, nullptr, 0xFFFFFFFF).size(), 200u);
    EXPECT_EQ(task.status.code, 0);
}

TEST(ClockedTask, FindsWrongPartnersWhenItIsDeployed)
{
    tClockedBoard bench;
    tDigitalTask task;
    auto lines = tDigitalTask::describeLines(kClockedInput);
    tCDIInterruptTransferSettings settings;
    settings.identifier = tDigitalTask::getIdentifier(nPrimitiveName::CDIInterruptTransfer);
    // Both keys name a part that exists but is of the wrong kind, neither a buffer nor a FIFO.
    // Initializing accepts them; the mistake is reported on deployment.
    settings.bufferSupervisorKey = settings.fifoSupervisorKey =
        task.add(lines, "nQVUJR100::tCDIOImmedDigSupervisor");
    task.add(settings, "nQVUJR100::tBaseCDIInterruptTransferSupervisor");
    task.runtime->initializeRuntime(task.status);
    EXPECT_EQ(task.status.code, 0);
    task.runtime->deployRuntime(task.status);
    EXPECT_EQ(task.status.code, -89000);
}
}
