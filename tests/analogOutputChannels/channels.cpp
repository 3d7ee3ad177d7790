// Output channels without a task around them.
#include "platform/qvbevfp/attributeIDs.h"
#include "platform/qvbevfp/tItemList.h"
#include "platform/qvkwalp/statusText.h"
#include "source/qvtarvx/ao/iAOCalibrationDataRetriever.h"
#include "source/qvtarvx/ao/tAOChannelExpert.h"
#include "source/qvtarvx/ao/tGroundDACReferenceCommittalStrategy.h"
#include "tests/support/modelOf.h"
#include "tests/support/tKeepingTask.h"
#include "tests/support/tSimulatedTime.h"

#include <gtest/gtest.h>

namespace {
using namespace nQVBEVA100;
using namespace nQVUJX100;

// Base for the board tests below. Error codes stay in the shared status until it is cleared, so
// one check after several calls covers all of them, and a test that provokes an error has to clear
// it before it goes on.
struct OutputChannels : testing::Test, tSimulatedTime {
    // The site keeps the addresses of the task and the board, so both have to outlive it and the
    // channels that are set up from it.
    tAOChannelSite makeSite(iTaskFacade& task, const tDeviceCapabilityRecord& board)
    {
        tAOChannelSite site;
        site.task = &task;
        site.board = &board;
        return site;
    }
    tStatus2 status;
};

TEST_F(OutputChannels, showOnlyWhatTheirBoardHas)
{
    for (const tDeviceCapabilityRecord& board : getCapabilityRecords()) {
        if (!board.ao) continue;
        SCOPED_TRACE(board.modelName);
        tKeepingTask<nQVUJR100::tAO_DACSettings> task;
        tAOChannelExpert channel;
        channel.initializeAnalogOutput(makeSite(task, board), u"ao0", 0, nullptr, nullptr, status);
        ASSERT_EQ(status.code, 0) << status.getFile();
        // With a single offset there is nothing to choose, so the three offset attributes are
        // expected only on boards that list two or more.
        const bool hasOffsets = board.ao->offsets.size() > 1;
        // An attribute counts as shown when the query gives a pointer. The last two ids have to
        // give null on every board with outputs.
        for (const auto& [attribute, isShown] : {std::pair<i32, bool>{kAORangeHigh, true},
                                                 {kOffsetSource, hasOffsets},
                                                 {kOffsetTerminal, hasOffsets},
                                                 {kOffsetValue, hasOffsets},
                                                 {10895, false}, // of USB boards
                                                 {12289, false}})
            EXPECT_EQ(channel.queryChannelAttributePtr(attribute, status) != nullptr, isShown) << attribute;
    }
}

TEST_F(OutputChannels, writeThroughMappedMemory)
{
    tKeepingTask<nQVUJR100::tAOMemoryMappedSettings> task;
    const tAOChannelSite site = makeSite(task, *findCapabilityRecord(0x70B8, status.code));
    tAOChannelExpert first, second;
    first.initializeAnalogOutput(site, u"ao0", 0, nullptr, nullptr, status);
    first.isMemoryMapped.setValue(nQVJUV200::kSetByUser, 1, status);
    // The second channel is handed the first one and takes over its setting: it reads 1 although
    // nobody set it there.
    second.initializeAnalogOutput(site, u"ao1", 1, nullptr, &first, status);
    EXPECT_EQ(second.isMemoryMapped.getCoercedValue(status), 1u);

    // The second round repeats verify and commit with nothing changed, and has to end with the
    // same settings and a terminal that still names their primitive.
    for (u32 round = 0; round < 2; ++round) {
        first.verify(status);
        first.commitSettings(kUpdateAtOnce, status);
        ASSERT_EQ(status.code, 0);
        ASSERT_TRUE(task.settings);
        EXPECT_EQ(task.settings->word2, 1u);
        EXPECT_EQ(first.getTerminal().getPrimitiveID(), task.settings->getRuntimePrimitiveID(status));
    }
    nQVJUV200::tItemList<tControlOperation> operations;
    first.addStopControlOperations(operations, status);
    EXPECT_EQ(operations.items.size(), 1u);

    // DMA contradicts the memory mapping set above. The error has to be cleared, because the steps
    // after it are checked through the same status.
    first.transferMechanism.setValue(nQVJUV200::kSetByUser, kTransferByDMA, status);
    first.verify(status);
    EXPECT_EQ(status.code, -200169);
    status.clear();
    // Without the mapping the commit also has to take back the settings it gave the task before,
    // so the task ends up holding none.
    first.isMemoryMapped.setValue(nQVJUV200::kSetByUser, 0, status);
    first.verify(status);
    first.commitSettings(kUpdateFromFIFO, status);
    EXPECT_EQ(status.code, 0);
    EXPECT_FALSE(task.settings);
}

// ------------------------------------------------------------------------------------------- both polarities

// Codes as many as the volts need, without an error of the board.
struct tIdealCalibration final : iAOCalibrationDataRetriever {
    QV_OBJECT(tIdealCalibration, iAOCalibrationDataRetriever)
    void initialize(const IholqObjectEZPtr&, const tDeviceCapabilityRecord*, tStatus2&) override {}
    void load(tStatus2&) override {}
    void getCoefficients(std::vector<double>& coefficients, u32, u32, tStatus2&) override
    {
        // Zero and one add no correction of their own, so the codes can be compared exactly with
        // the plain scaling.
        coefficients = {0.0, 1.0};
    }
    double getOffset(const tStatus2&) const override { return nominalOffset; }
    double getGain(const tStatus2&) const override { return nominalGain; }
};

// A board that no model is yet, with references of 5 and 10 V.
struct UnipolarOutputs : OutputChannels {
    // The board is a copy of a real record and gets its own capabilities here, so the shared
    // record stays as it is. Both this and the calibration have to be in place before the channel
    // is initialized from the site.
    UnipolarOutputs()
    {
        board.ao = &outputs;
        site = makeSite(task, board);
        site.calibration = &calibration;
        channel.initializeAnalogOutput(site, u"ao0", 0, nullptr, nullptr, status);
    }
    // Works only for ids that the channel shows and that hold a double, since the result of the
    // cast is used without a check. The same holds for get.
    void set(i32 id, double value)
    {
        auto* const attribute =
            castToAttribute<tAttribute<double>>(channel.queryChannelAttributePtr(id, status));
        attribute->setValue(nQVJUV200::kSetByUser, value, status);
    }
    double get(i32 id)
    {
        return castToAttribute<tAttribute<double>>(channel.queryChannelAttributePtr(id, status))
            ->getCoercedValue(status);
    }
    // The order matters: the output expression is built from what was verified and committed, and
    // toCode uses the expression left by the latest call.
    void verify()
    {
        channel.verify(status);
        channel.commitSettings(kUpdateAtOnce, status);
        channel.buildOutputExpression(1, 0, status);
    }
    // Sends the volts through the channel's own expression into a 16 bit code, so it needs a
    // verify() that has succeeded before.
    u32 toCode(double volts)
    {
        u32 changed = 0;
        u16 code = 0;
        channel.getOutputExpression(changed, status)->write(volts, reinterpret_cast<u8*>(&code), status);
        return code;
    }

