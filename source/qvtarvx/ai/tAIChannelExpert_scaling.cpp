// From the raw samples of a channel to the user's values.
#include "source/qvtarvx/ai/iAICalibrationDataRetriever.h"
#include "source/qvtarvx/ai/tAIChannelExpert.h"

namespace nQVUJX100 {
u32 tAIChannelExpert::getRawSampleSize(bool isBuffered, i32 mechanism, const tStatus2& status) const
{
    if (status.code < 0 || isExcluded) return 0;
    // Only unbuffered transfers by DMA use the alternate size; buffered DMA and the other
    // mechanisms use the normal one.
    const bool isImmediateDMA = !isBuffered && mechanism == nQVBEVA100::kTransferByDMA;
    return isImmediateDMA ? site.board->ai->transfers->alternateSampleSize
                          : site.board->ai->samples->sampleSize;
}

u32 tAIChannelExpert::updateRawSampleSize(bool isBuffered, i32 mechanism, const tStatus2& status)
{
    if (status.code < 0) return 0;
    const u32 size = getRawSampleSize(isBuffered, mechanism, status);
    // The data type chosen in getRawDataType depends on the size, so a new size makes
    // buildInputScaling connect the chain again. For that, this method has to run first.
    if (size != rawSampleSize) isChainOutdated = true;
    rawSampleSize = size;
    return size;
}

nQVFENQ200::iInputExpression* tAIChannelExpert::getScaledInputExpression(u32& changed, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    // Comes before the test for exclusion, so the reference is refreshed for channels without an
    // expression of their own too.
    autoZero.refreshReference(changed, status);
    if (isExcluded) return nullptr;
    // A rebuilt chain is announced once: the flag is cleared on reading. A value that is already
    // in changed is never reset here, so one variable can collect the changes of several channels.
    if (isChainNew) changed = 1;
    isChainNew = false;
    return currentInput;
}

// byteOffset goes in as the place of this channel in the raw data and comes out as that of the
// next: two channels of 2 bytes take it from 0 to 2 to 4. An excluded channel leaves it as it is.
void tAIChannelExpert::buildInputScaling(u32 stream, u32& byteOffset, tStatus2& status)
{
    if (status.code < 0 || isExcluded) return;
    const bool isAutoZeroNew = !autoZero.mode.verified || autoZero.isAutoZeroMode10244(status);
    // A sample that has moved to another stream or offset needs a new chain, even if the settings
    // of the channel are the same.
    if (rawSample.getStreamPrimitiveID() != stream || rawSample.getByteOffset() != byteOffset ||
        (isAutoZeroNew && site.getFrontEnd().autoZero >= 0))
        isChainOutdated = true;
    if (isChainOutdated) {
        if (scanning) scanning->setByteOffset(byteOffset, status);
        // The coefficients and the data type must be ready before connectScaling, which copies
        // them into the chain and passes the type on to the scanning part.
        computeCoefficients(status);
        rawSample.setStreamPrimitiveID(stream);
        rawSample.setByteOffset(byteOffset);
        rawSample.setDataType(getRawDataType(status));
        connectScaling(status);
        // After a failure the chain stays outdated, so the next call builds it again.
        isChainOutdated = status.code < 0;
        isChainNew = true;
    }
    // Done for unchanged chains too, or the channels behind this one would read from the wrong
    // place.
    byteOffset += rawSampleSize;
    addChannelNameToStatus(status);
}

void tAIChannelExpert::computeCoefficients(tStatus2& status)
{
    if (!site.calibration) return;
    tNominalScale& nominal = site.calibration->nominal;
    // The nominal scale has to be complete before getCoefficients is called, because it belongs to
    // the object that answers that call. The user's offset is multiplied by the gain per code:
    // with a gain of 0.5 an offset of 10 becomes 5.
    nominal.gain = interval.getGain() / rawCodeFactor;
    nominal.hasUserOffset = userOffset.isAttributeValueSet();
    nominal.offset = nominal.hasUserOffset ? nominal.gain * userOffset.getCoercedValue(status) : 0.0;
    constexpr u32 kWithoutFilter = 1, kWithFilter = 2;
    const u32 mode = filter.enable.getCoercedValue(status) ? kWithFilter : kWithoutFilter;
    coefficients.clear();
    site.calibration->getCoefficients(coefficients, interval.getRange(), mode,
                                      terminal.getPhysicalChannelName(), status);
}

// Codes are signed when the range goes below zero.
u32 tAIChannelExpert::getRawDataType(tStatus2& status)
{
    // A range from -10 gives signed codes and one from 0 unsigned codes. A board with unsigned
    // data gets unsigned codes for both, unless it is an alternate device.
    const bool isSigned = interval.low.getCoercedValue(status) < 0 &&
                          (site.isAlternateDevice || !site.board->ai->hasUnsignedData);
    // Both the converter and the stored size must fit: 16-bit codes that are stored in 4 bytes are
    // read as 32-bit values.
    const bool isShort = site.getConverter().resolutionBits <= 16 && rawSampleSize <= 2;
    if (isShort) return isSigned ? nQVFENQ200::kRawI16 : nQVFENQ200::kRawU16;
    return isSigned ? nQVFENQ200::kRawI32 : nQVFENQ200::kRawU32;
}

void tAIChannelExpert::connectScaling(tStatus2& status)
{
    if (status.code < 0) return;
    // currentInput marks the end of the chain while it grows: the raw sample, one of the two
    // polynomials, the auto zero and, where factors apply, the excitation scale.
    if (hasTwoPieces(status)) {
        splitPolynomial();
        piecewisePolynomial.setInputPtr(&rawSample);
        currentInput = &piecewisePolynomial;
    } else {
        correctScopeInput(status);
        polynomial.setScalingValues(coefficients);
        polynomial.setInputPtr(&rawSample);
        currentInput = &polynomial;
    }
    // Comes after the split or the scope correction, so that the user sees the coefficients that
    // are really in use.
    recordCoefficients(status);
    if (scanning) scanning->setRawDataType(rawSample.getDataType(), status);
    autoZero.wrapInput(currentInput, status);
    if (!excitation.getFactors().isApplied) return;
    excitationScale.setInputPtr(currentInput);
    excitationScale.setScalingValues(excitation.getFactors().actual, 0.0);
    currentInput = &excitationScale;
}

// Some converters measure referenced inputs with the upper half of their codes only.
bool tAIChannelExpert::hasTwoPieces(tStatus2& status)
{
    constexpr u32 kWholeInputsFrom = 8, kMixedModels[] = {0x72CC, 0x72F3};
    if (site.isAlternateDevice || site.getConverter().takesSinglePieces ||
        terminal.getMeasurement(status).terminalConfiguration != kReferencedSingleEnded)
        return false;
    const bool isMixed = std::ranges::find(kMixedModels, site.board->productID) != std::end(kMixedModels);
    // The mixed models have two pieces on inputs 0 to 7 only: input 7 is split and input 8 is not.
    // On other boards that get this far all inputs are split.
    return !isMixed || terminal.computeOwnInputCodes(status).positive < kWholeInputsFrom;
}

void tAIChannelExpert::splitPolynomial()
{
    constexpr double kBreakpoint = 32768.0;
    // For a bitCount of 12 the shift is 3, and the masks below give 65528 and 32760, so the slope
    // grows by about 2.0002. Code 32768 then yields what code 0 did, and 65528 keeps its value.
    // From 15 bits on nothing is shifted.
    const u32 codes = 0xFFFFu << (15 - std::min(site.getConverter().bitCount, 15u));
    if (coefficients.size() > 1) {
        coefficients[1] *= static_cast<double>(codes & 0xFFFF) / (codes & 0x7FFF);
        // Needs the slope that was just stretched. Both lines change the coefficients in place, so
        // a second run without fresh ones would stretch them twice.
        coefficients[0] -= coefficients[1] * kBreakpoint;
    }
    piecewisePolynomial.setScalingValues({{0.0}, coefficients}, {0.0, kBreakpoint});
}

void tAIChannelExpert::correctScopeInput(tStatus2& status)
{
    const tWString& input = terminal.getPhysicalChannelName();
    if (!site.board->ai->isLabStation || !site.scopeCorrection ||
        (input != u"scopeCh0" && input != u"scopeCh1"))
        return;
    std::vector<double> correction;
    site.scopeCorrection->getCorrection(correction, input, status);
    if (correction.empty() || coefficients.empty()) return;
    // The factor is applied before the offset, which must not be multiplied: {1, 3} with a
    // correction of {0.5, 2} becomes {2.5, 6}.
    for (double& coefficient : coefficients) coefficient *= correction.back();
    coefficients[0] += correction.front();
}

// For the user, in amperes where the channel measures a current.
void tAIChannelExpert::recordCoefficients(tStatus2& status)
{
    // A copy, because the division by the shunt's ohms is for the record only; the chain keeps its
    // own coefficients. With 250 ohms a slope of 0.5 is recorded as 0.002.
    std::vector<double> recorded = coefficients;
    const tAICurrentCaps* const current = site.getFrontEnd().current;
    if (current && current->range)
        for (double& coefficient : recorded) coefficient /= current->ohms;
    derive(calibrationPolynomial, recorded, status);
}
}
