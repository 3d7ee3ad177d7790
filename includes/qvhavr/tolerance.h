// Comparisons of doubles up to a tolerance. Nothing equals NaN, and NaN is neither less nor greater.
//
// The tolerance stands behind the value that it belongs to; a function with one tolerance uses it for both.
#pragma once

#include <algorithm>
#include <cmath>

inline constexpr double kTolerance = 1e-7; // of rates, times and limits, where nothing else is said

// Equal up to the smaller of two tolerances, or exactly.
inline bool approxEqual(double a, double toleranceA, double b, double toleranceB)
{
    return std::abs(a - b) < std::min(toleranceA, toleranceB) || a == b;
}
inline bool isNotNearlyEqual(double a, double toleranceA, double b, double toleranceB)
{
    return !approxEqual(a, toleranceA, b, toleranceB);
}
inline bool isDefinitelyLess(double a, double toleranceA, double b, double toleranceB)
{
    return a < b && isNotNearlyEqual(a, toleranceA, b, toleranceB);
}
inline bool isDefinitelyGreater(double a, double toleranceA, double b, double toleranceB)
{
    return a > b && isNotNearlyEqual(a, toleranceA, b, toleranceB);
}

inline bool isNearlyEqual(double a, double tolerance, double b)
{
    return approxEqual(a, tolerance, b, tolerance);
}
inline bool isDefinitelyLess(double a, double tolerance, double b)
{
    return isDefinitelyLess(a, tolerance, b, tolerance);
}
inline bool isDefinitelyGreater(double a, double tolerance, double b)
{
    return isDefinitelyGreater(a, tolerance, b, tolerance);
}
inline bool approxLessOrEqual(double a, double tolerance, double b)
{
    return isNearlyEqual(a, tolerance, b) || a < b;
}
inline bool approxGreaterOrEqual(double a, double tolerance, double b)
{
    return isNearlyEqual(a, tolerance, b) || a > b;
}
