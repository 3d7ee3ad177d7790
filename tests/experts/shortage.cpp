// What could not be made for want of memory does no half work: channels are made at the next try, timing
// experts refuse to verify.
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/ai/tAIConversionLevelTimingExpert.h"
#include "source/qvtarvx/ao/tAOTimingExpert.h"
#include "tests/experts/tConnectedAccessory.h"
#include "tests/support/allocationFailure.h"
#include "tests/support/tKeepingTask.h"
#include "tests/support/tUserTask.h"

using namespace nQVUJX100;

// Lets allocations fail while channels or timing experts are being made, and checks what is left
// behind. failEachAllocation hands its body a wrapper, and only the work put inside that wrapper
// is meant to meet the shortage; the retry and the verification run outside it. One test repeats a
// failed creation and reads from the task, the other expects an expert that was made only in part
// to refuse verification.
TEST(ExpertShortage, ChannelsAreMadeAtTheNextTry)
{
    tDrivenBoard bench(kModelQ318);
    u32 conversions = 0;
    bench.board.setInput(5, [&](u64) { return ++conversions, 1.25; });
    bench.board.logsWrites = false;
    const tConnectedAccessory accessory(0x44A, 0); // with experts of its own
    const tWString channel(u"Dev1/ai5");
    failEachAllocation([&](auto&& failing) {
        tUserTask task(u"Dev1/ai6", nQVBEVA100::kAnalogInputChannel);
        i32 code = 0;
        failing([&] { code = task.create(channel, nQVBEVA100::kAnalogInputChannel); });
        EXPECT_TRUE(code == 0 || code == -50352) << task.report();
        if (code < 0) {
            ASSERT_EQ(task.create(channel, nQVBEVA100::kAnalogInputChannel), 0) << task.report();
        }
        ASSERT_EQ(task.start(), 0) << task.report();
        // Reset after the start, so that only the read is counted. A leftover ai5 from the failed
        // try would convert a second time.
        conversions = 0;
        // Index 1 is ai5, since ai6 was put into the task first.
        EXPECT_NEAR(task.read(1).at(1), 1.25, 0.01) << task.report();
        EXPECT_EQ(conversions, 1u) << "the channel of the first try is still there";
    });
}

TEST(ExpertShortage, TimingIsVerifiedOnlyWhenAllOfItWasMade)
{
    tDrivenBoard bench(kModelQ318);
    bench.board.logsWrites = false;
    tStatus2 status;
    tKeepingTask<nQVUJR100::tAITimingControllerSettings> task;
    const std::unique_ptr<nQVWEV220::iTerminalUtilities> terminals(
        nQVWEV220::tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, status));
    const tTimingSite site{&task, std::make_shared<tHolqObject>(), terminals.get(), kDevice,
                           findCapabilityRecord(kModelQ318.productID, status.code)};
    const auto expectRefusals = [&]<class Expert>(void (Expert::*initialize)(const tTimingSite&, tStatus2&),
                                                  auto&& verify) {
        failEachAllocation([&](auto&& failing) {
            Expert expert;
            // Two statuses, so that the refusal has to come from the expert itself and is not just
            // the error of its making carried on.
            tStatus2 making, verifying;
            failing([&] { allocating(making.code, [&] { (expert.*initialize)(site, making); }); });
            verify(expert, verifying);
            EXPECT_EQ(verifying.code, making.code < 0 ? -50004 : 0);
        });
    };
    expectRefusals(&tAIConversionLevelTimingExpert::initializeAnalogInput,
                   [](auto& expert, tStatus2& verifying) { expert.verifySampleTiming({}, verifying); });
    expectRefusals(&tAOTimingExpert::initializeAnalogOutput,
                   [](auto& expert, tStatus2& verifying) { expert.verifyTiming(0, verifying); });
}
