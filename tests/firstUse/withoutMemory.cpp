// The first build of a board in a process, the first task of each kind and the first calibration, with one
// allocation failing. What a process does once, such as opening a lock for everybody, can go wrong only here,
// so each attempt has a process of its own. That takes time: some allocations stand for all.
#include "includes/qvhavr/createAs.h"
#include "platform/qvbevfp/attributeIDs.h"
#include "platform/qvbevfp/calibration.h"
#include "tests/support/allocationFailure.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

#include <sys/wait.h>
#include <unistd.h>

using namespace nQVBEVA100;

namespace {
constexpr u32 kScans = 10;
constexpr double kVolts = 1.5;

// What the attempts need for themselves is there before memory runs out.
const tWString kInput = u"Dev1/ai0", kOutput = u"Dev1/ao0", kLines = u"Dev1/port0/line0:3",
               kFrequency = u"Dev1/freqout";
const std::vector<double> kWaveform(kScans, kVolts);

// Each of these answers its first error.
i32 setClock(tUserTask& task)
{
    // Each step runs only while the code is not negative, so the first error is what the caller
    // gets. Warnings are positive and let the chain go on.
    i32 code = task.setTiming(kSampleTimingType, kSampleClock);
    if (code >= 0) code = task.setTiming(kAcquisitionType, kFinite);
    if (code >= 0) code = task.setTiming(kSampleRate, 1000.0);
    return code < 0 ? code : task.setTiming(kSamplesPerChannel, u64{kScans});
}

// The level is applied to the simulated input before the task starts, so the last of the ten scans
// must show 1.5 V within 10 mV. Reading reports through the task's status rather than a return
// value, hence the separate check.
i32 runInput(tSimulatedBoard& board, tUserTask& task)
{
    double volts[kScans] = {};
    board.setInput(0, kVolts);
    i32 code = task.create(kInput, kAnalogInputChannel);
    if (code >= 0) code = setClock(task);
    if (code >= 0) code = task.start();
    if (code < 0) return code;
    task.task.readScaled(volts, kScans, 1000, task.status);
    if (task.status.code < 0) return task.status.code;
    EXPECT_NEAR(volts[kScans - 1], kVolts, 0.01);
    return task.stop();
}

// The waveform is written before the start and the output is looked at after the generation is
// done. The ten values are equal, so the output must rest at 1.5 V whatever scan was the last.
i32 runOutput(tSimulatedBoard& board, tUserTask& task)
{
    i32 code = task.create(kOutput, kAnalogOutputChannel);
    if (code >= 0) code = task.setChannel(kHighLimit, 10.0);
    if (code >= 0) code = task.setChannel(kLowLimit, -10.0);
    if (code >= 0) code = setClock(task);
    if (code >= 0) code = task.write(kWaveform);
    if (code >= 0) code = task.start();
    if (code >= 0) code = task.waitUntilDone();
    if (code < 0) return code;
    EXPECT_NEAR(board.getOutput(0), kVolts, 0.01);
    return task.stop();
}

i32 runLines(tSimulatedBoard& board, tUserTask& task)
{
    constexpr u8 kLevels = 5;
    const i32 code = task.create(kLines, kDigitalOutputChannel);
    if (code < 0) return code;
    task.task.write(&kLevels, 1, 1000, task.status);
    if (task.status.code < 0) return task.status.code;
    EXPECT_EQ(board.getLines() & 0xF, kLevels);
    return task.stop();
}

// Nothing is measured here: starting and stopping without an error is the whole expectation.
i32 runFrequency(tSimulatedBoard&, tUserTask& task)
{
    i32 code = task.create(kFrequency, kFrequencyOutputChannel);
    if (code >= 0) code = task.start();
    return code < 0 ? code : task.stop();
}

// It has the signature of the other kinds so that it fits into the same table, but needs neither
// the board nor the task. The driver proxy is declared before the manager, which is given its
// address, so it outlives the manager.
i32 calibrate(tSimulatedBoard&, tUserTask&)
{
    constexpr char kManager[] = "nQVUJR100::tPelraCalCalibrationManager";
    tStatus2 status;
    nQVDOSK120::tDriverProxy driver(kDevice, status);
    const auto manager = createAs<nQVSEK110::iCalibrationManager>(kManager, status);
    // The self-calibration below uses the manager without a check of its own. It relies on a
    // failed creation having left an error in the status.
    if (manager) manager->initialize(&driver, status);
    if (status.code >= 0) manager->selfCalibrate(status);
    return status.code;
}

// Ends the process: 0 as it should be, kDone when the work needed no more allocations, 1 after a failure.
constexpr int kDone = 2;

// Runs the work twice: first with the given allocation failing, then with memory available. The
// second run shows whether the failure left something behind that spoils the process. The result
// leaves as an exit code, as the caller is another process.
template <class Work> [[noreturn]] void attempt(u64 allocation, Work&& work)
{
    // The task is built before the failure is armed, so its own construction is not among the
    // counted allocations.
    auto task = std::make_unique<tUserTask>();
    nAllocations::untilFailure = allocation;
    const i32 code = work(*task);
    // The counter stands at 0 once the failure has happened; anything else means that the work
    // ended first. The exchange also disarms it, so the second run is not disturbed.
    const bool hasFailed = std::exchange(nAllocations::untilFailure, 0) == 0;
    // An error is accepted only if an allocation did fail. Success is accepted in both cases,
    // since the code may get by without that memory. A warning fails the test.
    EXPECT_TRUE(code == 0 || (hasFailed && code < 0)) << code;
    // A new task, because the first one may be half made. What is meant to survive into the second
    // run is the state of the process.
    task = std::make_unique<tUserTask>();
    EXPECT_EQ(work(*task), 0) << "for ever, after " << code;
    // The copy ends here without running destructors or exit handlers, so it does not carry on
    // with the test program that it was forked from.
    std::_Exit(testing::Test::HasFailure() ? 1 : hasFailed ? 0 : kDone);
}

// In a process that has not used the framework yet, and copies of it.
template <class Attempt> [[noreturn]] void failEach(u64 stride, Attempt&& attempt)
{
    // With a stride of 4 the failing allocations are 1, 5, 9 and so on, one copy for each. The
    // parent never runs the work itself, so the copies all begin from the same unused state.
    for (u64 allocation = 1;; allocation += stride) {
        const pid_t copy = fork();
        if (copy == 0) attempt(allocation);
        int status = 0;
        waitpid(copy, &status, 0);
        // The work got through before reaching this allocation, so larger numbers could not fail
        // either and the search ends well.
        if (WIFEXITED(status) && WEXITSTATUS(status) == kDone) std::_Exit(0);
        // A status of 0 means a normal exit with code 0. An end by a signal, such as a crash in
        // the error path, gives another value and is reported below with the number of the
        // allocation.
        if (status == 0) continue;
        std::fprintf(stderr, "allocation %lu: process ended with %#x\n", allocation, status);
        std::_Exit(1);
    }
}
}

