/*
 * Measures a board's temperature in three steps: readSensor averages raw codes from the sensor,
 * the scaler turns the mean into volts, and getCelsius turns the volts into degrees. The scaler
 * here takes its gain and offset from the EEPROM at each call, so a new self-calibration counts at
 * once. Errors travel in the status, and getTemperature then answers 0.0.
 */
#include "source/qvtarvr/cal/tLM50CalibrationTemperature.h"

#include "source/qvtarvp/eeprom/calibrationItems.h"
#include "source/qvtarvr/cal/managers/tAIRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"

namespace nQVUJR100 {
using namespace nQVUJP100; // items and ranges of a calibration

double tPelraCalCalibrationTemperatureDataScaler::scale(double rawCode, tStatus2& status)
{
    constexpr u32 kConverter = 0;
    if (status.code < 0) return 0.0;
    double gain = 0.0, offset = 0.0;
    tTARVEEPROMRuntimeManager eeprom;
    eeprom.open(driver, status);
    withEEPROM(eeprom, status, [&] {
        eeprom.selectSection(nQVUJP100::kSelfCalibrationSection, status);
        gain = eeprom.readCalibrationFloat({kGainItem, kCalibratedInputs, kConverter, kRange10V, 0}, status);
        offset =
            eeprom.readCalibrationFloat({kOffsetItem, kCalibratedInputs, kConverter, kRange10V, 0}, status);
    });
    // With a gain of 0.0003, an offset of 0.01 and a code of 2000 this is 0.61 V, or -0.61 V on a
    // board that negates.
    const double volts = gain * rawCode + offset;
    return record->calibration->negatesTemperature ? -volts : volts;
}

tLM50CalibrationTemperature::tLM50CalibrationTemperature(tDriverProxy& board,
                                                         const tDeviceCapabilityRecord* record,
                                                         iCalibrationTemperatureDataScaler* scaler,
                                                         bool isSimulated, tStatus2& status)
    : driver(board.getDriver(status)), record(record), scaler(scaler), isSimulated(isSimulated)
{
}

double tLM50CalibrationTemperature::getTemperature(tStatus2& status)
{
    if (status.code < 0 || isSimulated) return 0.0;
    // An object made by the default constructor has no record and ends here as well.
    if (!record || !record->calibration->hasTemperatureSensor) {
        status.code = mergeStatusCode(status.code, -200338);
        return 0.0;
    }
    double volts = 0.0;
    // The sensor is read before scale is entered. If that fails, scale returns at once and leaves
    // the EEPROM alone.
    allocating(status.code, [&] { volts = scaler->scale(readSensor(status), status); });
    return status.code < 0 ? 0.0 : getCelsius(volts);
}

// The mean code of the sensor.
double tLM50CalibrationTemperature::readSensor(tStatus2& status)
{
    constexpr i32 kTooFewSamples = -200157;
    double mean = 0.0;
    tAIRuntimeManager ai(*driver, *record, status);
    ai.setSampleSizeInBytes(record->ai->samples->sampleSize, status);
    ai.configureAcquisition({.positiveInput = kBoardTemperature,
                             .negativeInput = kAIGround,
                             .range = *record->ai->timing->frontEnd->defaultRange,
                             .clockDivisor = record->ai->timing->minimumConvertPeriod,
                             .samplesPerChannel = 1000,
                             .attribute104 = 1},
                            status);
    ai.readChannelAverages(&mean, status);
    // Must come before the cleanup below, while the code is still that of the reading. Callers see
    // the same -200338 as for a board without a sensor.
    if (status.code == kTooFewSamples) status.clear().code = -200338;
    // Nothing above returns early, so the runtime is destroyed after a failed reading too. It gets
    // a separate status, because the one of the reading may already hold an error.
    merged(status, [&](tStatus2& scratch) { ai.destroyRuntime(scratch); });
    return mean;
}
}
