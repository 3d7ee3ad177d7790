// The code lists that channels share. A channel's kind is told by which of them it has.
#pragma once

#include "source/qvtarvrlp/channelCaps.h"

template <u32... codes> inline constexpr u32 kCodes[] = {codes...};

// Terminal configurations, in the order in which they are offered.
inline constexpr tCodeList kAllConfigurations{kCodes<0, 3, 2>};
inline constexpr tCodeList kSingleEndedConfigurations{kCodes<3, 2>};
inline constexpr tCodeList kDifferentialOnly{kCodes<0>};
inline constexpr tCodeList kReferencedOnly{kCodes<2>};
inline constexpr tCodeList kNoConfigurations{kCodes<4>};

// Usage types.
inline constexpr tCodeList kInputUsages{kCodes<0, 2, 3, 4, 5, 6, 7, 8, 10>};
inline constexpr tCodeList kCurrentInputUsages{kCodes<0>};
inline constexpr tCodeList kCalibrationInputUsages{kCodes<8, 4>};
inline constexpr tCodeList kCurrentOutputUsages{kCodes<20>};
inline constexpr tCodeList kVoltageOutputUsages{kCodes<21>};
inline constexpr tCodeList kDigitalUsages{kCodes<40, 41>};
inline constexpr tCodeList kFirstCounterUsages{kCodes<23, 24, 25, 26, 27, 28, 32, 33, 37, 38, 39>};
inline constexpr tCodeList kSecondCounterUsages{kCodes<23, 24, 25, 26, 27, 28, 37, 38, 39>};
inline constexpr tCodeList kFrequencyOutputUsages{kCodes<37>};

// Channels of other instruments, which no board of the table has.
inline constexpr tCodeList kMultimeterUsages{kCodes<0, 1, 2, 5, 6, 7, 8, 9>};
inline constexpr tCodeList kScopeUsages{kCodes<8>};
inline constexpr tCodeList kProbeUsages{kCodes<8>};
