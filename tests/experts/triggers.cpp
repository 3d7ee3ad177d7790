// Triggers as attributes: which routes and settings they become, and what they refuse.
#include "source/qvtarvx/tChannelExpert.h"
#include "tests/experts/tTimingBench.h"

using namespace nQVBEVA100;

namespace {
// Names and values of an error report's items of one key.
std::vector<i32> getReportedAttributes(const tStatus2& status)
{
    // Collects the ids in the order of the report's lines. Without a description, or with one of
    // another class, the cast yields null and the list stays empty. Callers compare whole vectors,
    // so order and number of ids both count.
    std::vector<i32> ids;
    const auto* const description = dynamic_cast<nQVKWAL100::tStatus2Description*>(status.getDescription());
    if (!description) return ids;
    for (const auto& line : description->getLines())
        if (const auto* const property = std::get_if<nQVKWAL100::tPropertyIDReportable>(&line.value))
            ids.push_back(property->attributeID);
    return ids;
}

// A user's scale of a channel.
struct tScale final : nQVJUV200::iChannelExpertScaler {
    QV_OBJECT(tScale, nQVJUV200::iChannelExpertScaler)
    double scale(double value, u32, u32 direction, u32, u32* indicator, tStatus2&) override
    {
        // A negative factor turns the direction around, so that a rising value in the user's units
        // is a falling voltage. The caller may pass null if it does not want to know.
        if (indicator) *indicator = unitsPerVolt < 0;
        // With 100 units per volt, 1 V becomes 100 units and 50 units become 0.5 V. unitsPerVolt
        // must not be 0.
        return direction == nQVUJX100::tChannelExpertScaler::kToUser ? value * unitsPerVolt
                                                                     : value / unitsPerVolt;
    }
    double unitsPerVolt = 1.0;
};
}

TEST(Triggers, LevelsBecomeWhatTheConverterCanHold)
{
    struct tCase {
        double level, hysteresis;
        i32 slope, code;
        double coercedLevel, coercedHysteresis;
    };
    // One code is 20 V / 1024 = 0.01953125 V. Level and far end of the hysteresis are each rounded
    // to a code, and the coerced hysteresis is their distance. For 1.0 and 0.5, rising, the level
    // is 51.2, so 51, and the far end 0.5 V is 25.6, so 26; 25 codes remain, or 0.48828125 V. A
    // falling slope puts the far end above the level: -9.9 gives -507, -9.4 gives -481, a distance
    // of 26 codes.
    constexpr tCase kCases[] = {
        {0.0, 0.0, kRising, 0, 0.0, 0.0},
        {1.0, 0.5, kRising, 0, 0.99609375, 0.48828125},
        {1.0, 0.005, kRising, 0, 0.99609375, 0.0}, // less than one code
        {9.98046875, 0.0, kFalling, 0, 9.98046875, 0.0},
        {9.99, 0.0, kRising, -200077, 0, 0},
        {-9.9, 0.5, kRising, -200077, 0, 0}, // the hysteresis reaches below the range
        {-9.9, 0.5, kFalling, 0, -9.90234375, 0.5078125},
        {9.0, -10.0, kRising, -200077, 0, 0}, // nor above it
    };
    tTimingBench bench;
    bench.set(kStartTriggerType, kAnalogEdge);
    for (const tCase& row : kCases) {
        bench.set(kStartTriggerLevel, row.level);
        bench.set(kStartTriggerHysteresis, row.hysteresis);
        bench.set(kStartTriggerSlope, row.slope);
        EXPECT_EQ(bench.verifyTriggers(), row.code) << row.level;
        // A refused row has no coerced values to compare, the zeros in the table only fill the
        // places.
        if (row.code < 0) continue;
        EXPECT_DOUBLE_EQ(bench.getNumber(kStartTriggerLevel), row.coercedLevel);
        EXPECT_DOUBLE_EQ(bench.getNumber(kStartTriggerHysteresis), row.coercedHysteresis) << row.level;
    }
}

