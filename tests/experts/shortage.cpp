// Experts that could not be made for want of memory: they refuse work, and the next try makes them.
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/ai/tAIConversionLevelTimingExpert.h"
#include "tests/experts/tConnectedAccessory.h"
#include "tests/support/allocationFailure.h"
#include "tests/support/tKeepingTask.h"
#include "tests/support/tUserTask.h"

TEST(ExpertShortage, ChannelsAreMadeAtTheNextTry)
{
    tDrivenBoard bench(kModelQ318);
    bench.board.setInput(5, 1.25);
    bench.board.logsWrites = false;
    const tConnectedAccessory accessory(0x44A, 0); // with experts of its own
    const tWString channel(u"Dev1/ai5");
    failEachAllocation([&](auto&& failing) {
        tUserTask task;
        i32 code = 0;
        failing([&] { code = task.create(channel, nQVBEVA100::kAnalogInputChannel); });
        EXPECT_TRUE(code == 0 || code == -50352) << task.report();
        if (code < 0) {
            ASSERT_EQ(task.create(channel, nQVBEVA100::kAnalogInputChannel), 0) << task.report();
        }
        ASSERT_EQ(task.start(), 0) << task.report();
        EXPECT_NEAR(task.read(1).at(0), 1.25, 0.01) << task.report();
    });
}

TEST(ExpertShortage, HalfMadeTimingRefusesWork)
{
    tDrivenBoard bench(kModelQ318);
    tStatus2 status;
    const tDeviceCapabilityRecord* const record = findCapabilityRecord(kModelQ318.productID, status.code);
    const std::unique_ptr<nQVWEV220::iTerminalUtilities> terminals(
        nQVWEV220::tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, status));
    tKeepingTask<nQVUJR100::tAITimingControllerSettings> task;
    const nQVUJX100::tTimingSite site{&task, std::make_shared<tHolqObject>(), terminals.get(), kDevice,
                                      record};
    failEachAllocation([&](auto&& failing) {
        nQVUJX100::tAIConversionLevelTimingExpert expert;
        tStatus2 initialized, verified;
        failing(
            [&] { allocating(initialized.code, [&] { expert.initializeAnalogInput(site, initialized); }); });
        expert.verifySampleTiming({}, verified);
        if (!expert.getAttribute(5011, status)) {
            EXPECT_LT(verified.code, 0) << "without triggers";
        }
    });
}
