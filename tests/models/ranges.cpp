/*
 * Checks arithmetic on scaled values and ranges, and the analog-input front-end logic that builds
 * on it. The first tests compare values and measure or sort ranges by how much of them an interval
 * fills. The next ones let the interval algorithm filter a table of ranges by rules and channel
 * properties, and the last ones look up gains, translate between codes and indices, and pick a
 * timing mode. Errors come back through a status argument beside the returned value.
 */
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvrlp/rangeComparisons.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"
#include "source/qvtarvrlp/tAIFrontEndIntervalConstraintAlgorithm.h"

#include <gtest/gtest.h>

namespace {
// The limit is a mantissa and the exponent a power of ten, so volts(200, -3) runs from -0.2 V to
// 0.2 V.
constexpr tScaledRange volts(i32 limit, i16 exponent = 0)
{
    return {{-limit, exponent, kVolts}, {limit, exponent, kVolts}};
}
// Expected lists below hold the addresses of these objects, so a test has to use these and not
// equal copies.
constexpr tScaledRange k10V = volts(10), k5V = volts(5), k1V = volts(1), k200mV = volts(200, -3);

TEST(ScaledValues, areEqualByValue)
{
    // The exponents may differ: 500 at -3 and 500000 at -6 are both 0.5 V. In millivolts 3000000 V
    // would be 3000000000, above the 2147483647 that an i32 holds, which is an error. Different
    // units are merely unequal and leave the status at 0.
    const struct {
        tScaledValue a, b;
        bool equal;
        i32 status;
    } cases[] = {
        {{500, -3, kVolts}, {500000, -6, kVolts}, true, 0},
        {{500, -3, kVolts}, {500, -6, kVolts}, false, 0},
        {{-10, 0, kVolts}, {-10000, -3, kVolts}, true, 0},
        {{1, 0, kVolts}, {1, 0, kAmperes}, false, 0},
        {{3000000, 0, kVolts}, {1, -3, kVolts}, false, -50150}, // leaves 32 bits
        {{7, 0, kVolts}, {5, -1, kVolts}, false, -50150},       // no steps of three
    };
    for (const auto& [a, b, equal, expected] : cases) {
        // Both orders are tried, since either operand may be the one with the larger exponent.
        for (bool swapped : {false, true}) {
            i32 status = 0;
            EXPECT_EQ(tScaledValue::equals(swapped ? b : a, swapped ? a : b, status), equal) << a.mantissa;
            EXPECT_EQ(status, expected) << a.mantissa;
        }
    }
}

TEST(Ranges, areCoveredByAnInterval)
{
    // The interval from -1 to 1 is 2 V wide, so it fills 2/20 = 0.1 of the 10 V range and 2/10 =
    // 0.2 of the 5 V range. A range that does not contain it, or has another unit, gives 0 without
    // an error.
    const struct {
        tScaledRange range;
        double fraction;
    } cases[] = {
        {k10V, 0.1}, {k5V, 0.2}, {k1V, 1.0}, {k200mV, 0.0}, {{{-1, 0, kAmperes}, {1, 0, kAmperes}}, 0.0}};
    i32 status = 0;
    for (const auto& [range, fraction] : cases)
        EXPECT_DOUBLE_EQ(rangeCoverageFraction(-1.0, 1.0, kVolts, range, status), fraction);
    EXPECT_EQ(status, 0);
    // Reversed limits also give 0, but with an error, so the status is what separates them from a
    // range that does not fit.
    EXPECT_EQ(rangeCoverageFraction(1.0, -1.0, kVolts, k10V, status), 0.0);
    EXPECT_EQ(status, -50150);

    EXPECT_TRUE(approxEqual(1.0, 1e-7, 1.00000005, 1e-3)); // the smaller tolerance counts
    // The values are 2e-7 apart, within 1e-3 but not within 1e-7.
    EXPECT_FALSE(approxEqual(1.0, 1e-7, 1.0000002, 1e-3));
}

TEST(Ranges, sortWithThoseFromZeroLast)
{
    const tScaledRange fromZero{{0, 0, kVolts}, {10, 0, kVolts}};
    std::vector<const tScaledRange*> ranges{&fromZero, &k1V, &k10V, &k200mV};
    // For 0 to 0.5 V the fractions are 0 for 200 mV, 0.5/20 = 0.025 for 10 V and 0.5/2 = 0.25 for
    // 1 V. The range from zero has 0.5/10 = 0.05 and would stand in the middle if the fraction
    // alone decided.
    sortRangesByCoverage(ranges, 0.0, 0.5, kVolts);
    EXPECT_EQ(ranges,
              (std::vector<const tScaledRange*>{&k200mV, &k10V, &k1V, &fromZero})); // 200 mV do not hold it
}

// The channel's properties are all different, so that each rule kind has one value that fits.
TEST(IntervalConstraints, removeOrKeepTheirTarget)
{
    // The results keep the order of this table, and the expected lists are written accordingly.
    const tRangeCode codes[] = {{&k10V, 0, 0}, {&k5V, 0, 0}, {&k1V, 0, 0}};
    const std::vector<const tScaledRange*> all{&k10V, &k5V, &k1V};
    const std::vector<const tScaledRange*> removed{&k10V, &k1V}, kept{&k5V};
    // Kinds 0 to 4 and 10 to 12 remove their target when the rule fits the channel, kinds 5 to 9
    // leave nothing but the target. Kind 3 with 11 and 3 fits positive input 11 and terminal
    // configuration 3, so 10 V and 1 V remain; with 2 as the configuration it does not fit and all
    // three stay. A keeping rule that does not fit removes nothing either.
    const struct {
        tIntervalRule rule;
        const std::vector<const tScaledRange*>& left;
    } cases[] = {
        {{0, &k5V, 11}, removed},    {{1, &k5V, 12}, removed}, {{2, &k5V, 3}, removed},
        {{3, &k5V, 11, 3}, removed}, {{3, &k5V, 11, 2}, all},  {{4, &k5V, 12, 3}, removed},
        {{5, &k5V, 11}, kept},       {{6, &k5V, 12}, kept},    {{7, &k5V, 3}, kept},
        {{8, &k5V, 11, 3}, kept},    {{9, &k5V, 12, 3}, kept}, {{9, &k5V, 11, 3}, all},
        {{10, &k5V, 8}, removed},    {{11, &k5V, 1}, removed}, {{12, &k5V, 7}, removed},
        {{5, &k5V, 12}, all},
    };
    for (const auto& [rule, left] : cases) {
        const tIntervalConstraintCaps caps{codes, {&rule, 1}};
        tAIFrontEndIntervalConstraintAlgorithm algorithm(&caps);
        algorithm.positiveInput = 11;
        algorithm.negativeInput = 12;
        algorithm.terminalConfiguration = 3;
        algorithm.usageType = 8;
        algorithm.bridgeConfiguration = 1;
        algorithm.externalChannel = 7;
        tStatus2 status;
        EXPECT_EQ(algorithm.evaluate(status), left) << "kind " << rule.kind;
        EXPECT_EQ(status.code, 0);
    }
}

TEST(IntervalConstraints, goOnAfterAnUnknownRule)
{
    const tRangeCode codes[] = {{&k10V, 0, 0}, {&k5V, 0, 0}};
    // Kind 13 lies just above the kinds tried before. It is reported, its target of 10 V stays,
    // and the second rule still removes 5 V.
    const tIntervalRule rules[] = {{13, &k10V, 0}, {2, &k5V, kAnyTerminalConfiguration}};
    const tIntervalConstraintCaps caps{codes, rules};
    tAIFrontEndIntervalConstraintAlgorithm algorithm(&caps);
    tStatus2 status;
    EXPECT_EQ(algorithm.evaluate(status), std::vector<const tScaledRange*>{&k10V});
    EXPECT_EQ(status.code, -50150);
    EXPECT_EQ(status.getLine(), 227u);
}

// A board that measures current on a resistor.
TEST(IntervalConstraints, leaveOneRangeToCurrentInputs)
{
    i32 code = 0;
    const tDeviceCapabilityRecord& record = *findCapabilityRecord(0x7281, code);
    tAIFrontEndIntervalConstraintAlgorithm algorithm(record.ai->timing->frontEnd->intervals);
    tStatus2 status;
    algorithm.setChannel(record.terminals->aiChannels[0]);
    ASSERT_EQ(algorithm.evaluate(status).size(), 1u);
    EXPECT_EQ(scaleByPowerOfTenExponent(algorithm.evaluate(status)[0]->high), 1.0);
    // With another negative input all four ranges are back, so evaluate starts from the full table
    // on each call and does not build on the last result.
    algorithm.negativeInput = 0;
    EXPECT_EQ(algorithm.evaluate(status).size(), 4u);
}

TEST(FrontEnd, knowsTheGainOfARange)
{
    i32 code = 0;
    const tAIFrontEndCaps& frontEnd = *findCapabilityRecord(0x70BD, code)->ai->timing->frontEnd;
    // The flag starts at 1 so that the 0 expected below has to come from the lookup.
    u16 gain = 0, flag = 1;
    tStatus2 status;
    // The address of k200mV cannot be in the board's table, so a range is found by its value.
    frontEnd.findRangeCodes(&k200mV, gain, flag, status);
    EXPECT_EQ(gain, 6u);
    EXPECT_EQ(flag, 0u);
    const tScaledRange unknown = volts(3);
    frontEnd.findRangeCodes(&unknown, gain, flag, status);
    EXPECT_EQ(status.code, -50150);
    EXPECT_EQ(status.getLine(), 51u);
    status.clear();
    frontEnd.findRangeCodes(nullptr, gain, flag, status);
    EXPECT_EQ(status.code, -223749);
}

TEST(FrontEnd, translatesCodes)
{
    using namespace nQVBEVA100;
    i32 status = 0;
    EXPECT_EQ(usageTypeFromIndex(0, status), 1000010134);
    EXPECT_EQ(usageTypeFromIndex(kDigitalOutput, status), 1300010421);
    EXPECT_EQ(findUsageTypeIndex(kAnalogOutputChannel, kCurrent, status), 20u);
    EXPECT_EQ(findUsageTypeIndex(kFrequencyOutputChannel, 10269, status), 39u);
    EXPECT_EQ(terminalConfigurationFromIndex(2, status), kReferenced);
    EXPECT_EQ(findTerminalConfigurationIndex(kNonReferenced, status), 3u);
    EXPECT_EQ(codeToADCTimingMode(adcTimingModeToCode(14712, status), status), 14712);
    EXPECT_EQ(getBridgeConfigurationIndexOf(10228, status), 3u);
    // Code 1 is accepted here with index 4, while the usage type and terminal configuration
    // lookups below refuse it.
    EXPECT_EQ(getBridgeConfigurationIndexOf(1, status), 4u);
    EXPECT_EQ(status, 0);

    // Each refusal gets a status of its own that starts at 0, so an earlier error cannot stand in
    // for a missing one.
    const auto refuses = [](auto function) {
        i32 status = 0;
        function(status);
        return status == -223744;
    };
    // Index 42 is also what findUsageTypeIndex answers for an unknown code, so the result of a
    // failed search is refused here too.
    EXPECT_TRUE(refuses([](i32& status) { EXPECT_EQ(usageTypeFromIndex(42, status), 0); }));
    EXPECT_TRUE(
        refuses([](i32& status) { EXPECT_EQ(findUsageTypeIndex(kAnalogOutputChannel, 1, status), 42u); }));
    EXPECT_TRUE(refuses([](i32& status) { EXPECT_EQ(findTerminalConfigurationIndex(1, status), 5u); }));
    EXPECT_TRUE(refuses([](i32& status) { EXPECT_EQ(codeToADCTimingMode(0, status), 0); }));
}

TEST(FrontEnd, choosesATimingMode)
{
    // Each entry is a code and a period, deliberately unsorted. Within 150 both 50 and 100 fit and
    // the longer one, 100, is taken; 49 is below all three, which gives null and an error.
    const tADCTimingMode modes[] = {{1, 200}, {2, 50}, {3, 100}};
    const tAIConverterCaps converter{
        .resolutionBits = 24, .bitCount = 24, .minimumSamplePeriod = 50, .mode = 0, .timingModes = modes};
    i32 status = 0;
    EXPECT_EQ(converter.findADCTimingModeByCode(3, status), &modes[2]);
    EXPECT_EQ(converter.findSlowestADCTimingModeWithin(150, status), &modes[2]);
    EXPECT_EQ(converter.findFastestADCTimingMode(status), &modes[1]);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(converter.findSlowestADCTimingModeWithin(49, status), nullptr);
    EXPECT_EQ(status, -223749);
}
}
