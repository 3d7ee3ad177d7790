/*
 * Calibrates the analog inputs and outputs of a board by a plan that its class chooses. Both entry
 * points first fit the linearity of the converters, then obtain the reference voltage, and then
 * run the same sequence. The first input range is calibrated from the reference; each further one
 * takes its volts from pulses whose amplitude was measured in a range calibrated before. The
 * outputs come last, because they are read back through the finished input ranges. initialize must
 * have succeeded before, since it sizes the linearity tables that the fits fill.
 */
#include "source/qvtarvr/dravik/zevra/cal/calibrators/tUJBoardCalibrator.h"

#include "includes/qvhavr/tErrorSource.h"

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/dravik/zevra/cal/calibrators/tUJBoardCalibrator"};

// A range that takes its volts from a source of pulses, which was measured in the range before. There are
// three, small ones for small ranges.
struct tRangeStep {
    tScaledRange range;
    // Steps with the same source must stand next to each other: its amplitudes are measured when
    // the source changes and are then kept for the steps that follow.
    i32 source;
    tPWMSwing swing;
    // The 200 mV steps of the basic and the good plan replace this by 3480; the steps of the
    // seven-range table all keep 5000.
    u32 zeroSamples = 5000;
};

// A calibrator keeps a reference to its plan, and the spans in it own nothing, so plans and their
// tables must be static.
struct tCalibrationPlan {
    u32 acquisitionDivisor;  // ticks between samples
    tScaledRange firstRange; // takes its volts from the reference
    std::span<const tRangeStep> otherRanges;
    // There must not be more of them than input ranges, that is, one more than otherRanges has.
    std::span<const u32> outputRanges; // each is measured in the range of the same place, the first one first
    i32 firstCode = -30000, lastCode = 30000; // for the outputs
    tReadingKind kind = kPlain;
    bool keepsCurve = true; // of the converter, when outputs are read back
};

// clang-format off
//                                      range       source         Hz   duty in %    samples
static constexpr tRangeStep kBasicSteps[] = {
    {kRange1V,    kSourceHigh, {35000, 54, 46, 3636}},
    {kRange200mV, kSourceHigh, {81000, 51, 49, 3808}, 3480},
};
static constexpr tRangeStep kGoodSteps[] = {
    {kRange5V,    kSourceHigh, {22000, 70, 30, 3636}},
    {kRange1V,    kSourceHigh, {35000, 54, 46, 4572}},
    {kRange200mV, kSourceMid,  {42000, 58, 42, 3808}, 3480},
};
// The high source serves 5 V and 2 V, the middle one 1 V and 500 mV, the low one 200 mV and 100
// mV. The order matters twice: for the measuring of the sources, and for the outputs, which are
// matched to ranges by place.
static constexpr tRangeStep kSevenRangeSteps[] = {
    {kRange5V,    kSourceHigh, {22000, 70, 30, 3636}},
    {kRange2V,    kSourceHigh, {30000, 58, 42, 6665}},
    {kRange1V,    kSourceMid,  {25000, 70, 30, 6400}},
    {kRange500mV, kSourceMid,  {40000, 60, 40, 4000}},
    {kRange200mV, kSourceLow,  {35000, 66, 34, 4572}},
    {kRange100mV, kSourceLow,  {40000, 57, 43, 4000}},
};
// clang-format on

static constexpr u32 kOutputRanges[] = {0, 1, 5, 6}, kFiveVoltOutputs[] = {1};

// Has no 10 V range to start from, so its one output range, number 1, is read back in the 5 V
// range. Its codes start above 0, unlike the signed span of the defaults.
static constexpr tCalibrationPlan kBasicPlan{.acquisitionDivisor = 211,
                                             .firstRange = kRange5V,
                                             .otherRanges = kBasicSteps,
                                             .outputRanges = kFiveVoltOutputs,
                                             .firstCode = 2000,
                                             .lastCode = 64000,
                                             .keepsCurve = false};
static constexpr tCalibrationPlan kGoodPlan{.acquisitionDivisor = 83,
                                            .firstRange = kRange10V,
                                            .otherRanges = kGoodSteps,
                                            .outputRanges = std::span(kOutputRanges).first(1)};
static constexpr tCalibrationPlan kBetterPlan{.acquisitionDivisor = 29,
                                              .firstRange = kRange10V,
                                              .otherRanges = kSevenRangeSteps,
                                              .outputRanges = std::span(kOutputRanges).first(2)};
// The output ranges 0, 1, 5 and 6 are read back in the 10 V, 5 V, 2 V and 1 V ranges, in this
// order. A step inserted among the first three would shift that.
static constexpr tCalibrationPlan kBestPlan{.acquisitionDivisor = 83,
                                            .firstRange = kRange10V,
                                            .otherRanges = kSevenRangeSteps,
                                            .outputRanges = kOutputRanges,
                                            .kind = kFiltered};

tUJBasicBoardCalibrator::tUJBasicBoardCalibrator() : tUJBoardCalibrator(kBasicPlan) {}
tUJGoodBoardCalibrator::tUJGoodBoardCalibrator() : tUJBoardCalibrator(kGoodPlan) {}
tUJBetterBoardCalibrator::tUJBetterBoardCalibrator() : tUJBoardCalibrator(kBetterPlan) {}
tUJBestBoardCalibrator::tUJBestBoardCalibrator() : tUJBoardCalibrator(kBestPlan) {}

