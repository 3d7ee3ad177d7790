// Measures and fits: the steps of which the calibration of every board consists.
//
// A board has a voltage reference and a source of pulses ("PWM") whose mean follows their duty cycle. The
// source shows how straight a converter is; the reference gives a first range its volts; and the source,
// measured in that range, carries them on to the others.
//
//     library.fitLinearity(converters, kRange10V, kPlain, linearity, status);
//     const tReadout readout{converters, linearity};
//     const auto lines = library.calibrateFromReference(5.0, kRange10V, readout, status);
//
// Results go into the image of the EEPROM, in the selected section. What is answered for several converters
// has one entry for each, and none on an error.
#pragma once

#include "source/qvtarvp/eeprom/calibrationItems.h"
#include "source/qvtarvr/cal/leastSquares.h"

#include <optional>
#include <vector>

namespace nQVUJR100 {
class iAIRuntimeManager;
class iAORuntimeManager;
class iCalPWMRuntimeManager;
class tTARVEEPROMRuntimeManager;

struct tGainOffset { // volts = gain * code + offset; of outputs, code = gain * volts + offset
    double offset = 0.0, gain = 0.0;
};

struct tInputPair {
    i32 positive, negative; // tInputCode, or channel numbers
};

// What a converter read at the duty cycles of the fit, and what a straight one would have read.
inline constexpr u32 kLinearityPointCount = 29;
struct tLinearity {
    std::array<double, kLinearityPointCount> measured{}, ideal{};
    tPolynomial polynomial{}; // from the first to the second
};

// Boards with an input filter store a polynomial for each way to read.
enum tReadingKind : u32 { kPlain = 1, kFiltered = 2 };

struct tReadout {
    std::span<const u32> converters;
    std::span<const tLinearity> linearity; // one a converter
    tReadingKind kind = kPlain;
};

using tMeans = std::vector<double>; // in codes, one a converter

struct tPWMState {
    double duty = 0.0; // from 0 to 1, as the ticks allow it
    u32 periodTicks = 0;
};

// The source of pulses as all boards have it.
inline constexpr u32 kPWMTimebase = 40'000'000;    // Hz
inline constexpr double kPWMSettleTime = 30'000.0; // microseconds, for a change of the duty from 0 to 1

// Two duty cycles in percent, and the samples to take at each.
struct tPWMSwing {
    double frequency, firstDuty, secondDuty;
    u32 sampleCount;
};

class tPelraCalSWCalibrationLib {
public:
    void initialize(tTARVEEPROMRuntimeManager* eeprom, iAIRuntimeManager* ai, iAORuntimeManager* ao,
                    iCalPWMRuntimeManager* pwm, const tDeviceCapabilityRecord* record, tStatus2& status);
    void setAcquisitionDivisor(u32 ticks) { acquisitionDivisor = ticks; }
    void setPWMTimebase(u32 hertz) { pwmTimebase = hertz; }
    void setPWMSettleTime(double microseconds) { pwmSettleTime = microseconds; }

    // Small changes of the duty cycle settle sooner.
    enum tPWMWait { kWaitFully, kWaitForChange };
    tPWMState setPWMDuty(double percent, double frequency, tStatus2& status, tPWMWait wait = kWaitFully);
    void stopPWM(tStatus2& status);

    // Means of raw codes, of codes behind a polynomial each, and of codes that the linearity has
    // straightened.
    tMeans acquireAverage(tInputPair inputs, const tScaledRange& range, u32 sampleCount,
                          std::span<const u32> converters, tReadingKind kind, tStatus2& status);
    tMeans acquireScaledAverage(std::span<const tPolynomial> polynomials, tInputPair inputs,
                                const tScaledRange& range, u32 sampleCount, std::span<const u32> converters,
                                tReadingKind kind, tStatus2& status);
    tMeans measureCorrected(tInputPair inputs, const tScaledRange& range, u32 sampleCount,
                            const tReadout& readout, tStatus2& status);

