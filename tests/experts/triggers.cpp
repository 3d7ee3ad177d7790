// Triggers as attributes: which routes and settings they become, and what they refuse.
#include "tests/experts/tTimingBench.h"

using namespace nQVBEVA100;

namespace {
// Names and values of an error report's items of one key.
std::vector<i32> getReportedAttributes(const tStatus2& status)
{
    std::vector<i32> ids;
    const auto* const description = dynamic_cast<nQVKWAL100::tStatus2Description*>(status.getDescription());
    if (!description) return ids;
    for (const auto& line : description->getLines())
        if (const auto* const property = std::get_if<nQVKWAL100::tPropertyIDReportable>(&line.value))
            ids.push_back(property->attributeID);
    return ids;
}
}

TEST(Triggers, LevelsBecomeWhatTheConverterCanHold)
{
    struct tCase {
        double level, hysteresis;
        i32 slope, code;
        double coercedLevel, coercedHysteresis;
    };
    constexpr tCase kCases[] = {
        {0.0, 0.0, kRising, 0, 0.0, 0.0},
        {1.0, 0.5, kRising, 0, 0.99609375, 0.48828125},
        {1.0, 0.005, kRising, 0, 0.99609375, 0.0}, // less than one code
        {9.98046875, 0.0, kFalling, 0, 9.98046875, 0.0},
        {9.99, 0.0, kRising, -200077, 0, 0},
        {-9.9, 0.5, kRising, -200077, 0, 0}, // the hysteresis reaches below the range
        {-9.9, 0.5, kFalling, 0, -9.90234375, 0.5078125},
    };
    tTimingBench bench;
    bench.set(5011, kAnalogEdge);
    for (const tCase& row : kCases) {
        bench.set(5014, row.level);
        bench.set(5013, row.hysteresis);
        bench.set(5015, row.slope);
        EXPECT_EQ(bench.verifyTriggers(), row.code) << row.level;
        if (row.code < 0) continue;
        EXPECT_DOUBLE_EQ(bench.getNumber(5014), row.coercedLevel);
        EXPECT_DOUBLE_EQ(bench.getNumber(5013), row.coercedHysteresis) << row.level;
    }
}

TEST(Triggers, ThoseThatShareTheAnalogTriggerMustAgree)
{
    tTimingBench bench;
    bench.set(5011, kAnalogEdge);
    bench.set(5014, 1.0);
    bench.set(5145, kAnalogEdge);
    bench.set(5154, 1.005); // the same code
    EXPECT_EQ(bench.verifyTriggers(), 0);
    bench.set(5154, 2.0);
    EXPECT_EQ(bench.verifyTriggers(), -200261);
    EXPECT_EQ(getReportedAttributes(bench.status), (std::vector<i32>{5154, 5014}));
    bench.set(5154, 1.0);
    EXPECT_EQ(bench.verifyTriggers(), 0);

    bench.set(4966, kAnalogWindow);
    bench.set(4982, 1.0); // above the bottom, 0
    EXPECT_EQ(bench.verifyTriggers(), -200261);
    EXPECT_EQ(getReportedAttributes(bench.status), (std::vector<i32>{4966, 5011})); // the types
}

TEST(Triggers, RefusalsNameWhatConflicts)
{
    tTimingBench bench;
    bench.set(5011, kDigitalEdge);
    bench.set<tWString>(5127, u"");
    EXPECT_EQ(bench.verifyTriggers(), -200797);
    EXPECT_EQ(getReportedAttributes(bench.status), (std::vector<i32>{5127}));
    bench.set<tWString>(5127, u"PFI4");
    EXPECT_EQ(bench.verifyTriggers(), 0);

    bench.set(4935, kOnDemand);
    EXPECT_EQ(bench.verifyTriggers(), -200262);
    EXPECT_EQ(getReportedAttributes(bench.status), (std::vector<i32>{5011, 4935}));
    bench.set(4935, kSampleClock);

    bench.set(4864, kContinuous);
    bench.set(5145, kDigitalEdge);
    EXPECT_EQ(bench.verifyTriggers(), -200358);
    bench.set(4864, kFinite);
    EXPECT_EQ(bench.verifyTriggers(), 0);
    EXPECT_EQ(bench.pretriggerSamples, 2u);
}

TEST(Triggers, StartDelayCountsWholeTicks)
{
    struct tCase {
        double delay;
        i32 units;
        u32 ticks;
        i32 code;
    };
    constexpr tCase kCases[] = {
        {2.0, kWidthInTicks, 2, 0},
        {2.99999995, kWidthInTicks, 3, 0},
        {1e-6, kWidthInSeconds, 20, 0},
        {1.00000000025e-6, kWidthInSeconds, 20, 0},
        {1.000001e-6, kWidthInSeconds, 21, 0},
        {3.0, kWidthInSamplePeriods, 60000, 0}, // at 1 kHz
        {1e-9, kWidthInSeconds, 2, -200333},
        {1e9, kWidthInSeconds, 0xFFFFFFFF, -200334},
    };
    tTimingBench bench;
    for (const tCase& row : kCases) {
        bench.set(6344, row.units);
        bench.set(6230, row.delay);
        for (int run = 0; run < 2; ++run) {
            EXPECT_EQ(bench.verifyTriggers(), row.code) << row.delay;
            EXPECT_EQ(bench.delayTicks, row.ticks) << row.delay;
        }
    }
}
