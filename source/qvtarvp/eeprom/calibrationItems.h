// The ranges that a calibration covers, and the numbers under which its results lie in the EEPROM.
#pragma once

#include "source/qvtarvrlp/variants.h"

namespace nQVUJP100 {
enum tCalibratedSubsystem : u32 { kCalibratedInputs = 1, kCalibratedOutputs = 2 };
enum tCalibrationItemNumber : u32 {
    kGainItem = 3, // of a range
    kOffsetItem = 4,
    kOrderItem = 5,       // of a polynomial
    kCoefficientItem = 4, // the constant one; the others follow downwards
};

struct tCalibratedRange {
    tScaledRange range;
    const char* name;
    u32 outputRange = 0; // of the outputs that are measured in it: tAOCalRange::id
};
inline constexpr tCalibratedRange kCalibratedRanges[] = {
    {kRange10V, "k10V_10V", 0},    {kRange5V, "k5V_5V", 1},       {kRange2V, "k2V_2V", 5},
    {kRange1V, "k1V_1V", 6},       {kRange500mV, "k500mV_500mV"}, {kRange200mV, "k200mV_200mV"},
    {kRange100mV, "k100mV_100mV"},
};
inline constexpr auto kCalibratedOutputRanges = std::span(kCalibratedRanges).first<4>();
}