    // Takes as many samples of each duty cycle as a pulse has ticks, unless there is a fixed count.
    void fitLinearity(std::span<const u32> converters, const tScaledRange& range, tReadingKind kind,
                      std::span<tLinearity> linearity, tStatus2& status,
                      std::optional<u32> fixedCount = std::nullopt);
    std::vector<tGainOffset> calibrateFromReference(double reference, const tScaledRange& range,
                                                    const tReadout& readout, tStatus2& status);

    // Volts that the source would swing by between the duties 0 and 1, seen in a calibrated range. The
    // settling range is read first and forgotten.
    std::vector<double> measurePWMAmplitude(i32 source, const tScaledRange& range,
                                            std::span<const tGainOffset> lines,
                                            const tScaledRange& settlingRange, const tReadout& readout,
                                            tStatus2& status);
    std::vector<tGainOffset> calibrateRangeFromPWM(i32 source, std::span<const double> amplitudes,
                                                   const tScaledRange& range, const tPWMSwing& swing,
                                                   u32 zeroCount, const tReadout& readout, tStatus2& status);

    // Makes plain readings end in the same codes as filtered ones, to which the amplitudes and lines belong.
    void rescaleLinearity(i32 source, std::span<const double> amplitudes, std::span<const tGainOffset> lines,
                          const tScaledRange& range, std::span<const u32> converters,
                          std::span<tLinearity> linearity, tStatus2& status);

    // Drives an output through its codes and reads it back. The polynomial turns codes of the first converter
    // into volts.
    void calibrateAOChannel(u32 channel, u32 outputRange, i32 firstCode, i32 lastCode,
                            const tPolynomial& readBack, tReadingKind kind, tStatus2& status);

    // The board's reference, by comparison with the volts that the user has connected to input 0. Against the
    // source both readings are small.
    enum tComparison { kAgainstPWM, kAgainstGround };
    double measureReferenceVoltage(double external, const tScaledRange& range, const tReadout& readout,
                                   tStatus2& status, tComparison comparison = kAgainstPWM);
    double readReferenceVoltage(tStatus2& status); // as the last external calibration has stored it

    // The last results of each range stay here, too, for the temperature.
    void storeAIGainOffset(const tGainOffset& line, u32 converter, const tScaledRange& range,
                           tStatus2& status);
    double applyStoredGainOffset(double code, u32 converter, const tScaledRange& range, tStatus2& status);
    double readBoardTemperature(const tScaledRange& range, tStatus2& status); // degrees Celsius

private:
    tMeans measureSwing(i32 source, const tScaledRange& range, const tPWMSwing& swing,
                        const tReadout& readout, tStatus2& status,
                        const tScaledRange* settlingRange = nullptr);
    tMeans measureZero(const tScaledRange& range, u32 sampleCount, const tReadout& readout, tStatus2& status);
    std::vector<tGainOffset> storeLines(std::span<const double> gains, std::span<const double> zeros,
                                        const tScaledRange& range, std::span<const u32> converters,
                                        tStatus2& status);
    void storePolynomial(const tPolynomial& polynomial, u32 converter, const tScaledRange& range,
                         tReadingKind kind, tStatus2& status);
    void storeLine(const tGainOffset& line, u32 subsystem, u32 channel, const tScaledRange& range,
                   tStatus2& status);

    tTARVEEPROMRuntimeManager* eeprom = nullptr;
    iAIRuntimeManager* ai = nullptr;
    iAORuntimeManager* ao = nullptr;
    iCalPWMRuntimeManager* pwm = nullptr;
    const tDeviceCapabilityRecord* record = nullptr;

    // As the EEPROM holds them, one row a converter.
    std::vector<std::array<tGainOffset, std::size(nQVUJP100::kCalibratedRanges)>> storedLines;

    u32 acquisitionDivisor = 0; // ticks between samples
    u32 pwmTimebase = kPWMTimebase;
    double pwmSettleTime = kPWMSettleTime;
    double lastDuty = 0.0;
    bool hasSteppedDuty = false;
};

// Carries a reading from the measured points over to the ideal ones: between two points on the line through
// them, outside with the shift of the last point.
double applyLinearityTable(double reading, std::span<const double> measured, std::span<const double> ideal,
                           tStatus2& status);
}
