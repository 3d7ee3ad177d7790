// Digital supervisors and their settings when memory runs out.
#include "source/qvtarvr/dravik/tDravikLineFilterSettings.h"
#include "tests/support/allocationFailure.h"
#include "tests/support/tDigitalTask.h"

using namespace nQVUJR100;

namespace {
// Makes the allocations within one call fail in turn and checks that each failure comes back as a
// status code. The same object goes through all attempts, so it must stay usable after a failed
// one.
TEST(OutOfMemory, IsReportedWhenLinesAreReserved)
{
    tDrivenBoard bench(kModelQ325);
    tDigitalTask task;
    auto settings = tDigitalTask::describeLines(kClockedOutput);
    const u32 lines = task.add(settings, "nQVUJR100::tCDIOImmedDigSupervisor");
    task.runtime->initializeRuntime(task.status);
    auto& supervisor = task.find<iPrimitiveSupervisor>(lines);
    failEachAllocation([&](auto&& failing) {
        tStatus2 status;
        failing([&] { supervisor.reserveResource(status); });
        EXPECT_TRUE(status.code == 0 || status.code == -50352) << status.code;
        // Outside the failing call and after each attempt, successful or not, so that the next one
        // starts with nothing reserved.
        dropped([&](tStatus2& scratch) { supervisor.releaseResource(scratch); });
    });
    EXPECT_EQ(task.status.code, 0);
}

TEST(OutOfMemory, NamesTheListOfLineFilters)
{
    tDravikLineFilterSettings source, copy;
    source.requests.resize(3);
    tStatus2 status;
    failEachAllocation([&](auto&& failing) {
        tStatus2 outcome;
        failing([&] { copy.assignFrom(source, outcome); });
        // Keeps the last error, which the attempt that succeeds would otherwise replace with 0.
        if (outcome.code < 0) status = outcome;
    });
    EXPECT_EQ(status.code, -50352);
    EXPECT_EQ(status.getLine(), 161u);
    EXPECT_EQ(copy.requests.size(), 3u);
}
}
