// One allocation fails: the board has the calibration before or the new one, and the next calibration works.
#include "source/qvsekpr/taskFacades/tCalibrationTaskFacade.h"
#include "tests/calibrationProcedures/tProcedureBench.h"
#include "tests/support/allocationFailure.h"

namespace {
TEST(CalibrationWithoutMemory, StoresAllOrNothing)
{
    tProcedureBench bench;
    tUndisturbed::untilFailure = &nAllocations::untilFailure;
    double result = 1;
    const u64 attempts = failEachAllocation([&](auto&& failing) {
        const tMemory::tSections before = tMemory::chip;
        const auto begin = bench.now();
        bench.measure({0.0, ++result});
        failing([&] { bench.calibrateExternally(bench.kCommit); });
        if (const i32 code = bench.takeCode()) {
            EXPECT_EQ(code, -50352);
            EXPECT_TRUE(tMemory::holds(tMemory::chip, before));
            bench.manager->closeSession(bench.kCancel, bench.handle, bench.status);
            bench.expectClean();
        } else {
            EXPECT_EQ(bench.getResult(kExternalCalibrationSection), 1 + 2 * result);
            EXPECT_GT(bench.getTime(bench.kExternal), begin);
            EXPECT_EQ(bench.getTemperature(bench.kExternal), 25);
        }
        EXPECT_TRUE(tMemory::holds(tMemory::cache, tMemory::chip));
        bench.expectDisconnected();
        bench.expectClean();
    });
    tUndisturbed::untilFailure = nullptr;
    EXPECT_GT(attempts, 50u);
}

TEST(CalibrationWithoutMemory, KeepsThePassword)
{
    tProcedureBench bench;
    tUndisturbed::untilFailure = &nAllocations::untilFailure;
    const char16_t *password = u"", *next = u"abcd";
    failEachAllocation([&](auto&& failing) {
        failing([&] { bench.manager->changePassword(password, next, bench.status); });
        if (bench.takeCode() == 0) std::swap(password, next);
        bench.manager->openSession(password, bench.handle, bench.status);
        bench.manager->closeSession(bench.kCancel, bench.handle, bench.status);
        bench.expectClean();
    });
    tUndisturbed::untilFailure = nullptr;
}

TEST(CalibrationWithoutMemory, InitializesAManagerWhollyOrNot)
{
    tProcedureBench bench;
    failEachAllocation([&](auto&& failing) {
        failing([&] { bench.manager->initialize(&bench.device, bench.status); });
        const bool hasFailed = bench.takeCode() < 0;
        bench.manager->selfCalibrate(bench.status);
        EXPECT_EQ(bench.takeCode(), hasFailed ? -200445 : 0);
    });
}
}
