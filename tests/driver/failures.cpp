// Every step of building a board can fail. Whatever the driver has made by then goes with it.
#include "tests/driver/tDriverBench.h"

#include <cstdlib>
#include <new>

// Counts down to an allocation that fails, once; negative: never.
static i64 allocationsUntilFailure = -1;

static void* allocateOrFail(std::size_t size)
{
    if (allocationsUntilFailure >= 0 && allocationsUntilFailure-- == 0) throw std::bad_alloc();
    if (void* block = std::malloc(size ? size : 1)) return block;
    throw std::bad_alloc();
}
void* operator new(std::size_t size)
{
    return allocateOrFail(size);
}
void* operator new[](std::size_t size)
{
    return allocateOrFail(size);
}
void operator delete(void* block) noexcept
{
    std::free(block);
}
void operator delete[](void* block) noexcept
{
    std::free(block);
}
void operator delete(void* block, std::size_t) noexcept
{
    std::free(block);
}
void operator delete[](void* block, std::size_t) noexcept
{
    std::free(block);
}

namespace {
// Runs the step with its first, second, third ... allocation failing, until it needs no more.
template <class F> void failEachAllocation(F&& step)
{
    for (i64 number = 0;; ++number) {
        SCOPED_TRACE("allocation " + std::to_string(number));
        bool hasFailed = false;
        step([&](auto&& work) {
            allocationsUntilFailure = number;
            const i32 code = work();
            hasFailed = allocationsUntilFailure < 0;
            allocationsUntilFailure = -1;
            return code;
        });
        if (!hasFailed || testing::Test::HasFailure()) return;
    }
}
}

TEST(DriverFailures, leaveNothingOfTheBoard)
{
    tDriverBench bench(kModelQ325);
    ASSERT_EQ(bench.load(), 0);
    const tNames resources = bench.getResources();
    bench.unload();
    failEachAllocation([&](auto&& failing) {
        tStatus2 status;
        tDriverBroker::loadDriver(bench.guid, tDriverBench::kKey, kDriverAlone, status);
        const i32 code = failing([&] { return bench.control(tDriver::kBuild); });
        if (code >= 0) {
            EXPECT_EQ(bench.getResources(), resources) << "success, but incomplete";
        } else {
            EXPECT_EQ(code, -50352);
            EXPECT_EQ(bench.control(tDriver::kBuild), 0) << "the next attempt";
            EXPECT_EQ(bench.getResources(), resources);
        }
        bench.unload();
        bench.expectNothingLeft();
    });
}
