/*
 * Calibrates a board's converters and outputs by measuring known signals, fitting lines and
 * polynomials, and writing the checked results through the EEPROM manager. fitLinearity fills the
 * tables that a tReadout carries into measureCorrected, on which the gain, zero and reference
 * measurements rest. calibrateFromReference turns corrected codes into volts for one range;
 * measurePWMAmplitude uses its lines to express the pulse source in volts, and
 * calibrateRangeFromPWM divides those volts by the codes seen in another range. initialize has to
 * come first, because the steps use the managers and the record without checking the pointers. The
 * steps share one pulse source, so a measurement depends on the last duty set before it.
 */
#include "source/qvtarvr/cal/tPelraCalSWCalibrationLib.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tTimeoutTimer.h"
#include "includes/qvpellox/tGenericStatusDescription.h"
#include "platform/qvkwalp/reportKeys.h"
#include "source/qvtarvr/cal/managers/iAIRuntimeManager.h"
#include "source/qvtarvr/cal/managers/iAORuntimeManager.h"
#include "source/qvtarvr/cal/managers/iCalPWMRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvr/cal/tLM50CalibrationTemperature.h"
#include "source/qvtarvr/cal/tPelraCalCalibrationRangeChecker.h"

#include <cmath>

namespace nQVUJR100 {
using namespace nQVUJP100; // items and ranges of a calibration

static constexpr tErrorSource kSource{"source/qvtarvr/cal/tPelraCalSWCalibrationLib"};

// Keeps the pointers without taking ownership, so the managers and the record must outlive their
// use here. The acquisition divisor is not among the arguments and stays 0 until
// setAcquisitionDivisor is called.
void tPelraCalSWCalibrationLib::initialize(tTARVEEPROMRuntimeManager* eepromManager,
                                           iAIRuntimeManager* aiManager, iAORuntimeManager* aoManager,
                                           iCalPWMRuntimeManager* pwmManager,
                                           const tDeviceCapabilityRecord* deviceRecord, tStatus2& status)
{
    if (status.code < 0) return;
    eeprom = eepromManager;
    ai = aiManager;
    ao = aoManager;
    pwm = pwmManager;
    record = deviceRecord;
    // One row a converter: storeAIGainOffset and applyStoredGainOffset index the rows by converter
    // number without a check, so such a number must be below converterCount.
    allocating(status.code, [&] { storedLines.resize(record->ai->converterCount); });
}

// ------------------------------------------------------------------------------------ the source of pulses

static void waitMicroseconds(u64 duration, tStatus2& status)
{
    if (status.code < 0) return;
    tTimeoutTimer timer;
    timer.restart(duration, kMicroseconds, &status.code);
    timer.sleepUntilExpired(&status.code);
}

constexpr u64 kFullWait = 50000; // microseconds

// Returns the duty that whole ticks can give, not the one asked for, and callers calculate with
// the returned value. At 40 MHz and 8500 Hz a period has 4706 ticks; 90 percent of it is cut to
// 4235 ticks, a duty of 0.89992.
tPWMState tPelraCalSWCalibrationLib::setPWMDuty(double percent, double frequency, tStatus2& status,
                                                tPWMWait wait)
{
    if (status.code < 0) return {};
    // Adding 0.5 before the cast rounds to the nearest tick: 40 MHz / 11200 Hz = 3571.43 becomes
    // 3571. The frequency must not be 0, and a period of 0 ticks would spoil the division for the
    // duty below.
    const auto period = static_cast<u32>(pwmTimebase / frequency + 0.5);
    const auto high = static_cast<u32>(percent * 0.01 * period), low = period - high;
    const double duty = static_cast<double>(high) / period;
    // Low ticks go into the upper 16 bits and high ticks into the lower 16, so neither part may
    // exceed 65535. A lower frequency or a faster timebase brings the parts closer to that limit.
    pwm->writePulseSetting(low << 16 | (high & 0xFFFF), status);

    u64 duration = kFullWait;
    if (wait == kWaitForChange) {
        // The first stepped change has no earlier step to compare with and counts as a full swing,
        // 30000 microseconds by default. Later ones wait in proportion: from 162 to 291 of 4706
        // ticks the duty moves by 0.0274, which takes 822 microseconds.
        const double change = std::exchange(hasSteppedDuty, true) ? std::abs(lastDuty - duty) : 1.0;
        duration = static_cast<u64>(change * pwmSettleTime);
    }
    waitMicroseconds(duration, status);
    lastDuty = duty;
    return {duty, period};
}

// A setting of 0 has neither low nor high ticks. The full wait lets the source come to rest before
// the caller goes on.
void tPelraCalSWCalibrationLib::stopPWM(tStatus2& status)
{
    if (status.code < 0) return;
    pwm->writePulseSetting(0, status);
    waitMicroseconds(kFullWait, status);
}

// ------------------------------------------------------------------------------------------------- readings

tMeans tPelraCalSWCalibrationLib::acquireAverage(tInputPair inputs, const tScaledRange& range,
                                                 u32 sampleCount, std::span<const u32> converters,
                                                 tReadingKind kind, tStatus2& status)
{
    // Sized before the acquisition because readChannelAverages writes straight into this memory,
    // one mean for each entry of converters and in that order. An empty result stands for an
    // error, and callers that loop over the size of the result then do nothing.
    tMeans means;
    if (status.code < 0 || !allocating(status.code, [&] { means.resize(converters.size()); })) return {};
    ai->configureAcquisition({.positiveInput = inputs.positive,
                              .negativeInput = inputs.negative,
                              .range = range,
                              .clockDivisor = acquisitionDivisor,
                              .samplesPerChannel = sampleCount,
                              .channels = converters,
                              .filter = kind == kFiltered},
                             status);
    ai->readChannelAverages(means.data(), status);
    if (status.code < 0) means.clear();
    return means;
}

// Samples lie interleaved, one of each converter before the next round: with two converters, 0, 1,
// 0, 1. Each sample passes its polynomial before the averaging, since the mean of a curve is not
// the curve of the mean: the squares of 1 and 3 average 5, but the square of their mean is 4.
// sampleCount must not be 0, or the final division yields no number.
template <class Sample> static void averageScaled(const void* samples, u32 sampleCount,
                                                  std::span<const tPolynomial> polynomials,
                                                  std::span<double> means)
{
    const auto* next = static_cast<const Sample*>(samples);
    std::ranges::fill(means, 0.0);
    for (u32 i = 0; i < sampleCount; ++i)
        for (std::size_t c = 0; c < means.size(); ++c) means[c] += evaluate(polynomials[c], *next++);
    for (double& mean : means) mean /= sampleCount;
}

// Lets acquireAverage run the acquisition, then works through the same samples again in the
// manager's buffer. The raw means only lend their vector, whose size tells averageScaled how many
// converters there are; their values are overwritten. There must be a polynomial for each
// converter, in the same order.
tMeans tPelraCalSWCalibrationLib::acquireScaledAverage(std::span<const tPolynomial> polynomials,
                                                       tInputPair inputs, const tScaledRange& range,
                                                       u32 sampleCount, std::span<const u32> converters,
                                                       tReadingKind kind, tStatus2& status)
{
    tMeans means = acquireAverage(inputs, range, sampleCount, converters, kind, status);
    const void* samples = ai->getSampleBuffer(status);
    if (status.code < 0) return {};
    // The width of a sample is a property of the board. Reading the buffer with the wrong type
    // would mix neighbouring samples and run past the right end or stop short of it.
    if (record->ai->samples->sampleSize == sizeof(i16))
        averageScaled<i16>(samples, sampleCount, polynomials, means);
    else
        averageScaled<i32>(samples, sampleCount, polynomials, means);
    return means;
}

// Expects measured in ascending order and ideal at least as long. With measured {10, 20} and ideal
// {12, 18}, a reading of 14 becomes (4 * 18 + 6 * 12) / 10 = 14.4, one of 5 becomes 7 and one of
// 25 becomes 23.
double applyLinearityTable(double reading, std::span<const double> measured, std::span<const double> ideal,
                           tStatus2& status)
{
    if (status.code < 0) return reading;
    // Without this test the index of the last point would wrap around for an empty table.
    if (!measured.empty()) {
        const std::size_t last = measured.size() - 1;
        if (reading < measured[0]) return ideal[0] - measured[0] + reading;
        for (std::size_t j = 0; j < last; ++j) {
            const double from = measured[j], to = measured[j + 1];
            // The half-open interval gives a reading on a point to just one segment, and two equal
            // neighbours match nothing, so to - from is never 0 in the division. The last point
            // itself is left to the branch after the loop.
            if (from <= reading && reading < to)
                return ((reading - from) * ideal[j + 1] + (to - reading) * ideal[j]) / (to - from);
        }
        if (reading >= measured[last]) return ideal[last] - measured[last] + reading;
    }
    kSource.report(status, -200157, 241); // no points, or something that is not a number
    return reading;
}

// Corrects the mean, not the single samples, with the table at the converter's position in the
// readout; linearity is not indexed by converter number. The correction can fail after a good
// acquisition, hence the second look at the status before means are handed out.
tMeans tPelraCalSWCalibrationLib::measureCorrected(tInputPair inputs, const tScaledRange& range,
                                                   u32 sampleCount, const tReadout& readout, tStatus2& status)
{
    tMeans means = acquireAverage(inputs, range, sampleCount, readout.converters, readout.kind, status);
    for (std::size_t c = 0; c < means.size(); ++c) {
        const tLinearity& table = readout.linearity[c];
        means[c] = applyLinearityTable(means[c], table.measured, table.ideal, status);
    }
    if (status.code < 0) means.clear();
    return means;
}

// Codes that a converter would read more at a duty of 1 than at 0.
tMeans tPelraCalSWCalibrationLib::measureSwing(i32 source, const tScaledRange& range, const tPWMSwing& swing,
                                               const tReadout& readout, tStatus2& status,
                                               const tScaledRange* settlingRange)
{
    const tInputPair inputs{source, kAIGround};
    const double firstDuty = setPWMDuty(swing.firstDuty, swing.frequency, status).duty;
    // Only the act of reading matters here: the means are dropped, though an error still ends up
    // in status. It comes after the new duty and before the first reading that counts.
    if (settlingRange) measureCorrected(inputs, *settlingRange, swing.sampleCount, readout, status);
    tMeans codes = measureCorrected(inputs, range, swing.sampleCount, readout, status);
    const double secondDuty = setPWMDuty(swing.secondDuty, swing.frequency, status).duty;
    const tMeans second = measureCorrected(inputs, range, swing.sampleCount, readout, status);
    // Has to precede the loop, because after an error the second vector can be empty while the
    // first is not.
    if (status.code < 0) return {};
    // Dividing by the change of the duty makes swings at different duty pairs comparable: 8000
    // codes between 0.9 and 0.1 count as 10000. Any constant offset of the converter cancels in
    // the difference.
    for (std::size_t c = 0; c < codes.size(); ++c)
        codes[c] = (codes[c] - second[c]) / (firstDuty - secondDuty);
    return codes;
}

// What a converter reads when nothing is connected to it; the source runs, as in all other readings.
tMeans tPelraCalSWCalibrationLib::measureZero(const tScaledRange& range, u32 sampleCount,
                                              const tReadout& readout, tStatus2& status)
{
    // Changes the frequency and duty of the shared source. Readings that need another setting must
    // be finished before this call or set the source again.
    setPWMDuty(50.0, 30000.0, status);
    return measureCorrected({kAIGround, kAIGround}, range, sampleCount, readout, status);
}

// -------------------------------------------------------------------------------------------------- results

static const tCalibratedRange& getCalibratedRange(const tScaledRange& range, tStatus2& status)
{
    // Answers with a reference into the table itself, because callers subtract the start of the
    // table to get a column of storedLines. After an error the first entry is returned merely so
    // that the reference is valid; the status has to be looked at.
    for (const tCalibratedRange& known : kCalibratedRanges)
        if (tScaledValue::rangeEquals(known.range, range, status.code)) return known;
    kSource.report(status, -200157, 322);
    return kCalibratedRanges[0];
}

// Finds the input range in which an output of the given range is read back. An unknown output
// range is an error, and the entry returned with it has no meaning.
static const tCalibratedRange& getAIRangeForAORange(u32 outputRange, tStatus2& status)
{
    for (const tCalibratedRange& known : kCalibratedOutputRanges)
        if (known.outputRange == outputRange) return known;
    kSource.report(status, -200157, 345);
    return kCalibratedRanges[0];
}

// Names the result by joining the range's name with a suffix such as "_gain". Each caller passes a
// different line, so the report tells which check refused the value. An error already in status is
// left as it is.
static void reportImplausible(i32 code, u32 line, u32 channel, const tCalibratedRange& range,
                              const char* result, tStatus2& status)
{
    using enum nQVKWAL100::tReportKey;
    if (status.code < 0) return;
    nQVPELLOX_1_0::tGenericStatusDescription description;
    dropped([&](tStatus2& scratch) { description.addReportItem(kChannelItem, channel, scratch); });
    allocating(status.code,
               [&] { description.addStringItem(kConflictingValueItem, std::string(range.name) + result); });
    kSource.report(status, code, line, description);
}

void tPelraCalSWCalibrationLib::storePolynomial(const tPolynomial& polynomial, u32 converter,
                                                const tScaledRange& range, tReadingKind kind,
                                                tStatus2& status)
{
    // The items count downwards: the constant term goes to kCoefficientItem, the next coefficient
    // to the item one below. The kind is part of the key, so plain and filtered polynomials do not
    // overwrite each other.
    for (u32 i = 0; i < polynomial.size(); ++i)
        eeprom->writeCalibrationFloat({kCoefficientItem - i, kCalibratedInputs, converter, range, kind},
                                      static_cast<float>(polynomial[i]), status);
}

// Serves inputs and outputs alike, told apart by the subsystem in the key. Lines have no reading
// kind, so that part of the key is 0.
void tPelraCalSWCalibrationLib::storeLine(const tGainOffset& line, u32 subsystem, u32 channel,
                                          const tScaledRange& range, tStatus2& status)
{
    eeprom->writeCalibrationFloat({kGainItem, subsystem, channel, range, 0}, static_cast<float>(line.gain),
                                  status);
    eeprom->writeCalibrationFloat({kOffsetItem, subsystem, channel, range, 0},
                                  static_cast<float>(line.offset), status);
}

void tPelraCalSWCalibrationLib::storeAIGainOffset(const tGainOffset& line, u32 converter,
                                                  const tScaledRange& range, tStatus2& status)
{
    if (status.code < 0) return;
    const tCalibratedRange& known = getCalibratedRange(range, status);
    if (status.code < 0) return;
    // The distance of the entry from the start of the table is the column, which is why the range
    // must come from getCalibratedRange.
    tGainOffset& stored = storedLines[converter][&known - kCalibratedRanges];
    // Rounded to float before the checks, so that what is judged here and later used for the
    // temperature equals what the EEPROM stores, not the more precise double.
    stored = {static_cast<float>(line.offset), static_cast<float>(line.gain)};
    if (!checkAIValue(stored.offset, range, &tCalRangeLimits::offset, *record, status))
        return reportImplausible(-201294, 388, converter, known, "_offset", status);
    if (!checkAIValue(stored.gain, range, &tCalRangeLimits::gain, *record, status))
        return reportImplausible(-201294, 401, converter, known, "_gain", status);
    // Reached only when offset and gain have both passed, so a refused line never leaves one half
    // of itself in the EEPROM.
    storeLine(line, kCalibratedInputs, converter, range, status);
}

// Needs an earlier storeAIGainOffset for the same converter and range. Until then the entry holds
// zeros, and any code comes out as 0 V without an error.
double tPelraCalSWCalibrationLib::applyStoredGainOffset(double code, u32 converter, const tScaledRange& range,
                                                        tStatus2& status)
{
    if (status.code < 0) return 0.0;
    const tCalibratedRange& known = getCalibratedRange(range, status);
    const tGainOffset& stored = storedLines[converter][&known - kCalibratedRanges];
    return stored.gain * code + stored.offset;
}

// ---------------------------------------------------------------------------------------------------- steps

// In percent, denser towards the ends.
constexpr double kDutyCyclePercentTable[kLinearityPointCount] = {
    3.45,  6.19,  9.02,  11.94, 14.95, 18.05, 21.24, 24.52, 27.89, 31.35, 34.90, 38.54, 42.27, 46.09, 50.00,
    53.91, 57.73, 61.46, 65.10, 68.65, 72.11, 75.48, 78.76, 81.95, 85.05, 88.06, 90.98, 93.81, 96.55};

constexpr double kLinearityFrequency = 8500.0;
constexpr double kReferenceFrequency = 11200.0;
constexpr u32 kReferenceSamples = 3571; // as many as such a pulse has ticks
constexpr u32 kZeroSamples = 5000;
// 4706 samples are one for each tick of a pulse at 8500 Hz and the default timebase. The number
// does not follow setPWMTimebase or a change of kLinearityFrequency.
constexpr tPWMSwing kWideSwing{kLinearityFrequency, 90.0, 10.0, 4706};

// Steps the source once through the duty table and reads all converters at each point. A straight
// line through codes over duty then supplies the ideal codes, and a polynomial from measured to
// ideal is fitted for the EEPROM. The tables remain in linearity, where measureCorrected needs
// them, so the caller must provide an entry for each converter.
void tPelraCalSWCalibrationLib::fitLinearity(std::span<const u32> converters, const tScaledRange& range,
                                             tReadingKind kind, std::span<tLinearity> linearity,
                                             tStatus2& status, std::optional<u32> fixedCount)
{
    std::array<double, kLinearityPointCount> duties{};
    for (u32 k = 0; k < kLinearityPointCount; ++k) {
        const tPWMState state =
            setPWMDuty(kDutyCyclePercentTable[k], kLinearityFrequency, status, kWaitForChange);
        // The fit uses the duty that was really set; the percentages of the table would add the
        // rounding to whole ticks as an error of the converter.
        duties[k] = state.duty;
        const tMeans means = acquireAverage({kSourceHigh, kAIGround}, range,
                                            fixedCount.value_or(state.periodTicks), converters, kind, status);
        for (std::size_t c = 0; c < means.size(); ++c) linearity[c].measured[k] = means[c];
    }
    // After an error some points are still missing, and a fit through them would write a wrong
    // curve to the EEPROM.
    if (status.code < 0) return;

    for (std::size_t c = 0; c < converters.size(); ++c) {
        auto& [measured, ideal, polynomial] = linearity[c];
        // Slope is in codes for a duty of 1, so no volts are needed yet: with a slope of 60000 and
        // an intercept of -100, the ideal code at a duty of 0.5 is 29900. Gain and offset of the
        // converter stay in the readings and are left to the later steps.
        const tLine line = linearFit(duties, measured);
        for (u32 k = 0; k < kLinearityPointCount; ++k) ideal[k] = line.slope * duties[k] + line.intercept;
        polynomial = polynomialFit(measured, ideal);
        // Stores the order, one less than the number of coefficients.
        eeprom->writeCalibrationByte({kOrderItem, kCalibratedInputs, converters[c], range, kind},
                                     polynomial.size() - 1, status);
        storePolynomial(polynomial, converters[c], range, kind, status);
    }
}

std::vector<tGainOffset> tPelraCalSWCalibrationLib::storeLines(std::span<const double> gains,
                                                               std::span<const double> zeros,
                                                               const tScaledRange& range,
                                                               std::span<const u32> converters,
                                                               tStatus2& status)
{
    std::vector<tGainOffset> lines;
    if (status.code < 0 || !allocating(status.code, [&] { lines.resize(converters.size()); })) return {};
    for (std::size_t c = 0; c < lines.size(); ++c) {
        // The offset is chosen so that the measured zero becomes 0 V: with a gain of 0.0003 and a
        // zero of 12 codes it is -0.0036 V, and 0.0003 * 12 - 0.0036 = 0. The gain must therefore
        // be known first.
        lines[c] = {.offset = -zeros[c] * gains[c], .gain = gains[c]};
        storeAIGainOffset(lines[c], converters[c], range, status);
    }
    // A refused converter empties the whole answer, yet lines of converters before it have already
    // been written.
    if (status.code < 0) lines.clear();
    return lines;
}

std::vector<tGainOffset> tPelraCalSWCalibrationLib::calibrateFromReference(double reference,
                                                                           const tScaledRange& range,
                                                                           const tReadout& readout,
                                                                           tStatus2& status)
{
    setPWMDuty(50.0, kReferenceFrequency, status);
    // Reference and ground are both read against the running source, so its level cancels in the
    // difference. Both readings need the same duty and frequency and must come before measureZero,
    // which sets the source anew.
    tMeans gains = measureCorrected({kCalRef, kSourceHigh}, range, kReferenceSamples, readout, status);
    const tMeans ground =
        measureCorrected({kAIGround, kSourceHigh}, range, kReferenceSamples, readout, status);
    const tMeans zeros = measureZero(range, kZeroSamples, readout, status);
    if (status.code < 0) return {};
    // Volts per code: with 5 V, 8000 codes for the reference and -8000 for ground, the gain is 5 /
    // 16000 = 0.0003125. Up to here the vector held codes.
    for (std::size_t c = 0; c < gains.size(); ++c) gains[c] = reference / (gains[c] - ground[c]);
    return storeLines(gains, zeros, range, readout.converters, status);
}

std::vector<double> tPelraCalSWCalibrationLib::measurePWMAmplitude(i32 source, const tScaledRange& range,
                                                                   std::span<const tGainOffset> lines,
                                                                   const tScaledRange& settlingRange,
                                                                   const tReadout& readout, tStatus2& status)
{
    // A swing is a difference of codes, so multiplying by the gain is enough to get volts, and the
    // offsets of the lines play no part.
    tMeans amplitudes = measureSwing(source, range, kWideSwing, readout, status, &settlingRange);
    for (std::size_t c = 0; c < amplitudes.size(); ++c) amplitudes[c] *= lines[c].gain;
    return amplitudes;
}

// The amplitudes must come from the same source input and list the converters in the same order as
// the readout. The swing may use other duties than the one that gave the amplitudes, as both are
// scaled to a duty change of 1. An amplitude of 4 V seen as 40000 codes gives a gain of 0.0001.
std::vector<tGainOffset>
tPelraCalSWCalibrationLib::calibrateRangeFromPWM(i32 source, std::span<const double> amplitudes,
                                                 const tScaledRange& range, const tPWMSwing& swing,
                                                 u32 zeroCount, const tReadout& readout, tStatus2& status)
{
    tMeans gains = measureSwing(source, range, swing, readout, status);
    const tMeans zeros = measureZero(range, zeroCount, readout, status);
    if (status.code < 0) return {};
    for (std::size_t c = 0; c < gains.size(); ++c) gains[c] = amplitudes[c] / gains[c];
    return storeLines(gains, zeros, range, readout.converters, status);
}

void tPelraCalSWCalibrationLib::rescaleLinearity(i32 source, std::span<const double> amplitudes,
                                                 std::span<const tGainOffset> lines,
                                                 const tScaledRange& range, std::span<const u32> converters,
                                                 std::span<tLinearity> linearity, tStatus2& status)
{
    // Reads without the filter but through the same tables, so linearity must already hold the
    // result of a plain fitLinearity for these converters.
    const tReadout readout{converters, linearity, kPlain};
    const tMeans plainSwings = measureSwing(source, range, kWideSwing, readout, status);
    const tMeans plainZeros = measureZero(range, kZeroSamples, readout, status);
    if (status.code < 0) return;
    for (std::size_t c = 0; c < converters.size(); ++c) {
        const auto [offset, gain] = lines[c];
        const double swing = amplitudes[c] / gain, zero = -offset / gain; // of filtered readings, in codes
        // How much larger a swing is in filtered codes than in plain ones. An amplitude of 4 V and
        // a gain of 0.0004 mean 10000 filtered codes; if the plain readings swing by 8000, the
        // scale is 1.25.
        const double scale = swing / plainSwings[c];
        tPolynomial& polynomial = linearity[c].polynomial;
        for (double& coefficient : polynomial) coefficient *= scale;
        polynomial[0] += (zero - plainZeros[c]) * scale;
        storePolynomial(polynomial, converters[c], range, kPlain, status);
    }
}

// ------------------------------------------------------------------------------------------------- outputs

static i32 getAOLoopbackInput(u32 channel, tStatus2& status)
{
    constexpr u32 kCount = 4;
    if (channel < kCount) return static_cast<i32>(kOutput0 + channel);
    kSource.report(status, -200157, 560);
    return kOutput0;
}

// Where an output rests after its calibration: near 0 V.
static u32 getParkingCode(const tAOCaps& caps)
{
    return caps.hasUnsignedCodes ? 32700 : 0;
}

// Writes six evenly spaced codes, reads each level through the first converter and fits code over
// level. The input range paired with the output range does two jobs: the levels are read in it,
// and it is the key under which the line is stored.
void tPelraCalSWCalibrationLib::calibrateAOChannel(u32 channel, u32 outputRange, i32 firstCode, i32 lastCode,
                                                   const tPolynomial& readBack, tReadingKind kind,
                                                   tStatus2& status)
{
    constexpr u32 kPointCount = 6, kSampleCount = 20000;
    if (status.code < 0) return;
    const tAOCaps& caps = *record->ao;
    const tCalibratedRange& range = getAIRangeForAORange(outputRange, status);
    const tInputPair inputs{getAOLoopbackInput(channel, status), kAOGround};
    // Unipolar only if the board can do nothing else; the same flag later decides which ends
    // checkAOClipping assumes.
    const bool isBipolar = !caps.isUnipolar || caps.isBipolar;
    ao->configureChannel(
        {.channel = channel, .bipolar = isBipolar, .referenceCode = static_cast<i32>(outputRange)}, status);
    if (status.code < 0) return;

    std::array<double, kPointCount> codes{}, levels{};
    // Whole codes: from -30000 to 30000 the step is 12000. A span that 5 does not divide ends up
    // to 4 codes before lastCode, which does no harm, as the fit takes the codes really written.
    const i32 step = (lastCode - firstCode) / static_cast<i32>(kPointCount - 1);
    for (u32 k = 0; k < kPointCount; ++k) {
        const i32 code = firstCode + static_cast<i32>(k) * step;
        codes[k] = code;
        ao->writeSample(channel, static_cast<u32>(code), status);
        const tMeans means = acquireScaledAverage({&readBack, 1}, inputs, range.range, kSampleCount,
                                                  kFirstConverter, kind, status);
        if (!means.empty()) levels[k] = means[0];
    }
    // Placed ahead of the return below and given a status of its own, since the output should come
    // to rest after failed points as well.
    merged(status, [&](tStatus2& scratch) { ao->writeSample(channel, getParkingCode(caps), scratch); });
    if (status.code < 0) return;

    // Turns the levels into amperes before the fit, so that the gain of a current output is in
    // codes per ampere, as the checks and the stored line expect.
    if (caps.current && caps.current->enabled)
        for (double& level : levels) level *= record->calibration->currentFactor;
    // Levels are the abscissa here, the reverse of inputs: an output needs the code for a wanted
    // level. Codes of -30000 to 30000 that give -10 V to 10 V make a slope of 3000 codes per volt.
    const tLine line = linearFit(levels, codes);
    if (!checkAOValue(line.slope, outputRange, &tCalRangeLimits::gain, *record, status))
        return reportImplausible(-201295, 622, channel, range, "_gain", status);
    if (!checkAOValue(line.intercept, outputRange, &tCalRangeLimits::offset, *record, status))
        return reportImplausible(-201295, 630, channel, range, "_offset", status);
    // Gain and offset can each be plausible and still miss the end of the range together: 3000
    // codes per volt and an offset of 50 need code 30050 for 10 V.
    if (!checkAOClipping(line.slope, line.intercept, outputRange, isBipolar, *record, status))
        return reportImplausible(-201295, 638, channel, range, "_clipping", status);
    storeLine({.offset = line.intercept, .gain = line.slope}, kCalibratedOutputs, channel, range.range,
              status);
}

// --------------------------------------------------------------------------------- reference, temperature

double tPelraCalSWCalibrationLib::measureReferenceVoltage(double external, const tScaledRange& range,
                                                          const tReadout& readout, tStatus2& status,
                                                          tComparison comparison)
{
    constexpr i32 kExternalHigh = 0, kExternalLow = 8, kExternalLowOfCurrentInputs = 267;
    if (status.code < 0) return 0.0;
    const auto measure = [&](i32 positive, i32 negative) {
        const tMeans means =
            measureCorrected({positive, negative}, range, kReferenceSamples, readout, status);
        return means.empty() ? 0.0 : means[0];
    };

    double reference = 0.0, externalReference = 0.0;
    if (comparison == kAgainstGround) {
        reference = measure(kCalRef, kAIGround);
        // One reading of ground serves both differences, which removes the same zero from each.
        const double ground = measure(kAIGround, kAIGround);
        reference -= ground;
        externalReference = measure(kExternalHigh, kExternalLow) - ground;
    } else {
        const bool hasCurrentInputs = record->ai->timing->frontEnd->current;
        // All four readings below use the source as their negative input, so this setting must
        // hold until the last of them for its level to cancel.
        setPWMDuty(50.0, kReferenceFrequency, status);
        reference = measure(kCalRef, kSourceHigh);
        reference -= measure(kAIGround, kSourceHigh);
        externalReference = measure(kExternalHigh, kSourceHigh);
        externalReference -=
            measure(hasCurrentInputs ? kExternalLowOfCurrentInputs : kExternalLow, kSourceHigh);
    }
    // Equal readings at both external terminals would lead to a division by zero, so they are
    // reported as an error.
    if (externalReference == 0.0) kSource.report(status, -200157, 697);
    return status.code < 0 ? 0.0 : external / externalReference * reference;
}

// The record holds a float, and its size is passed along with the address; a wider variable here
// would change how many bytes are asked for.
double tPelraCalSWCalibrationLib::readReferenceVoltage(tStatus2& status)
{
    float volts = 0.0F;
    eeprom->readRecordById(nQVUJP100::kReferenceVoltageRecord, &volts, sizeof volts, status);
    return volts;
}

// Relies on the line that storeAIGainOffset last kept for converter 0 in this range, so that range
// has to be calibrated first. The codes are plain and not corrected by a linearity table. An error
// gives 0.0, which is also a possible temperature, so callers must look at the status.
double tPelraCalSWCalibrationLib::readBoardTemperature(const tScaledRange& range, tStatus2& status)
{
    constexpr u32 kSampleCount = 1000;
    const tMeans means =
        acquireAverage({kBoardTemperature, kAIGround}, range, kSampleCount, kFirstConverter, kPlain, status);
    if (status.code < 0) return 0.0;
    const double volts = applyStoredGainOffset(means[0], 0, range, status);
    // The sign is turned in volts, before the conversion, because the conversion to degrees need
    // not be symmetrical about 0.
    return getCelsius(record->calibration->negatesTemperature ? -volts : volts);
}
}