void tUJBoardCalibrator::initialize(tTARVEEPROMRuntimeManager* eeprom, iAIRuntimeManager* ai,
                                    iAORuntimeManager* ao, iCalPWMRuntimeManager* pwm,
                                    tPelraCalSWCalibrationLib* boardLibrary,
                                    const tDeviceCapabilityRecord* boardRecord, tDriverProxy* driver,
                                    tStatus2& status)
{
    tPelraCalBoardCalibrator::initialize(eeprom, ai, ao, pwm, boardLibrary, boardRecord, driver, status);
    if (status.code < 0) return;
    allocating(status.code, [&] {
        // One entry for each converter, so this has to wait for the base class. The second table
        // stays empty unless the plan reads through the filter.
        linearity.resize(converters.size());
        if (plan.kind == kFiltered) plainLinearity.resize(converters.size());
    });
}

void tUJBoardCalibrator::selfCalibrate(tStatus2& status)
{
    straighten(status);
    if (status.code < 0) return;
    referenceVoltage = library->readReferenceVoltage(status);
    runSequence(status);
}

// Differs from selfCalibrate in the source of the reference voltage: here it is measured against
// the voltage given by the caller. That measurement already reads through the fitted linearity, so
// straighten has to come first.
void tUJBoardCalibrator::externalCalibrate(double reference, tStatus2& status)
{
    straighten(status);
    if (status.code < 0) return;
    referenceVoltage = library->measureReferenceVoltage(reference, plan.firstRange, getReadout(), status);
    // Entered even if the measurement failed: the status then keeps the loops from starting, but
    // the pulses are still stopped.
    runSequence(status);
}

tReadout tUJBoardCalibrator::getReadout() const
{
    return {converters, linearity, plan.kind};
}

void tUJBoardCalibrator::straighten(tStatus2& status)
{
    if (status.code < 0) return;
    if (!library) return kSource.report(status, -200157, 96);
    // Divisor, timebase and settle time are set before the first acquisition, which is the fit
    // below.
    library->setAcquisitionDivisor(plan.acquisitionDivisor);
    library->setPWMTimebase(kPWMTimebase);
    library->setPWMSettleTime(kPWMSettleTime);
    library->fitLinearity(converters, plan.firstRange, plan.kind, linearity, status);
    // Leaves coefficients 0 and 1, a straight line. The inputs are affected as well, since
    // getReadout hands out the same table.
    if (!plan.keepsCurve)
        for (tLinearity& converter : linearity) converter.polynomial[2] = converter.polynomial[3] = 0.0;
}

void tUJBoardCalibrator::runSequence(tStatus2& status)
{
    tLinesByRange lines;
    calibrateInputs(lines, status);
    // After the last input range nothing needs the pulses any more. It is also called when the
    // inputs ended with an error.
    library->stopPWM(status);
    if (record->ao) calibrateOutputs(lines, status);
}

void tUJBoardCalibrator::calibrateInputs(tLinesByRange& lines, tStatus2& status)
{
    const tReadout readout = getReadout();
    const bool isFiltered = plan.kind == kFiltered;
    // The readout uses the filtered fit; this second one, without the filter, is needed for
    // rescaleLinearity below.
    if (isFiltered) library->fitLinearity(converters, plan.firstRange, kPlain, plainLinearity, status);
    lines[0] = library->calibrateFromReference(referenceVoltage, plan.firstRange, readout, status);

    const tScaledRange* range = &plan.firstRange; // the last calibrated one
    // No source yet, so that the first step measures its own. A source with the value 0 would be
    // taken for one already measured.
    i32 source = 0;
    std::vector<double> amplitudes;
    // lines[0] belongs to the first range and lines[i + 1] to step i. At the start of step i,
    // lines[i] is therefore that of the range calibrated last.
    for (std::size_t i = 0; i < plan.otherRanges.size() && status.code >= 0; ++i) {
        const tRangeStep& step = plan.otherRanges[i];
        // With the seven-range table this happens at i = 0, 2 and 4: the high source is measured
        // in the 10 V range, the middle one in the 2 V range and the low one in the 500 mV range.
        if (step.source != source) {
            source = step.source;
            amplitudes =
                library->measurePWMAmplitude(source, *range, lines[i], plan.firstRange, readout, status);
            // Done once, while range still points to the first range: that is where plainLinearity
            // was fitted and what lines[0] describes.
            if (isFiltered && i == 0)
                library->rescaleLinearity(source, amplitudes, lines[0], *range, converters, plainLinearity,
                                          status);
        }
        lines[i + 1] = library->calibrateRangeFromPWM(source, amplitudes, step.range, step.swing,
                                                      step.zeroSamples, readout, status);
        // Moved on after the step is done, because the next source has to be measured in a
        // calibrated range.
        range = &step.range;
    }
}

void tUJBoardCalibrator::calibrateOutputs(const tLinesByRange& lines, tStatus2& status)
{
    // With current outputs the codes of the plan do not count; the whole span from 0 to 65535 is
    // used.
    const bool hasCurrentOutputs = record->ao->current && record->ao->current->enabled;
    const i32 firstCode = hasCurrentOutputs ? 0 : plan.firstCode;
    const i32 lastCode = hasCurrentOutputs ? 65535 : plan.lastCode;
    for (std::size_t i = 0; i < plan.outputRanges.size() && status.code >= 0; ++i) {
        // The outputs are read back by converter 0. Its polynomial is combined with its line in
        // the input range of the same place, which gives one polynomial for all channels of this
        // output range.
        const tPolynomial readBack = scaleCoefficients(linearity[0].polynomial, lines[i][0]);
        for (u32 channel = 0; channel < record->ao->channelCount; ++channel)
            library->calibrateAOChannel(channel, plan.outputRanges[i], firstCode, lastCode, readBack,
                                        plan.kind, status);
    }
}
}
