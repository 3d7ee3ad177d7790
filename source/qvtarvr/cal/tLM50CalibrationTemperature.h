// The temperature of a board, read from its sensor: 10 mV a degree, 500 mV at 0 degrees Celsius.
#pragma once

#include "platform/qvbevfp/calibration.h"
#include "platform/qvvoskp/tDriverBroker.h"

struct tDeviceCapabilityRecord;

namespace nQVUJR100 {
// For example, 0.73 V gives 23 degrees and 0.45 V gives -5.
constexpr double getCelsius(double sensorVolts)
{
    return (sensorVolts - 0.5) * 100.0;
}

// Separates the scaling from the measurement, so that boards can differ in where their
// coefficients come from.
class iCalibrationTemperatureDataScaler {
public:
    virtual ~iCalibrationTemperatureDataScaler() = default;
    virtual double scale(double rawCode, tStatus2& status) = 0; // answers volts
};

// By the last self-calibration.
class tPelraCalCalibrationTemperatureDataScaler final : public iCalibrationTemperatureDataScaler {
public:
    tPelraCalCalibrationTemperatureDataScaler(tDriverProxy* driver, const tDeviceCapabilityRecord* record)
        : driver(driver), record(record)
    {
    }
    double scale(double rawCode, tStatus2& status) override;

private:
    // Borrowed, like the record: both must live as long as scale may be called.
    tDriverProxy* driver;
    const tDeviceCapabilityRecord* record;
};

class tLM50CalibrationTemperature final : public nQVSEK100::iCalibrationTemperature {
public:
    QV_OBJECT(tLM50CalibrationTemperature, nQVSEK100::iCalibrationTemperature)
    tLM50CalibrationTemperature() = default; // of no board
    // A simulated board has 0 degrees.
    tLM50CalibrationTemperature(tDriverProxy& driver, const tDeviceCapabilityRecord* record,
                                iCalibrationTemperatureDataScaler* scaler, bool isSimulated,
                                tStatus2& status);
    double getTemperature(tStatus2& status) override;

private:
    double readSensor(tStatus2& status);

    // Owned by this object and obtained from the board in the constructor; null when made by
    // default.
    std::unique_ptr<tDriverProxy> driver;
    const tDeviceCapabilityRecord* record = nullptr;
    // Not owned. It is used at each getTemperature, so it must outlive this object, and it may be
    // null only where no sensor is read: on a simulated board or without a record.
    iCalibrationTemperatureDataScaler* scaler = nullptr;
    bool isSimulated = false;
};
}