TEST(Triggers, BecomeRoutesAndSettings)
{
    struct tCase {
        const char* name;
        i32 type, condition; // of the pause trigger
        double level, other; // hysteresis, or the bottom of a window
        const char* source;  // of its terminal, which has the opposite polarity
        bool isInverted;
        i32 mode; // -1: the analog trigger is not used
        u32 high, low;
    };
    // Static, so that the constexpr table can hold its address.
    static constexpr char kComparison[] = "analogcomparisonevent";
    // 0 V is code 512, so 1 V is 512 + 51 = 563 and -1 V is 461. Above with hysteresis adds the
    // lower 0.5 V, 538; below adds the upper 1.5 V, 76.8 codes, rounded to 589. Both window
    // conditions use mode 2 and differ only in the inversion of the route: outside is the opposite
    // of inside, and the terminal's opposite polarity cancels that.
    constexpr tCase kCases[] = {
        {"none", kNone, 0, 0, 0, "high", true, -1, 0, 0},
        {"above", kAnalogLevel, kAboveLevel, 1, 0, kComparison, true, 1, 563, 563},
        {"above, hysteresis", kAnalogLevel, kAboveLevel, 1, 0.5, kComparison, true, 3, 563, 538},
        {"below", kAnalogLevel, kBelowLevel, 1, 0, kComparison, true, 0, 563, 563},
        {"below, hysteresis", kAnalogLevel, kBelowLevel, 1, 0.5, kComparison, true, 4, 589, 563},
        {"inside", kAnalogWindow, kInsideWindow, 1, -1, kComparison, true, 2, 563, 461},
        {"outside", kAnalogWindow, kOutsideWindow, 1, -1, kComparison, false, 2, 563, 461},
        {"high line", kDigitalLevel, kHigh, 0, 0, "pfi1", true, -1, 0, 0},
        {"low line", kDigitalLevel, kLow, 0, 0, "pfi1", false, -1, 0, 0},
    };
    tTimingBench bench;
    for (const tCase& row : kCases) {
        SCOPED_TRACE(row.name);
        bench.set(kPauseTriggerType, row.type);
        // Only the attributes belonging to the row's type are set. Those of earlier rows keep
        // their values and must have no effect.
        if (row.type == kDigitalLevel) bench.set(kPauseTriggerDigitalLevel, row.condition);
        if (row.type == kAnalogLevel) {
            bench.set(kPauseTriggerSlope, row.condition);
            bench.set(kPauseTriggerLevel, row.level);
            bench.set(kPauseTriggerHysteresis, row.other);
        } else if (row.type == kAnalogWindow) {
            bench.set(kPauseTriggerWindowCondition, row.condition);
            bench.set(kPauseTriggerWindowTop, row.level);
            bench.set(kPauseTriggerWindowBottom, row.other);
        }
        ASSERT_EQ(bench.verifyTriggers(), 0) << bench.status.getFile() << ' ' << bench.status.getLine();
        const auto* const route = bench.task.findRoute("ai/pausetrigger");
        ASSERT_NE(route, nullptr);
        EXPECT_EQ(route->source, row.source);
        EXPECT_EQ(route->modifiers, row.isInverted ? 2u : 0u);
        const auto& settings = bench.task.settings;
        // The settings have to vanish again when a digital row follows the analog ones. The
        // assertion also guards the accesses below.
        ASSERT_EQ(settings.has_value(), row.mode >= 0);
        if (!settings) continue;
        EXPECT_EQ(settings->triggerSource, 2); // APFI0
        EXPECT_EQ(settings->triggerMode, row.mode);
        EXPECT_EQ(settings->levelA, row.high);
        EXPECT_EQ(settings->levelB, row.low);
    }
}

// A board may have its own way with the codes.
namespace {
// Stands in for a board's own handling of codes and can take part in two ways: by giving another
// code range, or by converting levels itself. With codeRange unknown and converts false it leaves
// both to the caller. setValues keeps a copy of what was decided and release drops it, so a test
// can tell from values which of the two came last.
struct tOwnStrategy final : nQVUJX100::iAnalogTriggerSettingsStrategy {
    void initialize(iTaskFacade*, const tDeviceCapabilityRecord&, const tGUID&, tStatus2&) override {}
    void computeLevelRange(tOptionalRange& range, const nQVUJX100::tTriggerSourceChannel&, tStatus2&) override
    {
        if (codeRange.isKnown()) range = codeRange;
    }
    u32 convertLevel(const nQVUJX100::tTriggerSourceChannel&, double volts, double& codedVolts, double& code,
                     tStatus2&) override
    {
        // 0 leaves the conversion to the range of codes; 1 says that codedVolts and code have been
        // filled in.
        if (!converts) return 0;
        // Deliberately coarse whole volts, easy to tell from the converter's steps: 2.5 V becomes
        // 2 V and code 14.
        codedVolts = std::floor(volts);
        code = 7 * codedVolts;
        return 1;
    }
    void setValues(const nQVUJX100::tAnalogTriggerValues& newValues, tStatus2&) override
    {
        values = newValues;
    }
    void release(tStatus2&) override { values.reset(); }
    void commit(tStatus2&) override {}
    void addControlOperation(u32, nQVUJX100::tControlOperations&, tStatus2&) override {}

