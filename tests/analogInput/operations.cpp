// What the primitives answer outside a run: what they refuse, whether they can be used, when there are
// samples.
#include "tests/analogInput/tAnalogInputBench.h"

using namespace nQVUJP100;

namespace {
constexpr u32 kStatus = 0x104;

// Inheriting the bench lets the tests use its board, subsystem and status by their bare names.
// GoogleTest builds a new fixture for each test, so no state passes from one to the next.
struct AnalogInputOperations : testing::Test, tAnalogInputBench {};
}

TEST_F(AnalogInputOperations, ThoseOfOtherPrimitivesAreRefused)
{
    const tWaitTimeout forever;
    tBlockingWaiter blockingWaiter(device, ai.timingController, forever, status);
    // The two interrupt calls in the table go through the observer interfaces. The blocking
    // waiter's refusal is expected under the file of the immediate transfer, not under one of its
    // own.
    tBaseAITimingControllerPrimitive::iSampleEndObserver& waiter = blockingWaiter;
    tBaseAITimingControllerPrimitive::iSampleStartObserver& clockWaits = ai.wfnscPrimitive;
    const struct {
        const char* file;
        u32 line;
        std::function<void()> call;
    } kCases[] = {
        {"tBaseAI_ADCPrimitive", 139, [&] { ai.adc.start(status); }},
        {"tBaseAI_ADCPrimitive", 147, [&] { ai.adc.stop(status); }},
        {"tBaseAIDeviceFIFOPrimitive", 138, [&] { ai.deviceFIFO.start(status); }},
        {"tBaseAIDeviceFIFOPrimitive", 147, [&] { ai.deviceFIFO.stop(status); }},
        {"tBaseAIDeviceFIFOPrimitive", 407, [&] { ai.deviceFIFO.control(status); }},
        {"tBaseAIScanningFrontEndPrimitive", 63, [&] { ai.scanningFrontEnd.start(status); }},
        {"tBaseAIScanningFrontEndPrimitive", 68, [&] { ai.scanningFrontEnd.stop(status); }},
        {"tBaseAIScanningFrontEndPrimitive", 99, [&] { ai.scanningFrontEnd.control(status); }},
        {"tBaseAITimingControllerPrimitive", 534, [&] { ai.timingController.control(status); }},
        {"tBaseAI_DMATransferPrimitive", 122, [&] { ai.dmaTransfer.start(status); }},
        {"tBaseAI_DMATransferPrimitive", 130, [&] { ai.dmaTransfer.stop(status); }},
        {"tBaseAIInterruptTransferPrimitive", 155, [&] { ai.interruptTransfer.start(status); }},
        {"tBaseAIInterruptTransferPrimitive", 164, [&] { ai.interruptTransfer.stop(status); }},
        {"tBaseAIImmediateDMATransferPrimitive", 891, [&] { ai.immediateDMATransfer.start(status); }},
        {"tBaseAIImmediateDMATransferPrimitive", 974, [&] { ai.immediateDMATransfer.stop(status); }},
        {"tBaseAIImmediateTransferPrimitive", 1082, [&] { ai.immediateTransfer.start(status); }},
        {"tBaseAIImmediateTransferPrimitive", 326,
         [&] { waiter.onSecondaryInterrupt(ai.timingController, status); }},
        {"tBaseAI_WFNSCPrimitive", 121, [&] { ai.wfnscPrimitive.start(status); }},
        {"tBaseAI_WFNSCPrimitive", 130, [&] { ai.wfnscPrimitive.stop(status); }},
        {"tBaseAI_WFNSCPrimitive", 412,
         [&] { clockWaits.onSecondaryInterrupt(ai.timingController, status); }},
    };
    for (const auto& it : kCases) {
        SCOPED_TRACE(testing::Message() << it.file << ", " << it.line);
        // All cases expect the same code, so an error left by the last one would satisfy the check
        // even if this call refused nothing.
        status.clear();
        it.call();
        EXPECT_EQ(status.code, -50256);
        // File and line tell the refusals apart, since the code alone would not show which method
        // refused.
        EXPECT_EQ(status.getLine(), it.line);
        EXPECT_EQ(status.getFile(), std::string("source/qvtarvp/ai/") + it.file);
    }
}

