// A physical quantity in whole numbers: mantissa x 10^exponent of a unit; and pairs of them, the ranges.
//
//     constexpr tScaledRange kTenVolts{{-10, 0, kVolts}, {10, 0, kVolts}};
//     if (tScaledValue::rangeEquals(range, kTenVolts, status.code)) ...
#pragma once

#include "includes/qvhavr/fields.h"

enum tUnit : u16 {
    kVoltsPerVolt = 0xFFFE,
    kDecibels = 0xFFFF,
    kNoUnit = 0,
    kVolts = 1,
    kAmperes = 2,
    kVoltsRMS = 3,
    kAmperesRMS = 4,
    kOhms = 5,
};

struct tScaledRange;

struct tScaledValue {
    i32 mantissa = 0;
    i16 exponent = 0; // a multiple of 3
    u16 unit = kVolts;

    // Brings two values to a common exponent. When that is impossible both stay, with -50150.
    static void align(tScaledValue& a, tScaledValue& b, i32& status);

    // Equality by value: 500 x 10^-3 V is 500000 x 10^-6 V. With an error in the status the mantissas are
    // compared as they stand.
    static bool equals(const tScaledValue& a, const tScaledValue& b, i32& status);
    static bool rangeEquals(const tScaledRange& a, const tScaledRange& b, i32& status);
    static bool rangeEqualsPtr(const tScaledRange* a, const tScaledRange* b, i32& status); // null equals none

    static bool isNegative(const tScaledValue& value) { return value.mantissa < 0; }

    bool operator==(const tScaledValue& other) const
    {
        i32 scratch = 0;
        return equals(*this, other, scratch);
    }
    auto fields(auto&& visit) { return visit(mantissa, exponent, streamedAs<i16>(unit)); }
};

// The default is the range that stands for "none chosen": 0 V to 0 V.
struct tScaledRange {
    tScaledValue low, high;

    auto fields(auto&& visit) { return visit(low, high); }
};

// A scaled value with a kind in front, such as an excitation.
struct tTaggedValue {
    u32 kind = 0;
    tScaledValue value;

    auto fields(auto&& visit) { return visit(streamedAs<i32>(kind), value); }
};

// The value as a double. Exponents other than -15, -12, -9, -6, -3, 3 and 6 count as 0.
double scaleByPowerOfTenExponent(const tScaledValue& value);

bool taggedValueEquals(const tTaggedValue& a, const tTaggedValue& b, i32& status);
bool taggedValueEqualsNullSafe(const tTaggedValue* a, const tTaggedValue* b, i32& status);