    tOptionalRange codeRange;
    bool converts = false;
    std::optional<nQVUJX100::tAnalogTriggerValues> values;
};
}

TEST(Triggers, CodesFollowTheConverterAndTheStrategy)
{
    struct tCase {
        u32 bits;
        tOptionalRange codeRange; // unknown: the converter's
        bool converts;
        double top, bottom;
        i32 high, low;
        double coercedTop;
    };
    // Own conversion gives 7 codes per volt. With -512 to 512, 1 V is 51.2, so 51, and the codes
    // are signed. With 16 bits 9.9996 V is 32766.7, so 32767. With 18 bits and no range from the
    // strategy, codes count from 0 with 0 V at 131072, and 1 V adds 13107, which makes 144179.
    const tCase cases[] = {
        {10, {}, true, 2.5, 1.0, 14, 7, 2.0},
        {10, {-512.0, 512.0}, false, 1.0, -1.0, 51, -51, 0.99609375},
        {16, {-32768.0, 32768.0}, false, 9.9996, -10.0, 32767, -32768, 9.99969482421875},
        {18, {}, false, 1.0, -1.0, 144179, 117965, 0.9999847412109375},
    };
    for (const tCase& row : cases) {
        SCOPED_TRACE(testing::Message() << "row " << &row - cases);
        tTimingBench bench;
        // The record refers to its parts by pointer, so copying it alone would still share them.
        // Input and trigger are copied as well and linked in again, and the new resolution stays
        // out of the board's common record.
        tDeviceCapabilityRecord record = *findCapabilityRecord(kModelQ318.productID, bench.status.code);
        tAICaps input = *record.ai;
        tAnalogTriggerCaps caps = *input.trigger;
        caps.resolutionBits = row.bits;
        input.trigger = &caps;
        record.ai = &input;
        tOwnStrategy strategy;
        strategy.codeRange = row.codeRange;
        strategy.converts = row.converts;
        // Takes the place of the trigger made by the bench. The start, reference and pause experts
        // follow without being made anew, because verifyTriggers hands them the current one with
        // each request.
        bench.analogTrigger = std::make_unique<nQVUJX100::tAnalogTriggerSubExpert>(
            &bench.task, bench.terminals.get(), kDevice, record, bench.status, &strategy);

        bench.set(kPauseTriggerType, kAnalogWindow);
        bench.set(kPauseTriggerWindowTop, row.top);
        bench.set(kPauseTriggerWindowBottom, row.bottom);
        ASSERT_EQ(bench.verifyTriggers(), 0);
        ASSERT_TRUE(strategy.values);
        // Read as signed, because a range that begins below zero gives negative codes.
        EXPECT_EQ(static_cast<i32>(strategy.values->high), row.high);
        EXPECT_EQ(static_cast<i32>(strategy.values->low), row.low);
        EXPECT_DOUBLE_EQ(bench.getNumber(kPauseTriggerWindowTop), row.coercedTop);
        EXPECT_FALSE(bench.task.settings) << "the strategy has them";
        // With no trigger left that needs it, the verification has to release the strategy, the
        // only step that empties its values.
        bench.set(kPauseTriggerType, kNone);
        EXPECT_EQ(bench.verifyTriggers(), 0);
        EXPECT_FALSE(strategy.values);
        bench.analogTrigger.reset(); // before its record
    }
}

// The code range counts finer than the converter.
TEST(Triggers, HysteresisBelowAStepOfTheConverterIsNone)
{
    tTimingBench bench;
    const tDeviceCapabilityRecord& record =
        *findCapabilityRecord(kModelQ318.productID, bench.status.code); // 10 bits, +-10 V
    tOwnStrategy strategy;
    strategy.codeRange = {0.0, 4096.0};
    bench.analogTrigger = std::make_unique<nQVUJX100::tAnalogTriggerSubExpert>(
        &bench.task, bench.terminals.get(), kDevice, record, bench.status, &strategy);
    bench.set(kStartTriggerType, kAnalogEdge);
    // The strategy counts in steps of 20 V / 4096, about 0.0049 V, the converter in steps of about
    // 0.0195 V. 0.01 V is two of the fine steps but less than one of the converter, so it becomes
    // 0. 0.03 V is more than one and is kept as 6 fine steps.
    for (const auto& [hysteresis, coerced] : {std::pair{0.01, 0.0}, {0.03, 6 * 20.0 / 4096}}) {
        bench.set(kStartTriggerHysteresis, hysteresis);
        EXPECT_EQ(bench.verifyTriggers(), 0);
        EXPECT_DOUBLE_EQ(bench.getNumber(kStartTriggerHysteresis), coerced);
    }
    bench.analogTrigger.reset(); // before its strategy
}

