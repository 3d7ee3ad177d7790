/*
 * Turns stored calibration into polynomial coefficients for a range, a mode and a channel.
 * loadCalibrationData reads one set per converter and corrects the polynomial orders;
 * getCoefficients then combines the mode's polynomial with the range's line and replaces results
 * outside the board's limits. An alternate device skips the stored sets and gets a nominal line
 * computed from range and resolution. The store must be opened by initialize before either call.
 */
#include "source/qvtarvx/ai/tPelraCalAICalibrationDataRetriever.h"

#include "source/qvtarvp/eeprom/calibrationItems.h"
#include "source/qvtarvrlp/rangeComparisons.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ai/tPelraCalAICalibrationDataRetriever"};

// The position of a range among those that a calibration covers, the widest first.
constexpr std::size_t kNotCalibrated = std::size(nQVUJP100::kCalibratedRanges);
// Returns kNotCalibrated, one past the last position, when no range matches. Error codes from the
// comparison go into a throwaway variable and never reach the caller's status.
std::size_t findCalibratedRange(const tScaledRange& range)
{
    i32 dropped = 0;
    const auto isWanted = [&](const auto& known) {
        return tScaledValue::rangeEquals(known.range, range, dropped);
    };
    const auto* const first = std::begin(nQVUJP100::kCalibratedRanges);
    return std::find_if(first, std::end(nQVUJP100::kCalibratedRanges), isWanted) - first;
}

bool isWithin(double value, const tCalLimits& limits)
{
    // A NaN fails both comparisons and so counts as outside.
    return value >= limits.lower && value <= limits.upper;
}
}

tPelraCalAICalibrationDataRetriever::tPelraCalAICalibrationDataRetriever() : store(kSource) {}

void tPelraCalAICalibrationDataRetriever::loadCalibrationData(tStatus2& status)
{
    // Without data the sets stay empty, and findSet later reports -200157.
    if (!store.hasData(status)) return;
    // The outputs' data follow and stay unread.
    std::vector<tSet> loaded;
    if (!allocating(status.code, [&] { loaded.resize(store.getBoard()->ai->converterCount); })) return;
    // Reads into a local vector, so a failed read leaves the sets of an earlier load in place.
    store.read(loaded.data(), static_cast<u32>(loaded.size() * sizeof(tSet)), status);
    if (status.code < 0) return;
    for (tSet& set : loaded) checkOrders(set, status);
    sets = std::move(loaded);
}

// Polynomials that the board does not need may be missing.
void tPelraCalAICalibrationDataRetriever::checkOrders(tSet& set, tStatus2& status) const
{
    const tCalRanges& expected = *store.getBoard()->calibration->ranges;
    for (u32 index = 0; index < std::size(set.polynomials); ++index) {
        u32& order = set.polynomials[index].order;
        if (order == expected.inputOrder) continue;
        const bool isRequired = index < expected.requiredInputs;
        // getCoefficients loops up to this order. A required polynomial gets the expected order
        // and a warning, while an optional one drops to 0 and contributes just its constant.
        order = isRequired ? expected.inputOrder : 0;
        if (isRequired) kSource.report(status, 200016, 154);
    }
}

void tPelraCalAICalibrationDataRetriever::getCoefficients(std::vector<double>& coefficients,
                                                          const tScaledRange& range, u32 mode,
                                                          const tWString& physicalChannel, tStatus2& status)
{
    if (status.code < 0) return;
    if (store.isAlternateDevice()) return getNominalCoefficients(coefficients, range, status);
    const std::size_t position = findCalibratedRange(range);
    if (position == kNotCalibrated) return kSource.report(status, -200157, 361);
    // Modes count from 1 to 4. Mode 0 wraps to the largest u32 and fails the same test.
    if (mode - 1 >= std::extent_v<decltype(tSet::polynomials)>) return kSource.report(status, -200157, 379);
    const tSet* const set = findSet(physicalChannel, status);
    if (!set) return;

    const auto [gain, offset] = set->lines[kNotCalibrated - 1 - position];
    const tPolynomial& polynomial = set->polynomials[mode - 1];
    const std::size_t first = coefficients.size();
    const auto append = [&] {
        // Order n appends n + 1 coefficients behind those already in the vector. With gain 2,
        // offset 0.5 and a polynomial 1 + 3x the result is 2.5 and 6, the offset being added to
        // the constant below.
        for (u32 k = 0; k <= polynomial.order; ++k)
            coefficients.push_back(double{gain} * polynomial.coefficients[k]);
    };
    if (!allocating(status.code, append)) return;
    // A user offset takes the place of the calibrated constant entirely.
    coefficients[first] = nominal.hasUserOffset ? nominal.offset : coefficients[first] + offset;
    replaceUnlikely(coefficients, first, range, status);
}

// The set of the converter to which the channel belongs.
auto tPelraCalAICalibrationDataRetriever::findSet(const tWString& physicalChannel, tStatus2& status) const
    -> const tSet*
{
    // With several converters the trailing number of the channel name selects the set, so
    // "Dev1/ai3" takes set 3. A lone set serves every channel.
    const u32 index = sets.size() > 1 ? parseTrailingNumber(physicalChannel, status).value_or(0) : 0;
    if (status.code >= 0 && index < sets.size()) return &sets[index];
    kSource.report(status, -200157, 349);
    return nullptr;
}

// A calibration that gives values which no sound board has is not believed.
void tPelraCalAICalibrationDataRetriever::replaceUnlikely(std::vector<double>& coefficients,
                                                          std::size_t first, const tScaledRange& range,
                                                          tStatus2& status) const
{
    const tAICalRange* const entry =
        tCalRanges::findByRange(store.getBoard()->calibration->ranges, &range, status);
    if (!entry) return kSource.report(status, -50150, 318);
    const tCalLimits* const limits[] = {&entry->limits.offset, &entry->limits.gain};
    // Index 0 is the offset and 1 the gain. An offset that the user gave is not checked.
    for (std::size_t k = nominal.hasUserOffset ? 1 : 0; k < std::size(limits); ++k) {
        if (first + k >= coefficients.size() || isWithin(coefficients[first + k], *limits[k])) continue;
        coefficients[first + k] = limits[k]->nominal;
        // The higher terms were fitted together with the rejected value, so they are cleared too.
        // The minimum keeps the iterator inside the vector when only a constant was appended.
        std::fill(coefficients.begin() + std::min(first + 2, coefficients.size()), coefficients.end(), 0.0);
        kSource.report(status, 200041, 334);
    }
}

void tPelraCalAICalibrationDataRetriever::getNominalCoefficients(std::vector<double>& coefficients,
                                                                 const tScaledRange& range, tStatus2& status)
{
    if (!tCalRanges::findByRange(store.getBoard()->calibration->ranges, &range, status))
        return kSource.report(status, -50150, 211);
    const bool isKnown = findCalibratedRange(range) != kNotCalibrated;
    if (!isKnown) kSource.report(status, -201054, 236);
    // A 16-bit converter gives 65534 codes, so a range 20 V wide has a gain of about 0.000305 V a
    // code. A range outside the calibrated ones gets gain 0 and an error.
    const double codes = std::exp2(store.getBoard()->ai->timing->converter->resolutionBits) - 2;
    nominal.offset = 0.0;
    nominal.gain = isKnown ? rangeWidth(range, status.code) / codes : 0.0;
    allocating(status.code, [&] { coefficients.insert(coefficients.end(), {nominal.offset, nominal.gain}); });
}
}
