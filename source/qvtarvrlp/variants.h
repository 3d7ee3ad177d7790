// The building blocks of the product table: what the boards share, by variant A, B, C and so on.
#pragma once

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

extern const tAICaps kAIVariants[12];             // A to L
extern const tAOCaps kAOVariants[10];             // A to J
extern const tTerminalCaps kTerminalVariants[21]; // A to U

// The AI ranges, all symmetric about zero.
inline constexpr tScaledRange kRange10V{{-10, 0, kVolts}, {10, 0, kVolts}};
inline constexpr tScaledRange kRange5V{{-5, 0, kVolts}, {5, 0, kVolts}};
inline constexpr tScaledRange kRange2V{{-2, 0, kVolts}, {2, 0, kVolts}};
inline constexpr tScaledRange kRange1V{{-1, 0, kVolts}, {1, 0, kVolts}};
inline constexpr tScaledRange kRange500mV{{-500, -3, kVolts}, {500, -3, kVolts}};
inline constexpr tScaledRange kRange200mV{{-200, -3, kVolts}, {200, -3, kVolts}};
inline constexpr tScaledRange kRange100mV{{-100, -3, kVolts}, {100, -3, kVolts}};
inline constexpr tScaledRange kRange20mA{{-20, -3, kAmperes}, {20, -3, kAmperes}};
