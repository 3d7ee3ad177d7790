// The first load of the module in a process, with one allocation failing.
#include "host/tModuleFile.h"
#include "platform/qvbrqp/tClassImplementation.h"
#include "tests/support/allocationFailure.h"

#include <sys/wait.h>
#include <unistd.h>

namespace {
u32 allocations = 0;
bool isCopy = false;

// Every third allocation fails in a copy of the process. The process itself goes on to the next one.
bool failInCopy()
{
    if (isCopy || ++allocations % 3) return false;
    const pid_t copy = fork();
    if (copy == 0) return isCopy = true;
    int status = 0;
    waitpid(copy, &status, 0);
    if (status == 0) return false;
    std::fprintf(stderr, "allocation %u: process ended with %#x\n", allocations, status);
    std::_Exit(1);
}

std::size_t countClasses()
{
    return nSimulation::getClassNames().size();
}

// All classes or none, and none afterwards.
[[noreturn]] void loadModule()
{
    constexpr u32 kAgain = 15; // a whole load is most of the work: the next try follows some failures only
    const std::string path = tModuleFile::getPath();
    const std::size_t known = countClasses();
    nAllocations::isFailing = failInCopy;
    void* module = dlopen(path.c_str(), RTLD_NOW);
    nAllocations::isFailing = nullptr;
    EXPECT_NE(module, nullptr);
    const std::size_t loaded = countClasses();
    dlclose(module);
    EXPECT_EQ(countClasses(), known);

    if (!isCopy || allocations % kAgain == 0) {
        const tModuleFile again;
        const std::size_t all = countClasses();
        EXPECT_GT(all, known);
        EXPECT_TRUE(loaded == all || (isCopy && loaded == known)) << loaded << " classes of " << all;
    }
    EXPECT_TRUE(isCopy || allocations > kAgain) << "nothing has failed";
    std::_Exit(testing::Test::HasFailure());
}
}

TEST(LoadWithoutMemory, KnowsAllClassesOrNone)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(loadModule(), testing::ExitedWithCode(0), "");
}
