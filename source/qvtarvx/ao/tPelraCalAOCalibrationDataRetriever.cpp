/*
 * Turns the gain and offset stored for an analog output line into coefficients for scaling. load
 * fills channels from the store, getCoefficients then picks one line by reference and channel, and
 * its latest call also sets isNominal, on which getOffset and getGain depend. So the scaling sits
 * either in the coefficients or in those two getters, while the other side stays at offset 0 and
 * gain 1.
 */
#include "source/qvtarvx/ao/tPelraCalAOCalibrationDataRetriever.h"

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <cstring>

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ao/tPelraCalAOCalibrationDataRetriever"};

// Codes that the converter has for its references.
constexpr u32 kCalibratedReferences[] = {6, 5, 1, 0};          // in the order of the lines
constexpr u32 kExternalReferences[] = {2, 3, 4, 8, 9, 10, 11}; // terminals and other outputs

// A value outside its limits is replaced, not refused: 200042 is positive, so the tests for
// status.code < 0 let the work go on with the nominal value.
double replaceUnlikely(double value, const tCalLimits& limits, tStatus2& status)
{
    if (value >= limits.lower && value <= limits.upper) return value; // never true of NaN
    kSource.report(status, 200042, 61);
    return limits.nominal;
}
}

tPelraCalAOCalibrationDataRetriever::tPelraCalAOCalibrationDataRetriever() : store(kSource) {}

void tPelraCalAOCalibrationDataRetriever::load(tStatus2& status)
{
    if (!store.hasData(status)) return;
    const tCalibrationCaps& layout = *store.getBoard()->calibration;
    allocating(status.code, [&] {
        std::vector<u32> words(layout.aiWordCount + layout.aoWordCount);
        store.read(words.data(), static_cast<u32>(words.size() * sizeof(u32)), status);
        if (status.code < 0) return;
        std::vector<tChannel> loaded(store.getBoard()->ao->channelCount);
        // The channels start after the first aiWordCount words. A tChannel takes 52 bytes, that is
        // 13 words, so aoWordCount has to be at least 13 times channelCount.
        std::memcpy(loaded.data(), &words[layout.aiWordCount], loaded.size() * sizeof(tChannel));
        channels = std::move(loaded);
    });
}

void tPelraCalAOCalibrationDataRetriever::getCoefficients(std::vector<double>& coefficients, u32 reference,
                                                          u32 channel, tStatus2& status)
{
    if (status.code < 0) return;
    isNominal = std::ranges::find(kExternalReferences, reference) != std::end(kExternalReferences);
    const tScale scale = isNominal ? tScale{} : getScale(reference, channel, status);
    if (status.code < 0) return;
    allocating(status.code, [&] { coefficients.insert(coefficients.end(), {scale.offset, scale.gain}); });
}

auto tPelraCalAOCalibrationDataRetriever::getScale(u32 reference, u32 channel, tStatus2& status) const
    -> tScale
{
    const auto* const known = std::ranges::find(kCalibratedReferences, reference);
    const bool hasLine = known != std::end(kCalibratedReferences) && channel < channels.size();
    if (!store.isAlternateDevice() && !hasLine) {
        kSource.report(status, -200157, 223);
        return {};
    }
    const tAOCalRange* const range =
        tCalRanges::findById(store.getBoard()->calibration->ranges, reference, status);
    if (!range) {
        kSource.report(status, -50150, 228);
        return {};
    }
    const auto& [offsets, gains] = range->limits;
    if (store.isAlternateDevice()) return {offsets.nominal, gains.nominal};
    // Only here is known used as a position, after the cases without a line have returned.
    // Reference 1 is at position 2 and so takes lines[2].
    const tLine& line = channels[channel].lines[known - kCalibratedReferences];
    const double offset = replaceUnlikely(line.offset, offsets, status);
    const double gain = replaceUnlikely(line.gain, gains, status);
    // offsetValue is taken off here because getOffset answers 0 for these references; for nominal
    // ones it does the same sum itself.
    return {offset - gain * offsetValue, gain};
}

double tPelraCalAOCalibrationDataRetriever::getOffset(const tStatus2& status) const
{
    return isNominal && status.code >= 0 ? nominalOffset - offsetValue * nominalGain : 0.0;
}

double tPelraCalAOCalibrationDataRetriever::getGain(const tStatus2& status) const
{
    if (status.code < 0) return 0.0;
    return isNominal ? nominalGain : 1.0;
}
}
