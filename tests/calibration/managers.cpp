// What the calibration managers of all boards share, and the one of a simulated board; the contexts in which
// they are asked.
#include "includes/qvhavr/createAs.h"
#include "platform/qvbevfp/attributeIDs.h"
#include "platform/qvbevfp/calibration.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/tCalibrationDataMap.h"
#include "source/qvtarvr/cal/timeCounts.h"
#include "tests/support/tDrivenBoard.h"

using namespace nQVBEVA100;
using namespace nQVSEK110;
using nQVBIM100::tValue, nQVBIM100::tValuePtr;

namespace {
tCalibrationContext makeContext(std::initializer_list<std::pair<i32, i32>> attributes)
{
    tStatus2 status;
    tCalibrationContext context;
    for (const auto& [id, value] : attributes) context.setI32Attribute(id, value, status);
    EXPECT_EQ(status.code, 0);
    return context;
}
tCalibrationDataMap::tValues makeValues(double value)
{
    return {tValuePtr(tValue<double>(value))};
}

TEST(CalibrationContext, SortsByCountThenByDescendingIDsThenByValue)
{
    tStatus2 status;
    tCalibrationContext withoutValue;
    withoutValue.setAttribute(5, {}, status);
    const tCalibrationContext sorted[] = {
        {},
        makeContext({{kAdjustmentType, 1}}),
        makeContext({{kPhysicalChannel, 1}}),
        withoutValue,
        makeContext({{5, 1}}),
        makeContext({{5, 2}}),
        makeContext({{1, 9}, {2, 9}}),
    };
    for (const auto& a : sorted)
        for (const auto& b : sorted) EXPECT_EQ(a < b, &a < &b) << &a - sorted << ' ' << &b - sorted;
}

TEST(CalibrationContext, ConvertsItsValues)
{
    tStatus2 status;
    tCalibrationContext context = makeContext({{1, -7}});
    context.setAttribute(2, tValuePtr(tValue<tWString>(u"text")), status);
    context.setAttribute(3, tValuePtr(tValue<std::vector<double>>({1, 2})), status);
    EXPECT_EQ(context.getI32Attribute(1, status), -7);
    EXPECT_EQ(context.getDoubleAttribute(1, status), -7.0);
    EXPECT_EQ(context.getWStringAttribute(2, status), tWString(u"text"));
    std::vector<double> values;
    context.getDoubleVectorAttribute(3, values, status);
    EXPECT_EQ(values, (std::vector<double>{1, 2}));
    EXPECT_EQ(status.code, 0);

    EXPECT_EQ(context.getI32Attribute(9, status), -1);
    EXPECT_EQ(status.code, -50150);
    context.getDoubleVectorAttribute(9, values, status.clear());
    EXPECT_EQ(values.size(), 2u);
    context.getDoubleAttribute(2, status.clear());
    EXPECT_EQ(status.code, -89000);
}

TEST(CalibrationDataMap, FindsTheFirstEntryThatContainsAContext)
{
    tStatus2 status;
    tCalibrationDataMap map;
    tCalibrationDataMap::tValues found;
    const auto small = makeContext({{1, 1}}), large = makeContext({{1, 1}, {2, 2}});
    map.setValues(large, makeValues(1), status);
    EXPECT_TRUE(map.getValues(small, found, status));
    EXPECT_EQ(found, makeValues(1));
    EXPECT_TRUE(map.getValues({}, found, status));
    EXPECT_FALSE(map.getValues(makeContext({{1, 2}}), found, status));

    map.setValues(large, makeValues(2), status);
    map.getValues(large, found, status);
    EXPECT_EQ(found, makeValues(2));
    map.setValues(small, makeValues(3), status); // in place of what contains it
    EXPECT_FALSE(map.getValues(large, found, status));
    map.clearEntries(status);
    EXPECT_FALSE(map.getValues({}, found, status));
    EXPECT_EQ(status.code, 0);
}

TEST(CalibrationDataMap, KeepsTheKeyPartOfAContext)
{
    tStatus2 status;
    tCalibrationDataMap map;
    tCalibrationDataMap::tValues found;
    const auto stored = makeContext(
        {{kPhysicalChannel, 1}, {kAORangeHigh, 2}, {kAORangeLow, 3}, {kAdjustmentType, 4}, {kAICoupling, 5}});
    map.setValues(stored, makeValues(1), status);
    const auto asked = makeContext({{kPhysicalChannel, 1},
                                    {kAORangeHigh, 2},
                                    {kAORangeLow, 3},
                                    {kAdjustmentType, 4},
                                    {kAICoupling, 5},
                                    {7, 7}});
    EXPECT_TRUE(map.getValuesForKey(asked, found, status));
    const auto other = makeContext({{kPhysicalChannel, 1},
                                    {kAIRangeHigh, 2},
                                    {kAORangeHigh, 2},
                                    {kAORangeLow, 3},
                                    {kAdjustmentType, 4}});
    EXPECT_FALSE(map.getValuesForKey(other, found, status)) << "6165 counts when it is there";
    EXPECT_EQ(status.code, 0);
    EXPECT_FALSE(map.getValuesForKey(
        makeContext({{kPhysicalChannel, 1}, {kAIRangeHigh, 2}, {kAdjustmentType, 4}}), found, status));
    EXPECT_EQ(status.code, -50150);
    EXPECT_EQ(status.getLine(), 76u);
}

TEST(CalibrationTimes, AreCountedInAnyUnit)
{
    using namespace nQVUJR100;
    const struct {
        double seconds;
        u32 unit, rounding;
        i64 count;
        i32 code;
    } cases[] = {
        {2.5, kCountSeconds, kHalfToEven, 2, 0},
        {3.5, kCountSeconds, kHalfToEven, 4, 0},
        {-2.5, kCountSeconds, kHalfToEven, -2, 0},
        {2.25, kCountSeconds, kUpwards, 3, 0},
        {2.25, kCountSeconds, kDownwards, 2, 0},
        {-2.25, kCountSeconds, kTowardZero, -2, 0},
        {2.25, kCountMilliseconds, kHalfToEven, 2250, 0},
        {-172800, kCountDays, kHalfToEven, -2, 0},
        {1e10, kCountAttoseconds, kHalfToEven, 0, -50175},
        {1, 5, kHalfToEven, 0, -50003},
        {1, kCountSeconds, 5, 0, -50003},
    };
    for (const auto& [seconds, unit, rounding, count, code] : cases) {
        tStatus2 status;
        EXPECT_EQ(toCount(tSSTimeAbsolute(seconds), unit, rounding, status), count) << seconds << ' ' << unit;
        EXPECT_EQ(status.code, code);
    }
    tStatus2 status;
    EXPECT_EQ(fromCount(-3, kCountMinutes, status), tSSTimeAbsolute(-180));
    EXPECT_EQ(fromCount(2500, kCountMilliseconds, status), tSSTimeAbsolute(2.5));
}

TEST(SimulatedCalibration, TakesTheCallsThatABoardTakes)
{
    tDrivenBoard bench(kModelQ318);
    tStatus2 status;
    nQVDOSK120::tDriverProxy driver(kDevice, status);
    const auto manager = createAs<iCalibrationManager>("nQVUJR100::tSimulatedCalibrationManager", status);
    EXPECT_EQ(manager->isSelfCalibrationSupported(status), 0u) << "of no board";
    manager->initialize(&driver, status);
    const auto takeCode = [&] {
        const i32 code = status.code;
        status.clear();
        return code;
    };

    void *handle = nullptr, *other = nullptr;
    manager->openSession(u"any", handle, status);
    EXPECT_EQ(takeCode(), 0);
    manager->openSession(u"any", other, status);
    EXPECT_EQ(takeCode(), -224628);
    manager->closeSession(0, other, status);
    EXPECT_EQ(takeCode(), -200112);
    manager->closeSession(0, handle, status);
    manager->selfCalibrate(status);
    manager->copyCalibrationSection(status);
    manager->changePassword({}, u"12345", status);
    tSSTimeAbsolute time(1);
    manager->getCalibrationTime(time, 7, status);
    EXPECT_EQ(time, tSSTimeAbsolute());
    EXPECT_EQ(manager->getCalibrationInfoValue(status), 24u);
    EXPECT_EQ(takeCode(), 0);
    manager->changePassword({}, u"123456", status);
    EXPECT_EQ(takeCode(), -200109);

    const tClass collectorClass = iCalibrationDataCollector::staticGetClass(status.code);
    EXPECT_EQ(manager->getInterface(iCalibrationManager::staticGetClass(status.code), status), nullptr);
    auto* collector =
        nQVBRQ100::cast<iCalibrationDataCollector>(manager->getInterface(collectorClass, status));
    ASSERT_NE(collector, nullptr);
    collector->collect(makeContext({{kAdjustmentStep, 15854}, {kAdjustmentType, 14830}}), status);
    EXPECT_EQ(takeCode(), 0);
    collector->collect(makeContext({{kAdjustmentStep, 1}, {kAdjustmentType, 14830}}), status);
    EXPECT_EQ(takeCode(), -200445);
    collector->collect(makeContext({{kAdjustmentStep, 15854}}), status);
    EXPECT_EQ(takeCode(), -50150);
    collector->stamp(14693, status);
    EXPECT_EQ(takeCode(), -50150);
}
}
