// Comparisons of input ranges with an interval that a channel has to measure.
#pragma once

#include "includes/qvhavr/tolerance.h"
#include "source/qvtarvrlp/tScaledValue.h"

#include <vector>

inline bool approxLessOrEqualTol2(double a, double toleranceA, double b, double toleranceB)
{
    return approxEqual(a, toleranceA, b, toleranceB) || a < b;
}
inline bool approxGreaterOrEqualTol2(double a, double toleranceA, double b, double toleranceB)
{
    return approxEqual(a, toleranceA, b, toleranceB) || a > b;
}
double rangeWidth(const tScaledRange& range, i32& status); // 0 with -50150 when the bounds are swapped
bool rangeContains(const tScaledRange& range, double value);

// How much of the range the interval fills: 0 when it does not fit or has another unit.
double rangeCoverageFraction(double low, double high, u32 unit, const tScaledRange& range, i32& status);

struct tRangeCoverageLess {
    double low, high;
    u32 unit;
    bool operator()(const tScaledRange* a, const tScaledRange* b) const; // null: false
};

// Ranges that start below zero come first; then the order above. The widest range that holds the interval
// thus comes first of those that hold it.
struct tRangeOrderNegativeFirst {
    tRangeCoverageLess coverage;
    bool operator()(const tScaledRange* a, const tScaledRange* b) const;
};

// Equal ranges keep their order.
void sortRangesByCoverage(std::vector<const tScaledRange*>& ranges, double low, double high, u32 unit);