TEST(FirstUseWithoutMemory, BuildsTheBoardAtTheNextTry)
{
    // In this style the test program is executed anew for the death test instead of only being
    // forked, so the framework has not been used in that process by an earlier test.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto attemptToLoad = [](u64 allocation) {
        using nQVDOSK120::tDriverBroker;
        const tDriverBroker::tClasses classes{"nQVUJR100::tDriver", "nQVUJR100::tDriverInitializer",
                                              "nQVUJR100::tDriverFinalizer", "nQVUJR100::tDriverClient"};
        // The stored device and the simulated board are set up in the copy but before the attempt
        // arms the failure. The count therefore covers just the work below.
        const tStoredDevice stored(kDevice);
        tSimulatedBoard board(kModelQ318, calibratedEEPROM(kModelQ318));
        nSimulation::addBoard({.key = 1, .productID = kModelQ318.productID, .model = &board});
        attempt(allocation, [&](tUserTask&) {
            tStatus2 status;
            // The work runs twice in a process, and the second load must build the board again
            // rather than find one that is there. The unload has a status of its own, so its
            // outcome does not become the result.
            dropped([&](tStatus2& scratch) { tDriverBroker::unloadDriver(kDevice, scratch); });
            tDriverBroker::loadDriver(kDevice, 1, classes, status);
            return status.code;
        });
    };
    EXPECT_EXIT(failEach(4, attemptToLoad), testing::ExitedWithCode(0), "");
}

TEST(FirstUseWithoutMemory, WorksAtTheNextTry)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The stride is the distance between tried allocations: 130 tries 1, 131, 261 and so on. A
    // smaller one finds more and costs a process for each further attempt.
    struct {
        const char* name;
        i32 (*run)(tSimulatedBoard&, tUserTask&);
        const tModel& model;
        u64 stride;
    } const kKinds[] = {
        {"analog input", runInput, kModelQ318, 130},  {"analog output", runOutput, kModelQ318, 130},
        {"digital lines", runLines, kModelQ318, 130}, {"frequency output", runFrequency, kModelQ318, 130},
        {"calibration", calibrate, kModelQ301, 450},
    };
    for (const auto& kind : kKinds) {
        SCOPED_TRACE(kind.name);
        // The bench is made anew in each copy and before the failure is armed, so building the
        // board is left out here; the test above covers that.
        const auto attemptOnBoard = [&](u64 allocation) {
            tDrivenBoard bench(kind.model);
            bench.board.logsWrites = bench.board.recordsOutputs = false;
            attempt(allocation, [&](tUserTask& task) { return kind.run(bench.board, task); });
        };
        // Each kind gets a death test of its own, and so a fresh process. What one kind has opened
        // or loaded cannot hide a first use from the next.
        EXPECT_EXIT(failEach(kind.stride, attemptOnBoard), testing::ExitedWithCode(0), "");
    }
}