    tDeviceCapabilityRecord board = *findCapabilityRecord(0x70B8, status.code);
    // Copies from the board's record, so it has to be declared after the board. The constructor
    // then points the board at this copy.
    tAOCaps outputs = [&] {
        tAOCaps caps = *board.ao;
        caps.isUnipolar = caps.isBipolar = 1;
        return caps;
    }();
    tKeepingTask<nQVUJR100::tAO_DACSettings> task;
    tIdealCalibration calibration;
    tAOChannelSite site;
    // Declared last and so destroyed first, while the task, the calibration and the board it was
    // set up with still exist.
    tAOChannelExpert channel;
};

TEST_F(UnipolarOutputs, areChosenWhereTheyHoldTheLimits)
{
    struct tRow {
        double lowLimit, highLimit;
        std::vector<std::pair<i32, double>> wishes; // they stay for the later rows
        bool isBipolar;
        double reference;
    };
    // All rows run on one channel, so a wish goes on working until a later row replaces it. In the
    // fifth row the limits -1 and 4 would fit 5 V, but the wish for 7 from the row before keeps
    // the reference at 10. In the last row the 10 V reference wished for just before is still
    // there, and -7 only makes the output bipolar.
    const tRow kRows[] = {
        {0, 4, {}, false, 5},
        {-1, 4, {}, true, 5},
        {0, 6, {}, false, 10},
        {0, 4, {{kAORangeHigh, 7}}, false, 10},
        {-1, 4, {}, true, 10},
        {-1, 4, {{kAORangeLow, 0}}, false, 10},
        {0, 4, {{kAORangeLow, -5}, {kAORangeHigh, 5}}, true, 5},
        {0, 4, {{kReferenceValue, 10}, {kAORangeLow, 0}}, false, 10},
        {0, 4, {{kAORangeLow, -7}}, true, 10},
    };
    for (const tRow& row : kRows) {
        SCOPED_TRACE(&row - kRows);
        set(kLowLimit, row.lowLimit);
        set(kHighLimit, row.highLimit);
        for (const auto& [id, value] : row.wishes) set(id, value);
        verify();
        ASSERT_EQ(status.code, 0) << nSimulation::toText(status);
        EXPECT_EQ(task.settings->bipolar, row.isBipolar);
        EXPECT_EQ(get(kReferenceValue), row.reference);
        EXPECT_EQ(get(kAORangeLow), row.isBipolar ? -row.reference : 0.0);
        // Half of the 65536 codes lie above zero when the output is bipolar. With a 5 V reference,
        // 2.5 V is code 32768 unipolar and 16384 bipolar; with 10 V it is 16384 and 8192.
        EXPECT_EQ(toCode(2.5), 2.5 * 65536 / (row.isBipolar ? 2 : 1) / row.reference);
    }
}

TEST_F(UnipolarOutputs, keepTheirScalingWhenTheBoardsFullScaleIsUnknown)
{
    set(kLowLimit, 0);
    set(kHighLimit, 4);
    verify();
    // The channel reaches these capabilities through the board, so the change takes effect after
    // it was initialized. The new limit of 8 then needs another reference than the 5 V found
    // before, and verifying fails.
    outputs.capsFullScale = 2;
    set(kHighLimit, 8);
    verify();
    EXPECT_EQ(status.code, -50003);
    status.clear();
    // The failed attempt must not replace the expression: 2.5 * 65536 / 5 is 32768, still the
    // scaling for 0 to 4 V.
    EXPECT_EQ(toCode(2.5), 32768u);
}

// ------------------------------------------------------------------------------------------ ground reference

struct tSwitchedTask final : iTaskFacade {
    QV_OBJECT(tSwitchedTask, iTaskFacade)
    u32 allocateRuntimeID(tStatus2&) override { return 1; }
    void releaseRuntimeID(u32, tStatus2&) override {}
    void add(const iPrimitiveSettings&, const std::string&, const tEnvironmentID&, tStatus2&) override {}
    void remove(u32, const tEnvironmentID&, tStatus2&) override {}
    void modify(const iPrimitiveSettings&, const tEnvironmentID&, u32, tStatus2&) override {}
    // Running and deployed are one switch here, so a test only moves isUp.
    u32 isRunning(tStatus2&) override { return isUp; }
    u32 isDeployed(tStatus2&) override { return isUp; }
    void control(const tControlOperation& operation, iControlParameterBlock*, iControlParameterBlock*,
                 tStatus2& status) override
    {
        // The code is noted even when the operation fails, so a test can tell a refused operation
        // from one that was not sent.
        status.code = failure;
        sent = operation.code;
    }
    u32 isUp = 0, sent = 0;
    i32 failure = 0;
};

TEST(GroundReference, switchesWhileTheTaskIsDeployed)
{
    constexpr u32 kOn = 257, kOff = 258;
    tSwitchedTask task;
    tGroundDACReferenceCommittalStrategy strategy;
    strategy.setUp(7, kOn, kOff, &task);
    strategy.setGroundReferenceEnabled(1);
    tAttribute<u32> isOn{304};
    isOn.committalStrategy = &strategy;
    // Clears the note first, so a zero in sent means that this one change sent nothing to the
    // board.
    const auto commit = [&](u32 isUp, u32 value) {
        tStatus2 status;
        task.isUp = isUp;
        task.sent = 0;
        isOn.setValue(nQVJUV200::kSetByUser, value, status);
        return status.code;
    };
    // While the task is down nothing can be sent, so a value passes only if it agrees with what is
    // known of the board. Before anything was sent, off passes and on is refused. After on was
    // sent, on passes and off is refused. While the task is up, only a change is sent, except that
    // the first off goes out because the state is not known yet.
    constexpr struct {
        u32 isUp, value;
        i32 code;
        u32 sent;
    } kSteps[] = {
        {0, 1, -200971, 0}, {0, 0, 0, 0},    {1, 0, 0, kOff},               // nobody knew what the board has
        {1, 0, 0, 0},       {1, 1, 0, kOn},  {1, 1, 0, 0},    {0, 1, 0, 0}, // the board keeps it
        {0, 0, -200971, 0}, {1, 0, 0, kOff},
    };
    for (const auto& step : kSteps) {
        SCOPED_TRACE(&step - kSteps);
        EXPECT_EQ(commit(step.isUp, step.value), step.code);
        EXPECT_EQ(task.sent, step.sent);
    }

    // A failed switch must not be remembered as done, or the next try with the same value would
    // send nothing.
    task.failure = -50400;
    EXPECT_EQ(commit(1, 1), -50400);
    task.failure = 0;
    EXPECT_EQ(commit(1, 1), 0);
    EXPECT_EQ(task.sent, kOn) << "the second try goes to the board";
    // Once the ground reference is disabled, on is refused, while off succeeds without an
    // operation, although on was the last thing sent.
    strategy.setGroundReferenceEnabled(0);
    EXPECT_EQ(commit(1, 1), -200669);
    EXPECT_EQ(commit(1, 0), 0);
    EXPECT_EQ(task.sent, 0u);
}
}
