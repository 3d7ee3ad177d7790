// Tells whether the results of a calibration are plausible for the board.
#pragma once

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
// Each result has limits of its own; a value on a limit is outside.
using tLimitedResult = tCalLimits tCalRangeLimits::*; // &tCalRangeLimits::gain, &tCalRangeLimits::offset
bool checkAIValue(double value, const tScaledRange& range, tLimitedResult result,
                  const tDeviceCapabilityRecord& record, tStatus2& status);
bool checkAOValue(double value, u32 outputRange, tLimitedResult result, const tDeviceCapabilityRecord& record,
                  tStatus2& status);

// Volts (amperes on current outputs) and codes from end to end.
struct tBounds {
    double low = 0.0, high = 0.0;
};
tBounds getAORangeBounds(u32 outputRange, bool isBipolar, const tDeviceCapabilityRecord& record,
                         tStatus2& status);
tBounds getDACCodeBounds(u32 resolutionBits, bool isBipolar);

// Can the converter still reach the ends of the range, where code = gain * volts + offset?
bool checkAOClipping(double gain, double offset, u32 outputRange, bool isBipolar,
                     const tDeviceCapabilityRecord& record, tStatus2& status);
}
