// The first load of the module and of a board, with one allocation failing. What a process does once, such as
// opening a lock for everybody, can go wrong only there, so each attempt has a process of its own.
#include "host/tModuleFile.h"
#include "host/tSimulatedDevice.h"
#include "platform/qvbrqp/tClassImplementation.h"
#include "tests/support/allocationFailure.h"

#include <sys/wait.h>
#include <unistd.h>

namespace {
// Ends the process: 0 as it should be, kDone when the work needed no more allocations, 1 after a failure.
constexpr int kDone = 2;

template <class F> [[noreturn]] void judge(F&& attempt)
{
    const bool hasFailed = attempt();
    std::_Exit(testing::Test::HasFailure() ? 1 : hasFailed ? 0 : kDone);
}

template <class F> bool runFailing(u64 allocation, F&& work)
{
    nAllocations::untilFailure = allocation;
    work();
    return std::exchange(nAllocations::untilFailure, 0) == 0;
}

[[noreturn]] void loadModule(u64 failing)
{
    judge([&] {
        const std::string path = tModuleFile::getPath();
        const auto known = nSimulation::getClassNames().size();
        void* module = nullptr;
        const bool hasFailed = runFailing(failing, [&] { module = dlopen(path.c_str(), RTLD_NOW); });
        EXPECT_NE(module, nullptr);
        const auto loaded = nSimulation::getClassNames().size();
        dlclose(module);
        EXPECT_EQ(nSimulation::getClassNames().size(), known);
        const tModuleFile again;
        const auto all = nSimulation::getClassNames().size();
        EXPECT_GT(all, known);
        EXPECT_TRUE(loaded == all || (hasFailed && loaded == known)) << "all classes or none";
        return hasFailed;
    });
}

[[noreturn]] void loadBoard(u64 failing)
{
    judge([&] {
        using nQVDOSK120::tDriverBroker;
        constexpr tGUID kDevice{{1, 2, 3, 4}};
        const tDriverBroker::tClasses classes{"nQVUJR100::tDriver", "nQVUJR100::tDriverInitializer",
                                              "nQVUJR100::tDriverFinalizer", "nQVUJR100::tDriverClient"};
        const tStoredDevice stored(kDevice);
        tSimulatedBoard board(kModelQ318, calibratedEEPROM(kModelQ318));
        nSimulation::addBoard({.key = 1, .productID = kModelQ318.productID, .model = &board});
        tStatus2 status, unloading, again;
        const bool hasFailed =
            runFailing(failing, [&] { tDriverBroker::loadDriver(kDevice, 1, classes, status); });
        EXPECT_TRUE(hasFailed || status.code == 0);
        tDriverBroker::unloadDriver(kDevice, unloading);
        tDriverBroker::loadDriver(kDevice, 1, classes, again);
        EXPECT_EQ(again.code, 0) << "for ever, after " << status.code;
        return hasFailed;
    });
}

// In a process that has not used the framework yet, and copies of it.
void failEach(void (*attempt)(u64))
{
    for (u64 allocation = 1;; ++allocation) {
        const pid_t copy = fork();
        if (copy == 0) attempt(allocation);
        int status = 0;
        waitpid(copy, &status, 0);
        if (WIFEXITED(status) && WEXITSTATUS(status) == kDone) std::_Exit(0);
        if (status == 0) continue;
        std::fprintf(stderr, "allocation %lu: process ended with %#x\n", allocation, status);
        std::_Exit(1);
    }
}
}

TEST(LoadWithoutMemory, OfTheModule)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(failEach(loadModule), testing::ExitedWithCode(0), "");
}

TEST(LoadWithoutMemory, OfABoard)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const tModuleFile module;
    EXPECT_EXIT(failEach(loadBoard), testing::ExitedWithCode(0), "");
}
