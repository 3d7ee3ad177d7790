// One allocation fails: the board has the calibration before or the new one, and the next calibration works.
#include "includes/qvjuv/tAttribute.h"
#include "source/qvsekpr/taskFacades/tCalibrationTaskFacade.h"
#include "tests/calibrationProcedures/tProcedureBench.h"
#include "tests/support/allocationFailure.h"
#include "tests/support/tDrivenBoard.h"

using namespace nQVBEVA100;

namespace {
// Repeats calibrations, password changes, the setup of a manager and the preparation of a task
// while allocations fail, and checks after each attempt that the state is usable. The callbacks of
// failEachAllocation hand just the work under test to failing and keep their checks outside. The
// first two tests also point tUndisturbed at the countdown, so that the storage and the supplier
// of the bench are spared. A failed calibration or preparation has to report -50352.
TEST(CalibrationWithoutMemory, StoresAllOrNothing)
{
    tProcedureBench bench;
    tUndisturbed::untilFailure = &nAllocations::untilFailure;
    double result = 1;
    const u64 attempts = failEachAllocation([&](auto&& failing) {
        const tMemory::tSections before = tMemory::chip;
        const auto begin = bench.now();
        // A new coefficient for each attempt makes the old and the new result differ: the first
        // attempt stores 1 + 2 * 2 = 5.
        bench.measure({0.0, ++result});
        failing([&] { bench.calibrateExternally(bench.kCommit); });
        if (const i32 code = bench.takeCode()) {
            EXPECT_EQ(code, -50352);
            EXPECT_TRUE(tMemory::holds(tMemory::chip, before));
            // The failed attempt may have left the session open; cancelling ends it before the
            // next one.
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
    // The pointer is static and would stay set for later tests.
    tUndisturbed::untilFailure = nullptr;
    // Guards against a loop that ends early and has tested almost nothing.
    EXPECT_GT(attempts, 50u);
}

TEST(CalibrationWithoutMemory, KeepsThePassword)
{
    tProcedureBench bench;
    tUndisturbed::untilFailure = &nAllocations::untilFailure;
    const char16_t *password = u"", *next = u"abcd";
    failEachAllocation([&](auto&& failing) {
        failing([&] { bench.manager->changePassword(password, next, bench.status); });
        // The passwords change places only after success, so openSession below must accept the old
        // one after a failure and the new one after a success.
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
        // The bench has initialized this manager already. If a repetition fails, the manager must
        // not go on with its earlier setup, and selfCalibrate has to report -200445.
        failing([&] { bench.manager->initialize(&bench.device, bench.status); });
        const bool hasFailed = bench.takeCode() < 0;
        bench.manager->selfCalibrate(bench.status);
        EXPECT_EQ(bench.takeCode(), hasFailed ? -200445 : 0);
    });
}

struct tMeasuring : nQVSEKPR4UJR100::tAITaskFacade {
    explicit tMeasuring(tStatus2& status) { createTask({}, status); }
    template <class T> T getWish(i32 id, tStatus2& status) // of the timing
    {
        std::vector<iAttribute*> found;
        nQVWOLT100::getTimingAttributePtrList(task, {}, id, found, status);
        auto* const typed = castToAttributeChecked<tAttribute<T>>(found.at(0), status);
        return typed && typed->isSetByUser() ? typed->getUserDesiredValue() : T{};
    }
    using tAITaskFacade::attribute4644;
};

TEST(CalibrationWithoutMemory, PreparesATaskAtTheSecondTry)
{
    const tDrivenBoard board(kModelQ318);
    tStatus2 status;
    tCalibrationContext context;
    context.setAttribute(4644, toValue(7.0, status), status);
    context.setAttribute(kSampleRate, toValue(500.0, status), status);
    context.setAttribute(kTimebaseRate, toValue(1e6, status), status);
    context.setAttribute(kTimebaseSource, toValue(tWString(u"/Dev1/PFI3"), status), status);

    // The work runs again on the same facade, so remains of the failed try must not get in its
    // way.
    const auto tryTwice = [&](auto&& failing, auto&& work) {
        failing(work);
        if (status.code < 0) {
            EXPECT_EQ(status.code, -50352);
            status.clear();
            work();
        }
        EXPECT_EQ(status.code, 0);
    };
    // Made out here so that its own allocation is not among those that fail.
    const tWString channel(u"Dev1/ai0");
    failEachAllocation([&](auto&& failing) {
        tMeasuring facade(status);
        tryTwice(failing, [&] { facade.createChannels(channel, 0, status); });
    });
    failEachAllocation([&](auto&& failing) {
        tMeasuring facade(status);
        // The channels are made outside failing, because here configure is under test.
        facade.createChannels(channel, 0, status);
        tryTwice(failing, [&] { facade.configure(context, status); });
        EXPECT_EQ(facade.attribute4644, 7.0);
        EXPECT_EQ(facade.getWish<double>(kSampleRate, status), 500.0);
        EXPECT_EQ(facade.getWish<tWString>(kTimebaseSource, status), tWString(u"/Dev1/PFI3"));
    });
}
}
