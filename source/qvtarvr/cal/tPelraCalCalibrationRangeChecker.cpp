/*
 * Decides whether calibration results are plausible and whether an output can reach its whole
 * range. Measured values are held against the limits in the board's calibration ranges, found by
 * input range or by the id of an output range. For clipping, the ends of the output range are
 * turned into codes by gain and offset and compared with the codes that the DAC has. A failed
 * status makes the checks answer false.
 */
#include "source/qvtarvr/cal/tPelraCalCalibrationRangeChecker.h"

#include "source/qvtarvp/eeprom/calibrationItems.h"

#include <cmath>

namespace nQVUJR100 {
using namespace nQVUJP100; // items and ranges of a calibration

template <class Entry> static bool isWithin(double value, const Entry* entry, tLimitedResult result)
{
    // No entry means no limits to meet, and the value is refused. So is one that lies exactly on a
    // limit, or a NaN.
    if (!entry) return false;
    const tCalLimits& limits = entry->limits.*result;
    return limits.lower < value && value < limits.upper;
}

bool checkAIValue(double value, const tScaledRange& range, tLimitedResult result,
                  const tDeviceCapabilityRecord& record, tStatus2& status)
{
    if (status.code < 0) return false;
    return isWithin(value, tCalRanges::findByRange(record.calibration->ranges, &range, status), result);
}

bool checkAOValue(double value, u32 outputRange, tLimitedResult result, const tDeviceCapabilityRecord& record,
                  tStatus2& status)
{
    if (status.code < 0) return false;
    return isWithin(value, tCalRanges::findById(record.calibration->ranges, outputRange, status), result);
}

tBounds getAORangeBounds(u32 outputRange, bool isBipolar, const tDeviceCapabilityRecord& record,
                         tStatus2& status)
{
    if (status.code < 0) return {};
    const tAOCurrentCaps* current = record.ao->current;
    const auto range =
        std::ranges::find(kCalibratedOutputRanges, outputRange, &tCalibratedRange::outputRange);
    double high = 0.0;
    // An enabled current output takes precedence, whatever outputRange says.
    if (current && current->enabled)
        high = current->upperBound;
    else if (range != kCalibratedOutputRanges.end())
        high = scaleByPowerOfTenExponent(range->range.high);
    else
        status.code = mergeStatusCode(status.code, -200157);
    return {isBipolar ? -high : 0.0, high};
}

tBounds getDACCodeBounds(u32 resolutionBits, bool isBipolar)
{
    const double count = std::ldexp(1.0, static_cast<i32>(resolutionBits));
    // 16 bits give -32768 to 32767 when bipolar and 0 to 65535 when not.
    return isBipolar ? tBounds{-count / 2, count / 2 - 1} : tBounds{0.0, count - 1};
}

// True means that nothing is clipped.
bool checkAOClipping(double gain, double offset, u32 outputRange, bool isBipolar,
                     const tDeviceCapabilityRecord& record, tStatus2& status)
{
    constexpr double kRounding = 0.5;
    const tBounds range = getAORangeBounds(outputRange, isBipolar, record, status);
    if (status.code < 0) return false;
    const tBounds codes =
        getDACCodeBounds(record.ao->resolutionBits, isBipolar && !record.ao->hasUnsignedCodes);
    // Half a code is allowed, as it still rounds to the last one. With 16 signed bits and a range
    // of 10, a gain of 3200 and an offset of 100 give 32100 and fit; a gain of 3276.8 without
    // offset gives 32768, beyond 32767.5.
    const bool fitsAbove = gain * range.high + offset < codes.high + kRounding;
    const bool fitsBelow = gain * range.low + offset > codes.low - kRounding;
    // The lower end counts only on boards with bipolar outputs.
    return fitsAbove && (fitsBelow || !record.ao->isBipolar);
}
}
