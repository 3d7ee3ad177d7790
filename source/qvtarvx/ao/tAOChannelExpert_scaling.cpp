// From the user's values to the samples of the converter.
#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvx/ao/iAOCalibrationDataRetriever.h"
#include "source/qvtarvx/ao/tAOChannelExpert.h"

#include <cmath>

namespace nQVUJX100 {
static constexpr tErrorSource kSource{"source/qvtarvx/ao/tAOChannelExpert"};

// Returns the head of a chain that runs from limiter through calibrated and nominal to sample. The
// links are made in buildOutputExpression, so that has to come first.
nQVFENQ200::iOutputExpression* tAOChannelExpert::getOutputExpression(u32& changed, tStatus2&)
{
    changed = 1;
    return &limiter;
}

void tAOChannelExpert::buildOutputExpression(u32 stream, u32 byteOffset, tStatus2& status)
{
    if (!isReady(status)) return;
    if (site.calibration)
        allocating(status.code, [&] { connectScaling(stream, byteOffset, status); });
    else
        kSource.report(status, -50004, 310);
    addChannelNameToStatus(status);
}

// Needs a successful verify, as it reads outputRange, limits and isBipolar. Sets up the chain from
// its end to its head, and links the limiter after the last status check.
void tAOChannelExpert::connectScaling(u32 stream, u32 byteOffset, tStatus2& status)
{
    const double highest = getHighestValue(status);
    if (status.code < 0) return;
    const bool isMapped = isMemoryMapped.getCoercedValue(status) == 1;
    const bool isSigned = isBipolar && !getBoard().hasUnsignedCodes;
    // Memory-mapped output has a primitive of its own, where the sample starts at byte 0 instead
    // of its place in the stream.
    sample.setStreamPrimitiveID(isMapped ? memoryMapped.getRuntimeID() : stream);
    sample.setByteOffset(isMapped ? 0 : byteOffset);
    sample.setDataType(isSigned ? nQVFENQ200::kRawI16 : nQVFENQ200::kRawU16);

    iAOCalibrationDataRetriever& calibration = *site.calibration;
    // Codes per volt or ampere: -10..10 with 16 bits gives 65536 / 20 = 3276.8. These fields are
    // filled before the retriever is asked for its results.
    calibration.nominalGain = 1.0 / getCodeWidth(status);
    calibration.nominalOffset = 0.0;
    calibration.offsetValue = offset.value.getCoercedValue(status);
    std::vector<double> coefficients;
    calibration.getCoefficients(coefficients, static_cast<u32>(reference.getCode(status)), index, status);
    // The constant and the factor are both read below, so two coefficients are the minimum.
    if (status.code < 0 || coefficients.size() < 2) return;
    const double constant = coefficients[0], factor = coefficients[1];
    const double gain = calibration.getGain(status), shift = calibration.getOffset(status);

    polynomial.setScalingValues(coefficients);
    calibrated.setScalingValues(factor, constant);
    calibrated.setOutputPtr(&nominal);
    nominal.setScalingValues(gain, shift);
    nominal.setOutputPtr(&sample);
    // Both linear steps in one: gain * (factor * v + constant) + shift. With gain 3276.8, factor
    // 1, constant 0.001 and shift 0, the terms are 3.2768 and 3276.8.
    derive(calibrationPolynomial, {gain * constant + shift, gain * factor}, status);

    // Current outputs cannot go below the current of code 0.
    const double low = limits.getMinimum(status), high = limits.getMaximum(status);
    // The calibrated line crosses zero at -constant / factor. With factor 1 and constant -0.001,
    // the lowest value is 0.001, even if the user's limit is 0.
    const double lowest = getBoard().isBipolar ? low : std::max(low, -constant / factor);
    if (status.code < 0) return;
    limiter.setScaledLimits(low, high);
    limiter.setCoercedScaledLimits(lowest, highest);
    limiter.setOutputPtr(&calibrated);
}

double tAOChannelExpert::getCodeCount() const
{
    return std::exp2(getBoard().resolutionBits);
}
double tAOChannelExpert::getCodeWidth(tStatus2& status)
{
    // The range with its offset has the same span as without, so the offset does not change the
    // width: 20 V over 65536 codes is about 0.000305 V.
    return outputRange.span(status) / getCodeCount();
}

// The last code stands one step below full scale. Calibrated ranges reach beyond it.
double tAOChannelExpert::getHighestValue(tStatus2& status)
{
    // A bipolar range spans twice its top, hence the 2. For -10..10 with 16 bits the factor is 1 -
    // 2 / 65536, so the highest value is about 9.999695, one code below 10.
    const double fullScale = 1.0 - (isBipolar ? 2.0 : 1.0) / getCodeCount();
    const double limit = limits.getMaximum(status), top = outputRange.getMaximum(status);
    const u32 capsFullScale = getBoard().capsFullScale;
    if (reference.isExternal(status) || capsFullScale == 1) return std::min(limit, fullScale * top);
    if (capsFullScale != 0) kSource.report(status, -50003, 345);
    // Without the cap the verified limit stands, except with an external offset when the range
    // ends at or below that limit.
    return offset.isExternal(status) && top <= limit ? fullScale * limit : limit;
}

// ------------------------------------------------------------------------------- codes without calibration

double tAOChannelExpert::scaleForward(double value, u32, u32, u32*, tStatus2& status)
{
    // The width comes from outputRange, so the settings are verified first. Neither offset nor
    // calibration enters: at -10..10 and 16 bits, code 16384 gives 5 V.
    verify(status);
    const double scaled = status.code < 0 ? 0.0 : value * getCodeWidth(status);
    addChannelNameToStatus(status);
    return scaled;
}

double tAOChannelExpert::scaleReverse(double value, u32, u32, u32*, tStatus2& status)
{
    verify(status);
    // The inverse of scaleForward: 5 V gives 16384 in the same range. The result is neither
    // rounded nor limited.
    const double code = status.code < 0 ? 0.0 : value / getCodeWidth(status);
    addChannelNameToStatus(status);
    return code;
}
}
