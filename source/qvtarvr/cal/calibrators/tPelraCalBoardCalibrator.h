// Calibrates a board as a whole. Each model has a class of its own, which its capability record names:
//
//     auto calibrator = createAs<tPelraCalBoardCalibrator>(caps.boardCalibratorClass, status);
//     calibrator->initialize(eeprom, ai, ao, pwm, library, record, driver, status);
//     calibrator->selfCalibrate(status);
//
// The results go into the selected section of the EEPROM's image; the caller writes it back.
#pragma once

#include "platform/qvvoskp/tDriverBroker.h"
#include "source/qvtarvr/cal/tPelraCalSWCalibrationLib.h"

namespace nQVUJR100 {
class iPelraCalBoardCalibrator : public virtual tObject {
public:
    QV_CLASS_ID(iPelraCalBoardCalibrator, tObject)
    virtual void selfCalibrate(tStatus2& status) = 0;                       // against the board's reference
    virtual void externalCalibrate(double reference, tStatus2& status) = 0; // against volts on input 0
    virtual double readBoardTemperature(tStatus2& status) = 0;              // degrees Celsius
    virtual double getReferenceVoltage(tStatus2& status) = 0; // the board's, as the last calibration had it
};

// What the calibrators of all models share; alone it calibrates nothing.
class tPelraCalBoardCalibrator : public virtual iPelraCalBoardCalibrator {
public:
    QV_OBJECT(tPelraCalBoardCalibrator, iPelraCalBoardCalibrator)

    // Once, before everything else. All arguments but the driver stay the caller's.
    virtual void initialize(tTARVEEPROMRuntimeManager* eeprom, iAIRuntimeManager* ai, iAORuntimeManager* ao,
                            iCalPWMRuntimeManager* pwm, tPelraCalSWCalibrationLib* library,
                            const tDeviceCapabilityRecord* record, tDriverProxy* driver, tStatus2& status);
    void selfCalibrate(tStatus2&) override {}
    void externalCalibrate(double, tStatus2&) override {}
    double readBoardTemperature(tStatus2& status) override;
    double getReferenceVoltage(tStatus2&) override { return referenceVoltage; }

    // The polynomial with the line behind it: raw codes to volts.
    tPolynomial scaleCoefficients(const tPolynomial& polynomial, const tGainOffset& line) const;

protected:
    tPelraCalSWCalibrationLib* library = nullptr;
    const tDeviceCapabilityRecord* record = nullptr;
    std::vector<u32> converters;
    double referenceVoltage = 0.0;

private:
    std::unique_ptr<tDriverProxy> driver;
};
}