TEST(Triggers, LevelsOfAChannelAreInItsUnits)
{
    struct tCase {
        double unitsPerVolt, level, hysteresis;
        i32 slope, code, mode;
        u32 high, low;
        double coercedLevel;
    };
    // At 100 units per volt, 100 units are 1 V and code 563, and the far end at 50 units is 538.
    // At -100 the same level is -1 V, code 461, and 50 units are -0.5 V, code 486: rising units
    // are falling volts, so mode 4 replaces 3. The falling slope there has its far end at 150
    // units, -1.5 V, code 435.
    constexpr tCase kCases[] = {
        {100, 100, 50, kRising, 0, 3, 563, 538, 99.609375},
        {100, 1100, 0, kRising, -200077, 0, 0, 0, 0},
        {-100, 100, 50, kRising, 0, 4, 486, 461, 99.609375}, // the volts fall
        {-100, 100, 50, kFalling, 0, 3, 461, 435, 99.609375},
    };
    tTimingBench bench;
    tScale scale;
    const nQVUJX100::tTriggerSourceChannel channel{.inputRange = {-10.0, 10.0}, .scaler = &scale};
    bench.set(kStartTriggerType, kAnalogEdge);
    for (const tCase& row : kCases) {
        // The channel keeps a pointer to this scale, so the change reaches the next verification
        // without a new channel.
        scale.unitsPerVolt = row.unitsPerVolt;
        bench.set(kStartTriggerLevel, row.level);
        bench.set(kStartTriggerHysteresis, row.hysteresis);
        bench.set(kStartTriggerSlope, row.slope);
        ASSERT_EQ(bench.verifyTriggers(&channel), row.code) << row.unitsPerVolt;
        if (row.code < 0) continue;
        const auto& settings = bench.task.settings;
        // 1 means a channel of the task here; the terminal in the pause trigger test has 2.
        EXPECT_EQ(settings->triggerSource, 1);
        EXPECT_EQ(settings->triggerMode, row.mode);
        EXPECT_EQ(settings->levelA, row.high);
        EXPECT_EQ(settings->levelB, row.low);
        EXPECT_DOUBLE_EQ(bench.getNumber(kStartTriggerLevel), row.coercedLevel);
    }
}

TEST(Triggers, TakeTheCouplingOfTheirSource)
{
    tTimingBench bench;
    bench.set(kStartTriggerType, kAnalogEdge);
    const nQVUJX100::tTriggerSourceChannel channel{.inputRange = {-10.0, 10.0}, .coupling = kCouplingAC};
    EXPECT_EQ(bench.verifyTriggers(&channel), 0);
    EXPECT_EQ(bench.task.settings->coupledAC, 1);
    EXPECT_EQ(bench.verifyTriggers(), 0); // a terminal, which has none of its own
    EXPECT_EQ(bench.task.settings->coupledAC, 0);

    // The user now asks for DC while the channel is coupled AC. The report names the trigger's
    // source, its coupling and the channel's coupling, since changing any of them could settle it.
    bench.set(kStartTriggerCoupling, kCouplingDC);
    EXPECT_EQ(bench.verifyTriggers(&channel), -200261);
    EXPECT_EQ(getReportedAttributes(bench.status),
              (std::vector<i32>{kStartTriggerAnalogSource, kStartTriggerCoupling, kAICoupling}));
}

TEST(Triggers, ThoseThatShareTheAnalogTriggerMustAgree)
{
    tTimingBench bench;
    bench.set(kStartTriggerType, kAnalogEdge);
    bench.set(kStartTriggerLevel, 1.0);
    bench.set(kReferenceTriggerType, kAnalogEdge);
    // 1.005 V is 51.46 codes and 1.0 V is 51.2, both 51. Agreement is judged by codes and not by
    // the volts that the user wrote.
    bench.set(kReferenceTriggerLevel, 1.005); // the same code
    EXPECT_EQ(bench.verifyTriggers(), 0);
    bench.set(kReferenceTriggerLevel, 2.0);
    EXPECT_EQ(bench.verifyTriggers(), -200261);
    // The start trigger is verified first and has the analog trigger by then, so the reference
    // trigger is the one refused and its attribute leads the list.
    EXPECT_EQ(getReportedAttributes(bench.status),
              (std::vector<i32>{kReferenceTriggerLevel, kStartTriggerLevel}));
    bench.set(kReferenceTriggerLevel, 1.0);
    EXPECT_EQ(bench.verifyTriggers(), 0);

    bench.set(kPauseTriggerType, kAnalogWindow);
    // The top equals the level of the other two triggers, yet an edge and a window cannot share
    // the one analog trigger, so the types are reported and not the levels.
    bench.set(kPauseTriggerWindowTop, 1.0); // above the bottom, 0
    EXPECT_EQ(bench.verifyTriggers(), -200261);
    EXPECT_EQ(getReportedAttributes(bench.status),
              (std::vector<i32>{kPauseTriggerType, kStartTriggerType})); // the types
}

