// Every step of building a board can fail. Whatever the driver has made by then goes with it.
#include "tests/driver/tDriverBench.h"
#include "tests/support/allocationFailure.h"

TEST(DriverFailures, leaveNothingOfTheBoard)
{
    tDriverBench bench(kModelQ325);
    ASSERT_EQ(bench.load(), 0);
    const tNames resources = bench.getResources();
    bench.unload();
    bench.expectNothingLeft();
    failEachAllocation([&](auto&& failing) {
        const i64 liveBefore = nAllocations::live;
        tStatus2 status;
        tDriverBroker::loadDriver(bench.guid, tDriverBench::kKey, kDriverAlone, status);
        i32 code = 0;
        failing([&] { code = bench.control(tDriver::kBuild); });
        EXPECT_EQ(code < 0 ? bench.control(tDriver::kBuild) : 0, 0) << "the next attempt";
        EXPECT_EQ(bench.getResources(), resources);
        bench.unload();
        bench.expectNothingLeft();
        EXPECT_EQ(nAllocations::live, liveBefore);
    });
}

TEST(DriverFailures, ofTheFirstStepsLeaveNothingEither)
{
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    bench.unload();
    bench.expectNothingLeft();
    failEachAllocation([&](auto&& failing) {
        const i64 liveBefore = nAllocations::live;
        i32 loaded = 0;
        failing([&] {
            tStatus2 status;
            tDriverBroker::loadDriver(bench.guid, tDriverBench::kKey, kDriverAlone, status);
            loaded = status.code;
        });
        EXPECT_EQ(bench.control(tDriver::kBuild), loaded < 0 ? -50300 : 0);
        bench.unload();
        bench.expectNothingLeft();
        EXPECT_EQ(nAllocations::live, liveBefore);
    });
}

TEST(DriverFailures, ofASuspensionAreOverWithIt)
{
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    const tNames resources = bench.getResources();
    failEachAllocation([&](auto&& failing) {
        failing([&] { bench.control(tDriver::kSuspend); });
        EXPECT_EQ(bench.control(tDriver::kResume), 0);
        EXPECT_EQ(bench.getResources(), resources);
    });
}
