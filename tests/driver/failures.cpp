// Every step of building a board can fail. Whatever the driver has made by then goes with it.
#include "tests/driver/tDriverBench.h"

#include <cstdlib>
#include <new>

// Counts down to an allocation that fails, once; negative: never.
static i64 allocationsUntilFailure = -1;
static i64 liveBlocks = 0;

static void* allocate(std::size_t size)
{
    void* block = std::malloc(size);
    liveBlocks += block != nullptr;
    return block;
}
static void* allocateOrFail(std::size_t size)
{
    const bool fails = allocationsUntilFailure >= 0 && allocationsUntilFailure-- == 0;
    if (void* block = fails ? nullptr : allocate(size)) return block;
    throw std::bad_alloc();
}
static void release(void* block)
{
    liveBlocks -= block != nullptr;
    std::free(block);
}
// clang-format off
void* operator new(std::size_t size) { return allocateOrFail(size); }
void* operator new[](std::size_t size) { return allocateOrFail(size); }
void* operator new(std::size_t size, const std::nothrow_t&) noexcept { return allocate(size); }
void* operator new[](std::size_t size, const std::nothrow_t&) noexcept { return allocate(size); }
void operator delete(void* block) noexcept { release(block); }
void operator delete[](void* block) noexcept { release(block); }
void operator delete(void* block, std::size_t) noexcept { release(block); }
void operator delete[](void* block, std::size_t) noexcept { release(block); }
// clang-format on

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
    bench.expectNothingLeft();
    failEachAllocation([&](auto&& failing) {
        const i64 blocksBefore = liveBlocks;
        tStatus2 status;
        tDriverBroker::loadDriver(bench.guid, tDriverBench::kKey, kDriverAlone, status);
        const i32 code = failing([&] { return bench.control(tDriver::kBuild); });
        EXPECT_EQ(code < 0 ? bench.control(tDriver::kBuild) : 0, 0) << "the next attempt";
        EXPECT_EQ(bench.getResources(), resources);
        bench.unload();
        bench.expectNothingLeft();
        EXPECT_EQ(liveBlocks, blocksBefore);
    });
}

TEST(DriverFailures, ofTheFirstStepsLeaveNothingEither)
{
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    bench.unload();
    bench.expectNothingLeft();
    failEachAllocation([&](auto&& failing) {
        const i64 blocksBefore = liveBlocks;
        failing([&] {
            tStatus2 status;
            tDriverBroker::loadDriver(bench.guid, tDriverBench::kKey, kDriverAlone, status);
            return status.code;
        });
        bench.unload();
        bench.expectNothingLeft();
        EXPECT_EQ(liveBlocks, blocksBefore);
    });
}

TEST(DriverFailures, ofASuspensionAreOverWithIt)
{
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    const tNames resources = bench.getResources();
    failEachAllocation([&](auto&& failing) {
        failing([&] { return bench.control(tDriver::kSuspend); });
        EXPECT_EQ(bench.control(tDriver::kResume), 0);
        EXPECT_EQ(bench.getResources(), resources);
    });
}