TEST(Triggers, RefusalsNameWhatConflicts)
{
    tTimingBench bench;
    bench.set(kStartTriggerType, kDigitalEdge);
    bench.set<tWString>(kStartTriggerDigitalSource, u"");
    EXPECT_EQ(bench.verifyTriggers(), -200797);
    EXPECT_EQ(getReportedAttributes(bench.status), (std::vector<i32>{kStartTriggerDigitalSource}));
    bench.set<tWString>(kStartTriggerDigitalSource, u"PFI4");
    EXPECT_EQ(bench.verifyTriggers(), 0);

    // A start trigger has nothing to start when samples are taken on demand. The timing type is
    // put back afterwards, so that the next refusal has a single cause.
    bench.set(kSampleTimingType, kOnDemand);
    EXPECT_EQ(bench.verifyTriggers(), -200262);
    EXPECT_EQ(getReportedAttributes(bench.status), (std::vector<i32>{kStartTriggerType, kSampleTimingType}));
    bench.set(kSampleTimingType, kSampleClock);

    bench.set(kAcquisitionType, kContinuous);
    // A reference trigger needs a finite acquisition. The same trigger passes as soon as the
    // acquisition type is finite again.
    bench.set(kReferenceTriggerType, kDigitalEdge);
    EXPECT_EQ(bench.verifyTriggers(), -200358);
    bench.set(kAcquisitionType, kFinite);
    EXPECT_EQ(bench.verifyTriggers(), 0);
    // Nothing here sets the number of pretrigger samples, so this is the default.
    EXPECT_EQ(bench.pretriggerSamples, 2u);
}

TEST(Triggers, BoardsWithoutAnalogTriggerRefuseItsAttributes)
{
    tTimingBench bench(kModelQ307);
    // Defaults alone are no offence; only attributes set by the user are refused.
    EXPECT_EQ(bench.verifyTriggers(), 0);
    bench.set(kStartTriggerHysteresis, 1.0);
    bench.set(kStartTriggerWindowCondition, kLeavingWindow);
    // Setting the values succeeded, the refusal comes with the verification. Both attributes are
    // gathered in one report and not just the first one found.
    EXPECT_EQ(bench.verifyTriggers(), -200214);
    EXPECT_EQ(getReportedAttributes(bench.status),
              (std::vector<i32>{kStartTriggerHysteresis, kStartTriggerWindowCondition}));
}

TEST(Triggers, StartDelayCountsWholeTicks)
{
    struct tCase {
        double delay;
        i32 units;
        u32 ticks;
        i32 code;
        double sampleRate = 1000.0;
    };
    // A tick is 50 ns, and parts of a tick are rounded up unless they are tiny: 20.000000005 stays
    // 20, but 20.00002 becomes 21. 3075 periods at 30 Hz are 2050000000 ticks; rounding the period
    // of 666666.67 ticks first would give 1025 too many. Delays out of reach are reported, and the
    // ticks still stop at the limits 2 and 0xFFFFFFFF.
    constexpr tCase kCases[] = {
        {2.0, kWidthInTicks, 2, 0},
        {2.99999995, kWidthInTicks, 3, 0},
        {1e-6, kWidthInSeconds, 20, 0},
        {1.00000000025e-6, kWidthInSeconds, 20, 0},
        {1.000001e-6, kWidthInSeconds, 21, 0},
        {3.0, kWidthInSamplePeriods, 60000, 0},
        {3075.0, kWidthInSamplePeriods, 2050000000, 0, 30.0}, // a period is no whole number of ticks
        {1e-9, kWidthInSeconds, 2, -200333},
        {1e9, kWidthInSeconds, 0xFFFFFFFF, -200334},
    };
    tTimingBench bench;
    for (const tCase& row : kCases) {
        // The units persist from row to row, so they are set each time along with the delay.
        bench.set(kStartTriggerDelayUnits, row.units);
        bench.set(kStartTriggerDelay, row.delay);
        for (int run = 0; run < 2; ++run) {
            EXPECT_EQ(bench.verifyTriggers(nullptr, row.sampleRate), row.code) << row.delay;
            EXPECT_EQ(bench.delayTicks, row.ticks) << row.delay;
        }
    }
}
