/*
 * Ranks input ranges by how much of each one a wanted interval fills. The coverage fraction checks
 * units first, then that both ends lie inside, and only then divides by the range's width. Both
 * comparators rest on that fraction, and the sort hands them the interval.
 */
#include "source/qvtarvrlp/rangeComparisons.h"

#include "platform/qvkwalp/statusCode.h"

double rangeWidth(const tScaledRange& range, i32& status)
{
    if (status < 0) return 0.0;
    const double width = scaleByPowerOfTenExponent(range.high) - scaleByPowerOfTenExponent(range.low);
    if (width >= 0.0) return width;
    status = -50150;
    return 0.0;
}

bool rangeContains(const tScaledRange& range, double value)
{
    return approxGreaterOrEqual(value, kTolerance, scaleByPowerOfTenExponent(range.low)) &&
           approxLessOrEqual(value, kTolerance, scaleByPowerOfTenExponent(range.high));
}

double rangeCoverageFraction(double low, double high, u32 unit, const tScaledRange& range, i32& status)
{
    if (range.low.unit != unit || range.high.unit != unit) return 0.0;
    if (!rangeContains(range, low) || !rangeContains(range, high)) return 0.0;
    if (high < low) {
        status = mergeStatusCode(status, -50150);
        return 0.0;
    }
    // The width is 0 for a range without extent and after an earlier error, so the test below also
    // prevents a division by zero. The interval -1 to 1 fills 2 / 20 = 0.1 of the range -10 to 10.
    const double width = rangeWidth(range, status);
    return width > 0.0 ? (high - low) / width : 0.0;
}

bool tRangeCoverageLess::operator()(const tScaledRange* a, const tScaledRange* b) const
{
    if (!a || !b) return false;
    i32 dropped = 0;
    return rangeCoverageFraction(low, high, unit, *a, dropped) <
           rangeCoverageFraction(low, high, unit, *b, dropped);
}

bool tRangeOrderNegativeFirst::operator()(const tScaledRange* a, const tScaledRange* b) const
{
    if (!a || !b) return false;
    const bool aIsNegative = tScaledValue::isNegative(a->low), bIsNegative = tScaledValue::isNegative(b->low);
    // Coverage decides only between ranges of the same sign group, and a range that does not hold
    // the interval counts as 0 there.
    return aIsNegative != bIsNegative ? aIsNegative : coverage(a, b);
}

void sortRangesByCoverage(std::vector<const tScaledRange*>& ranges, double low, double high, u32 unit)
{
    std::stable_sort(ranges.begin(), ranges.end(), tRangeOrderNegativeFirst{{low, high, unit}});
}
