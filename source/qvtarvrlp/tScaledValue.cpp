/*
 * Compares and converts values stored as an integer mantissa with a power-of-ten exponent and a
 * unit. Equality stays in integers: two values are brought to the same exponent, then their
 * mantissas are compared. Range and tagged comparisons build on that, while conversion to double
 * is separate.
 */
#include "source/qvtarvrlp/tScaledValue.h"

#include "platform/qvkwalp/statusCode.h"

#include <limits>

void tScaledValue::align(tScaledValue& a, tScaledValue& b, i32& status)
{
    if (status < 0) return;
    tScaledValue& coarse = a.exponent > b.exponent ? a : b;
    const tScaledValue& fine = a.exponent > b.exponent ? b : a;
    constexpr i64 kLargest = std::numeric_limits<i32>::max();

    i64 mantissa = coarse.mantissa;
    i32 exponent = coarse.exponent;
    // Only the coarser value is rescaled, as that loses no digits: 10 with exponent 0 becomes
    // 10000 with exponent -3. The loop stops once the mantissa leaves the i32 range, so the i64
    // cannot overflow.
    while (exponent > fine.exponent && -kLargest - 1 <= mantissa && mantissa <= kLargest) {
        mantissa *= 1000;
        exponent -= 3;
    }
    // Exponents whose difference is no multiple of 3 step past each other and end here.
    if (exponent != fine.exponent || mantissa < -kLargest - 1 || mantissa > kLargest) {
        status = mergeStatusCode(status, -50150);
        return;
    }
    coarse.mantissa = static_cast<i32>(mantissa);
    coarse.exponent = fine.exponent;
}

bool tScaledValue::equals(const tScaledValue& a, const tScaledValue& b, i32& status)
{
    if (a.unit != b.unit) return false;
    // Aligning changes its arguments, hence the copies.
    tScaledValue x = a, y = b;
    align(x, y, status);
    return x.mantissa == y.mantissa;
}

bool tScaledValue::rangeEquals(const tScaledRange& a, const tScaledRange& b, i32& status)
{
    return equals(a.low, b.low, status) && equals(a.high, b.high, status);
}

bool tScaledValue::rangeEqualsPtr(const tScaledRange* a, const tScaledRange* b, i32& status)
{
    return a && b && rangeEquals(*a, *b, status);
}

double scaleByPowerOfTenExponent(const tScaledValue& value)
{
    const double mantissa = value.mantissa;
    switch (value.exponent) {
    case -15: return mantissa * 1e-15;
    case -12: return mantissa * 1e-12;
    case -9: return mantissa * 1e-9;
    case -6: return mantissa * 1e-6;
    case -3: return mantissa * 1e-3;
    case 3: return mantissa * 1e3;
    case 6: return mantissa * 1e6;
    default: return mantissa;
    }
}

bool taggedValueEquals(const tTaggedValue& a, const tTaggedValue& b, i32& status)
{
    return a.kind == b.kind && tScaledValue::equals(a.value, b.value, status);
}

bool taggedValueEqualsNullSafe(const tTaggedValue* a, const tTaggedValue* b, i32& status)
{
    return a && b && taggedValueEquals(*a, *b, status);
}
