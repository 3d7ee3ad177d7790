/*
 * Converts raw samples to scaled values and back through linked expressions. Reading starts at the
 * outermost expression, which asks its input, down to the one that loads the sample from the scan.
 * Writing starts at the limit check and passes the value on until the last expression stores it.
 * Reading has no status and gives 0 where a link or data type is missing; writing stops on a
 * failed status.
 */
#include "platform/qvbevfp/expressions.h"

#include "platform/qvbevfp/tValue.h"
#include "platform/qvkwalp/reportKeys.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace nQVFENQ200 {
namespace {
double evaluateOrZero(const iInputExpression* input, const u8* scan)
{
    return input ? input->evaluate(scan) : 0;
}

// Horner's scheme, from the highest coefficient down: {1, 2, 3} at x = 2 gives 3, then 8, then 17.
// No coefficients give 0.
double evaluatePolynomial(const std::vector<double>& coefficients, double x)
{
    double sum = 0;
    for (std::size_t k = coefficients.size(); k-- > 0;) sum = sum * x + coefficients[k];
    return sum;
}

void reportOutside(double value, double minimum, double maximum, tStatus2& status)
{
    using enum nQVKWAL100::tReportKey;
    nQVKWAL100::tStatus2Description description;
    dropped([&](tStatus2& scratch) {
        description.addReportItem(kRejectedItem, value, scratch);
        description.addReportItem(kMinimumItem, minimum, scratch);
        description.addReportItem(kMaximumItem, maximum, scratch);
    });
    status.setCodeWithDescription(-200077, &description, "qvbevfp", "tOutputLimitVerifyingExpression", 0);
}

// Copies bytes because a sample at an arbitrary byte offset may not be aligned for T.
template <class T> double load(const u8* bytes)
{
    T raw;
    std::memcpy(&raw, bytes, sizeof raw);
    return raw;
}

template <class T> void store(double value, u8* bytes)
{
    // Halves round away from zero, so 2.5 becomes 3; 70000 as u16 becomes 65535.
    const T raw = nQVBIM100::convertNumber<T>(std::round(value)); // ends at the limits of T
    std::memcpy(bytes, &raw, sizeof raw);
}
}

// --- input

double tInputDataSpecification::evaluate(const u8* scan) const
{
    const u8* const sample = scan + byteOffset;
    switch (dataType) {
    case kRawU16: return load<u16>(sample);
    case kRawI16: return load<i16>(sample);
    case kRawU32: return load<u32>(sample);
    case kRawI32: return load<i32>(sample);
    default: return 0;
    }
}

double tInputPolynomialScaleExpression::evaluate(const u8* scan) const
{
    return evaluatePolynomial(coefficients, evaluateOrZero(input, scan));
}

// Below the first breakpoint the first piece goes on.
double tInputPieceWisePolynomialScaleExpression::evaluate(const u8* scan) const
{
    // Without this, pieces.size() - 1 would wrap around and the index would run off the empty
    // vector.
    if (pieces.empty()) return 0;
    const double x = evaluateOrZero(input, scan);
    // Breakpoints must ascend. With {0, 10}, x = 10 has reached 2 and takes piece 1, 9.9 takes
    // piece 0, and so does -5. Surplus breakpoints end at the last piece.
    const auto above = std::ranges::upper_bound(breakpoints, x);
    const std::size_t reached = static_cast<std::size_t>(above - breakpoints.begin());
    return evaluatePolynomial(pieces[std::min(reached ? reached - 1 : 0, pieces.size() - 1)], x);
}

double tInputLinearScaleExpression::evaluate(const u8* scan) const
{
    return factor * evaluateOrZero(input, scan) + offset;
}

double tInputSubtractExpression::evaluate(const u8* scan) const
{
    return evaluateOrZero(minuend, scan) - evaluateOrZero(subtrahend, scan);
}

// --- output

void tOutputLimitVerifyingExpression::write(double value, u8* scan, tStatus2& status) const
{
    if (status.code < 0) return;
    if (!(value >= scaledMin && value <= scaledMax)) // a NaN is refused, too
        return reportOutside(value, scaledMin, scaledMax, status);
    // Full scale does not run over the last code.
    if (output) output->write(std::min(std::max(value, coercedMin), coercedMax), scan, status);
}

void tOutputLinearScaleExpression::write(double value, u8* scan, tStatus2& status) const
{
    if (status.code >= 0 && output) output->write(slope * value + intercept, scan, status);
}

void tOutputDataSpecification::write(double value, u8* scan, tStatus2& status) const
{
    if (status.code < 0) return;
    u8* const sample = scan + byteOffset;
    switch (dataType) {
    case kRawU16: return store<u16>(value, sample);
    case kRawI16: return store<i16>(value, sample);
    case kRawU32: return store<u32>(value, sample);
    case kRawI32: return store<i32>(value, sample);
    // An unknown type is an error here and leaves the scan untouched, whereas evaluate gives 0 for
    // it.
    default: status.code = -50150;
    }
}

// --- buffers

u32 getDefaultContinuousBufferSize(double rate, tStatus2& status)
{
    constexpr double kLeast = 1000, kMost = 1000000;
    if (status.code < 0) return 0;
    // Rates of 0, 50 or NaN fail the comparison and give 1000; 2500000 gives 1000000. Clipping
    // comes before the cast, which is undefined for values beyond u32.
    return static_cast<u32>(rate > kLeast ? std::min(rate, kMost) : kLeast);
}
}
