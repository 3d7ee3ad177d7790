// Every step of building a board can fail. Whatever the driver has made by then goes with it.
#include "platform/qvtwelp/iProgPowerupPrim.h"
#include "platform/qvvoskp/pools.h"
#include "tests/driver/tDriverBench.h"
#include "tests/support/allocationFailure.h"

#include <algorithm>

// The wrapper takes in the build alone; loading comes before it and is expected to work. A first
// undisturbed round supplies the resource names that every later round must reach again. It also
// means that anything kept after a first load is already part of the live count when the rounds
// begin.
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
        // A failed build must not spoil the driver: the same request, made again without a
        // failure, has to succeed. If the first attempt went through, there is nothing to repeat
        // and the expression is plainly 0.
        EXPECT_EQ(code < 0 ? bench.control(tDriver::kBuild) : 0, 0) << "the next attempt";
        EXPECT_EQ(bench.getResources(), resources);
        bench.unload();
        bench.expectNothingLeft();
        EXPECT_EQ(nAllocations::live, liveBefore);
    });
}

// Here the loading itself is hit, and the build that follows runs undisturbed.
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
            // The status lives inside the wrapped step and only its code is carried out, so
            // whatever it holds is given back before the live count is compared.
            tStatus2 status;
            tDriverBroker::loadDriver(bench.guid, tDriverBench::kKey, kDriverAlone, status);
            loaded = status.code;
        });
        // After a failed load there is no driver to ask, so the build answers -50300, the same
        // code as for a key without a board.
        EXPECT_EQ(bench.control(tDriver::kBuild), loaded < 0 ? -50300 : 0);
        bench.unload();
        bench.expectNothingLeft();
        EXPECT_EQ(nAllocations::live, liveBefore);
    });
}

TEST(DriverFailures, ofARebuildOrResumeAreMadeGoodByTheNext)
{
    tDriverBench bench(kModelQ325);
    ASSERT_EQ(bench.load(), 0);
    const tNames resources = bench.getResources();
    for (const u32 code : {u32{tDriver::kRebuild}, u32{tDriver::kResume}}) {
        SCOPED_TRACE(code);
        failEachAllocation([&](auto&& failing) {
            // A resume needs a suspended board to work on, so that case suspends first. The
            // rebuild case sends a request that does nothing, which keeps both cases in one loop.
            EXPECT_EQ(bench.control(code == tDriver::kResume ? tDriver::kSuspend : tDriver::kNothing), 0);
            i32 result = 0;
            failing([&] { result = bench.control(code); });
            if (result < 0) {
                // With the device tree hidden the second attempt fails too, now for a reason that
                // has nothing to do with memory. Two failures in a row must still leave nothing of
                // the board behind, and the tree has to be visible again before the attempt that
                // should succeed.
                nSimulation::hideDeviceTree(true);
                EXPECT_EQ(bench.control(code), -50352) << "again";
                nSimulation::hideDeviceTree(false);
                bench.expectNothingLeft();
            }
            {
                // Two callers now ask for the same build. After a failure the board counts as not
                // available, so reserving routes gets -200324, as it does on a suspended board.
                // After a success that check is skipped. The inner braces end the thread object's
                // life before the results are examined.
                const nSimulation::tHostThread other([&] { // comes during the build
                    EXPECT_TRUE(result == 0 || bench.control(tDriver::kReserveRoutes) == -200324);
                    bench.control(code);
                });
                EXPECT_EQ(bench.control(code), 0);
            }
            EXPECT_EQ(bench.getResources(), resources);
            EXPECT_EQ(bench.control(tDriver::kReserveRoutes), 0) << "the routing library knows the board";
            // Given back so that the next round finds the routes unreserved.
            EXPECT_EQ(bench.control(tDriver::kReleaseRoutes), 0);
        });
    }
}

TEST(DriverFailures, ofASuspensionAreOverWithIt)
{
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    const tNames resources = bench.getResources();
    failEachAllocation([&](auto&& failing) {
        // The answer is ignored on purpose: whether the board was suspended or the attempt broke
        // off, a resume must succeed and bring back the same resources. Resuming a board that is
        // not suspended also answers 0.
        failing([&] { bench.control(tDriver::kSuspend); });
        EXPECT_EQ(bench.control(tDriver::kResume), 0);
        EXPECT_EQ(bench.getResources(), resources);
    });
}

// Outputs that drive since the power came on go on driving, whatever the driver has to try.
TEST(DriverFailures, neverLetTheLinesGo)
{
    using namespace nQVLUD000;
    constexpr u32 kLines = 0xFF;
    // Picks out 32-bit writes to the direction register that clear at least one of the eight low
    // bits. A value of 0xFE would be caught, since its bit 0 is clear; 0x1FF would pass, since all
    // eight are set.
    const auto letsLinesGo = [](const tSimulatedBoard::tWrite& write) {
        constexpr u32 kDirections = 0x28;
        return write.offset == kDirections && write.bits == 32 && (write.value & kLines) != kLines;
    };
    constexpr tPowerupState kAllDriven{.present = 1, .outputValues = 0x5A};
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    ASSERT_EQ(bench.reserve(kProgPowerupPrimName), 0);
    auto* lent = dynamic_cast<nQVDOSK120::iTypeSafeResource<iProgPowerupPrim*>*>(bench.reserved);
    ASSERT_TRUE(lent);
    // The power-up state is stored through a complete driver, which is then unloaded. Each round
    // below therefore starts a new driver on a board that already has its outputs set.
    lent->resource->setPowerupStates(&kAllDriven, 1, bench.status);
    EXPECT_EQ(bench.status.code, 0);
    bench.release(kProgPowerupPrimName);
    bench.unload();

    failEachAllocation([&](auto&& failing) {
        tStatus2 status;
        tDriverBroker::loadDriver(bench.guid, tDriverBench::kKey, kDriverAlone, status);
        // Cleared once per round, before the first attempt, so the check below covers the writes
        // of the failed build, its cleaning up and the second build together.
        bench.board.clearWrites();
        i32 code = 0;
        failing([&] { code = bench.control(tDriver::kBuild); });
        EXPECT_EQ(code < 0 ? bench.control(tDriver::kBuild) : 0, 0);
        EXPECT_TRUE(std::ranges::none_of(bench.board.writes, letsLinesGo));
        // Directions alone would not show a changed level, so the lines themselves must still read
        // 0x5A.
        EXPECT_EQ(bench.board.getLines() & kLines, kAllDriven.outputValues);
        bench.unload();
    });
}
