// What a channel makes of the user's wishes: its range and its inputs.
#include "tests/analogInputChannels/tDigitizerBench.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tOwnRecord.h"
#include "tests/support/tUserTask.h"

using namespace nQVBEVA100;

namespace {
// The tests give a digitizer or a whole task the name of an input and the wishes of a user, and
// check the channel that results. Here a bench is made for each model and keeps all its channels
// together, so the inputs must also get along with each other. Later tests look at attributes,
// lookup by name, the choice of a range, the input codes and the scaling.
TEST(AnalogInputChannel, IsMadeForEachInputOfEachModel)
{
    for (const tDeviceCapabilityRecord& record : getCapabilityRecords()) {
        tDigitizerBench bench(record.productID);
        SCOPED_TRACE(std::string(record.modelName));
        for (const auto& channels : {record.terminals->aiChannels, record.terminals->internalChannels,
                                     record.terminals->specialChannels})
            for (const tAIChannelCaps& input : channels)
                EXPECT_NE(bench.add(std::u16string(input.name)), nullptr) << bench.status.code;
    }
}

TEST(AnalogInputChannel, OffersWhatTheCalibrationOfItsBoardKnows)
{
    // Static, so that the addresses are constants and can stand in the constexpr table below.
    static constexpr u32 kFlags[] = {0, 1};
    static constexpr tSensorCalibrationCaps kSensors[] = {{0}, {1}};
    constexpr const char16_t *kInput = u"ai0", *kSensor = u"_cjtemp0";
    struct tCase {
        const u32* hasAttribute10748;
        const tSensorCalibrationCaps* sensors;
        const char16_t* input;
        bool offers10748, offers10760;
    };
    // A null pointer and a pointer to 0 both mean that the board lacks the feature. The last row
    // shows the difference between the two attributes: 10748 is offered on an ordinary input too,
    // 10760 only on the sensor.
    constexpr tCase kCases[] = {
        {nullptr, nullptr, kSensor, false, false},
        {&kFlags[0], &kSensors[0], kSensor, false, false},
        {&kFlags[1], &kSensors[1], kSensor, true, true},
        {&kFlags[1], &kSensors[1], kInput, true, false},
    };
    for (const tCase& row : kCases) {
        tOwnRecord record(0x70B8);
        record.calibration.hasAttribute10748 = row.hasAttribute10748;
        record.calibration.sensors = row.sensors;
        // A copy of the first input under the sensor's name. The record only points to it, so it
        // is declared before the bench and outlives it.
        tAIChannelCaps sensor = record.terminals.aiChannels[0];
        sensor.name = kSensor;
        record.terminals.specialChannels = {&sensor, 1};
        tDigitizerBench bench(record.board);
        tAIChannelExpert* const channel = bench.add(row.input);
        ASSERT_NE(channel, nullptr) << bench.status.code;
        EXPECT_EQ(channel->queryChannelAttributePtr(10748, bench.status) != nullptr, row.offers10748);
        EXPECT_EQ(channel->queryChannelAttributePtr(10760, bench.status) != nullptr, row.offers10760);
    }
}

TEST(AnalogInputChannel, IsFoundByNameWhateverItsCase)
{
    tDigitizerBench bench(0x70B8);
    // A channel ahead of the wanted one, so that a lookup that simply takes the first would fail.
    bench.add(u"ai0", u"Valve");
    tAIChannelExpert* const pump = bench.add(u"ai1", u"Pump");
    iCommittedAttributeChangeHandler& channels = *bench.digitizer;
    EXPECT_EQ(channels.getChannelAttribute(kMaximum, u"pUMP", bench.status),
              pump->queryChannelAttributePtr(kMaximum, bench.status));
    // Only the name given by the user counts: the input behind the pump finds nothing, and that is
    // not an error.
    EXPECT_EQ(channels.getChannelAttribute(kMaximum, u"ai1", bench.status), nullptr);
    EXPECT_EQ(bench.status.code, 0);
}

// The ranges are symmetric, so the larger magnitude decides: 0 to 4 V does not fit into 1 V and
// takes 5 V. An excess of 5e-9 of the limit is tolerated, one of 1e-4 is not. Limits that are
// equal or turned round get a code of their own.
TEST(AnalogInputChannel, TakesTheTightestRangeThatHoldsTheInterval)
{
    struct tCase {
        const char* name;
        const tModel& model;
        i32 lowID, highID;
        double low, high;
        i32 code;
        u32 line;
        double chosen;
    };
    constexpr const tModel &kSevenRanges = kModelQ318, &kFourRanges = kModelQ307;
    constexpr tCase kCases[] = {
        {"exact", kFourRanges, kMinimum, kMaximum, -0.2, 0.2, 0, 0, 0.2},
        {"between two", kFourRanges, kMinimum, kMaximum, -0.5, 0.5, 0, 0, 1},
        {"the same with more ranges", kSevenRanges, kMinimum, kMaximum, -0.5, 0.5, 0, 0, 0.5},
        {"one side", kFourRanges, kMinimum, kMaximum, 0, 4, 0, 0, 5},
        {"a hair too large", kFourRanges, kMinimum, kMaximum, 0, 10.00000005, 0, 0, 10},
        {"too large", kFourRanges, kMinimum, kMaximum, 0, 10.001, -200077, 250, 0},
        {"turned round", kFourRanges, kMinimum, kMaximum, 5, -5, -200082, 185, 0},
        {"empty", kFourRanges, kMinimum, kMaximum, 5, 5, -200082, 185, 0},
        {"a range", kFourRanges, kAIRangeLow, kAIRangeHigh, -0.7, 0.7, 0, 0, 1},
        {"a range beyond the last", kFourRanges, kAIRangeLow, kAIRangeHigh, -10, 11, -200077, 648, 0},
    };
    for (const tCase& row : kCases) {
        SCOPED_TRACE(row.name);
        tDrivenBoard board(row.model);
        tUserTask task(u"Dev1/ai0", kAnalogInputChannel);
        // Setting a limit succeeds even for impossible values; they are judged together in
        // verify(), as either limit alone may be fine.
        ASSERT_EQ(task.setChannel(row.lowID, row.low), 0);
        ASSERT_EQ(task.setChannel(row.highID, row.high), 0);
        EXPECT_EQ(task.verify(), row.code);
        EXPECT_EQ(task.status.getLine(), row.line);
        if (row.code == 0) {
            EXPECT_EQ(task.getChannel<double>(kAIRangeLow, u"Dev1/ai0"), -row.chosen);
            EXPECT_EQ(task.getChannel<double>(kAIRangeHigh, u"Dev1/ai0"), row.chosen);
            // After the choice the maximum reads back as the limit of the range, not as the wish:
            // 0.5 becomes 1 on the board with four ranges.
            EXPECT_EQ(task.getChannel<double>(kMaximum, u"Dev1/ai0"), row.chosen);
            continue;
        }
        // The refusal names the channel, and a better wish goes through.
        auto* const report = dynamic_cast<nQVKWAL100::tStatus2Description*>(task.status.getDescription());
        ASSERT_NE(report, nullptr);
        EXPECT_TRUE(report->findMatchingUsageType(0));
        // The same task is used again, so a refused verify() must leave nothing behind that blocks
        // the next one.
        EXPECT_EQ(task.setChannel(row.lowID, -1.0), 0);
        EXPECT_EQ(task.setChannel(row.highID, 1.0), 0);
        EXPECT_EQ(task.verify(), 0) << task.report();
    }
}

TEST(AnalogInputChannel, MeasuresAgainstWhatItsConfigurationSays)
{
    constexpr i32 kAsItIs = 0;
    struct tCase {
        const char16_t* input;
        i32 configuration;
        u32 positive, negative;
    };
    // A pair joins an input with the one 8 above it: 1 with 9, 17 with 25. Left as it is, ai1
    // measures as a pair, while ai9, whose partner would lie below it, measures against ground.
    constexpr tCase kCases[] = {
        {u"ai1", kAsItIs, 1, 9},
        {u"ai1", kReferenced, 1, kAIGround},
        {u"ai1", kNonReferenced, 1, kAISense},
        {u"ai17", kDifferentialPair, 17, 25},
        {u"ai9", kAsItIs, 9, kAIGround}, // the other half of a pair
        {u"_calref_vs_aignd", kAsItIs, kCalRef, kAIGround},
    };
    for (const tCase& row : kCases) {
        SCOPED_TRACE(testing::Message() << row.positive << ' ' << row.configuration);
        tDigitizerBench bench(kModelQ325.productID);
        tAIChannelExpert* const channel = bench.add(row.input);
        ASSERT_NE(channel, nullptr);
        // Zero stands for leaving the attribute unset, so those rows test the default of the
        // input.
        if (row.configuration) {
            EXPECT_EQ(bench.set(channel, kAITerminalConfiguration, row.configuration), 0);
        }
        const tAIInputCodes inputs = channel->terminal.computeOwnInputCodes(bench.status);
        EXPECT_EQ(inputs.positive, row.positive);
        EXPECT_EQ(inputs.negative, row.negative);
    }
}

TEST(AnalogInputChannel, ScalesSingleCodes)
{
    tDigitizerBench bench(0x70B8);
    tAIChannelExpert& channel = *bench.add(u"ai0");
    // Clears the status before each call, so that a code checked afterwards comes from the last
    // one.
    const auto scale = [&](double value, u32 direction, u32 clip) {
        bench.status.clear();
        return channel.scale(value, 0, direction, clip, nullptr, bench.status);
    };
    // The range is 10 V, so 16384 * 10 / 32768 gives 5.
    EXPECT_EQ(scale(16384, channel.kFromHardware, 0), 5.0);
    EXPECT_EQ(scale(-2.5, channel.kFromUser, 0), -8192);
    // Unclipped, 40000 would be about 12.2 V; clipping holds it at the limit.
    EXPECT_EQ(scale(40000, channel.kFromHardware, 1), 10.0);
    // Without clipping the value is still converted, -11 * 3276.8, and not rounded to a whole
    // code, but the status tells that it lies outside the range.
    EXPECT_EQ(scale(-11, channel.kFromUser, 0), -36044.8);
    EXPECT_EQ(bench.status.code, -200077);

    // Without a range the value stays as it is.
    ASSERT_EQ(bench.set(&channel, kMaximum, -10.0), 0);
    // The maximum of -10 is accepted when set and only shows when a range is needed, with the code
    // that empty and reversed intervals get. Both directions must return the value untouched along
    // with it.
    for (const u32 direction : {channel.kFromHardware, channel.kFromUser}) {
        EXPECT_EQ(scale(123, direction, 0), 123);
        EXPECT_EQ(bench.status.code, -200082);
    }
}
}