TEST_F(AnalogInputOperations, PrimitivesCanBeUsedUnlessTheirConstructionFailed)
{
    // This status is separate from the bench's, so the failure made here does not stop the commit
    // and arm further down.
    tStatus2 failed;
    failed.code = -77777;
    const auto expectUsable = [](const tAISubsystem& subsystem, bool isUsable) {
        EXPECT_EQ(subsystem.isComplete(), isUsable);
        EXPECT_EQ(subsystem.scanningFrontEnd.isUsable(), isUsable);
        EXPECT_EQ(subsystem.adc.isUsable(), isUsable);
        EXPECT_EQ(subsystem.timingController.isUsable(), isUsable);
        EXPECT_EQ(subsystem.deviceFIFO.isUsable(), isUsable);
        EXPECT_EQ(subsystem.interruptTransfer.isUsable(), isUsable);
        EXPECT_EQ(subsystem.dmaTransfer.isUsable(), isUsable);
        EXPECT_EQ(subsystem.immediateDMATransfer.isUsable(), isUsable);
    };
    // Built on the same record and bus as the bench's own subsystem: only the failed status can
    // make the difference.
    expectUsable(tAISubsystem(*record.ai, bus, info, failed), false);
    configure(kImmediateTransfer, {1}, 1);
    expectUsable(ai, true);
    ai.commit(status);
    ai.arm(status);
    // Asked again while armed, because being usable depends on the construction and not on the
    // state of a run.
    expectUsable(ai, true);
    ai.disarm(status);
    ai.uncommit(status);
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogInputOperations, ConditionAndThresholdSayWhenTheFIFOHasSamples)
{
    // kEmpty works the other way round from the other two bits: samples are there when it is
    // clear.
    constexpr u32 kControl = 0x1AE, kHalfFull = 1 << 13, kFull = 1 << 14, kEmpty = 1 << 12;
    const struct {
        i32 condition;
        u32 threshold, code, answer;
        u32 without, with; // status bits
    } kCases[] = {
        {0, 0, 0, 0, kEmpty, 0},
        {1, 0, 3, 1, kEmpty, 0},
        {1, 4095, 1, 1, 0, kHalfFull},
        {2, 0, 2, 2, kEmpty, 0},
        {2, 8190, 2, 2, kHalfFull, kHalfFull | kFull},
        {5, 4095, 0, 0, kEmpty, 0}, // there is none
    };
    tBaseAIDeviceFIFOPrimitive& deviceFIFO = ai.deviceFIFO;
    // The threshold can change what a condition means. Condition 1 with threshold 0 gives code 3
    // and needs just a FIFO that is not empty; with 4095 it gives code 1 and waits for half full.
    // Condition 2 keeps code 2, but with 8190 a FIFO that is only half full does not count as
    // having samples.
    for (const auto& it : kCases) {
        SCOPED_TRACE(testing::Message() << it.condition << ", " << it.threshold);
        deviceFIFO.setDataCondition(it.condition, false, status);
        deviceFIFO.setThreshold(it.threshold, true, status);
        // The code sits in bits 6 and 7; the shift binds tighter than the mask. If nothing was
        // written, value_or(0) reads as code 0, which fails every case that expects another code.
        EXPECT_EQ(board.lastWrite(kControl).value_or(0) >> 6 & 3, it.code);
        EXPECT_EQ(deviceFIFO.getDataCondition(), it.answer);
        for (const bool isThere : {false, true}) {
            const u32 bits = isThere ? it.with : it.without;
            // Captures by copy, because the board keeps the function after this pass of the loop
            // and its local bits are gone.
            board.overrideRead(kStatus, 16, [=] { return bits; });
            EXPECT_EQ(deviceFIFO.isDataAvailable(status), isThere);
            // These two follow the raw status bits whatever condition is set. With condition 2 and
            // threshold 8190, half full is true while no data is available yet.
            EXPECT_EQ(deviceFIFO.isFIFOHalfFull(status), (bits & kHalfFull) != 0);
            EXPECT_EQ(deviceFIFO.isFIFOFull(status), (bits & kFull) != 0);
        }
    }
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogInputOperations, ATimingModeWithoutAStartKeepsThatOfTheLast)
{
    constexpr u32 kTrigger = 0x108, kScanNow = 4;
    configure(kNoTransfer, {1}, 1);
    ai.timingController.setTimingMode(kSoftwareTimed, status);
    // Mode 7 brings no start of its own. It is reported as the current mode, yet start must still
    // write the scan-now value that the software-timed mode chose before it.
    ai.timingController.setTimingMode(7, status);
    EXPECT_EQ(ai.timingController.getTiming().timingMode, 7);
    ai.timingController.start(status);
    EXPECT_EQ(board.lastWrite(kTrigger), kScanNow);
    EXPECT_EQ(status.code, 0);
}

TEST(ScanEntry, MissingValuesAreNone)
{
    const tScaledRange range{{-5, 0, kVolts}, {5, 0, kVolts}};
    tStatus2 status;
    EXPECT_EQ(tAIScanEntry::valueOrNone(&range, status).high.mantissa, 5);
    // The type has to be spelled out, as it cannot be deduced from nullptr.
    EXPECT_EQ(tAIScanEntry::valueOrNone<tScaledRange>(nullptr, status).high.mantissa, 0);
    // A failed status also gives the empty value, even though the pointer is good: 0 instead of 5.
    status.code = -77777;
    EXPECT_EQ(tAIScanEntry::valueOrNone(&range, status).high.mantissa, 0);
}
