/*
 * Holds what the board calibrators have in common. A call of initialize keeps the library and the
 * record, takes over a driver, sets up the library and numbers the converters; temperature
 * readings then go through that library, and scaleCoefficients joins a polynomial with a line.
 */
#include "source/qvtarvr/cal/calibrators/tPelraCalBoardCalibrator.h"

#include "includes/qvhavr/tErrorSource.h"

#include <numeric>

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/cal/calibrators/tPelraCalBoardCalibrator"};

void tPelraCalBoardCalibrator::initialize(tTARVEEPROMRuntimeManager* eeprom, iAIRuntimeManager* ai,
                                          iAORuntimeManager* ao, iCalPWMRuntimeManager* pwm,
                                          tPelraCalSWCalibrationLib* boardLibrary,
                                          const tDeviceCapabilityRecord* boardRecord, tDriverProxy* board,
                                          tStatus2& status)
{
    if (status.code < 0) return;
    library = boardLibrary;
    record = boardRecord;
    // Owned from here on, unlike the other arguments: the unique_ptr deletes it.
    driver.reset(board->getDriver(status));
    if (!library || !record) return kSource.report(status, -200157, 61);
    library->initialize(eeprom, ai, ao, pwm, record, status);
    // If memory runs out the list stays empty and iota numbers nothing; 2 converters give 0, 1.
    allocating(status.code, [&] { converters.resize(record->ai->converterCount); });
    std::iota(converters.begin(), converters.end(), 0);
}

double tPelraCalBoardCalibrator::readBoardTemperature(tStatus2& status)
{
    if (!library) kSource.report(status, -200157, 84);
    return status.code < 0 ? 0.0 : library->readBoardTemperature(kRange10V, status);
}

tPolynomial tPelraCalBoardCalibrator::scaleCoefficients(const tPolynomial& polynomial,
                                                        const tGainOffset& line) const
{
    constexpr u32 kStraightModel = 0x7171; // its converter is taken for a straight one
    tPolynomial scaled = polynomial;
    // The gain scales every coefficient, the offset moves only the constant: 3 + 4x with gain 2
    // and offset 1 becomes 7 + 8x.
    for (double& coefficient : scaled) coefficient *= line.gain;
    scaled[0] += line.offset;
    if (record && record->productID == kStraightModel) scaled[2] = scaled[3] = 0.0;
    return scaled;
}
}
