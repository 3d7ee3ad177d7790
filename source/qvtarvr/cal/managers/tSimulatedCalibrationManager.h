// The calibration manager of a simulated board: takes the calls that a real board takes, and has nothing to
// calibrate.
#pragma once

#include "source/qvtarvr/tBaseTARVCalibrationManager.h"

namespace nQVUJR100 {
class tSimulatedCalibrationManager final : public tBaseTARVCalibrationManager {
public:
    QV_OBJECT(tSimulatedCalibrationManager, tBaseTARVCalibrationManager)

    void attachDevice(const tGUID& device, const tDeviceCapabilityRecord* boardRecord, tDriverProxy* board,
                      tStatus2& status) override;
    void externalCalibrate(double referenceVoltage, tStatus2& status) override;

    void openSession(const std::u16string& password, void*& handle, tStatus2& status) override;
    void closeSession(u32 action, void*& handle, tStatus2& status) override;
    void getCalibrationTime(tSSTimeAbsolute& time, u32 kind, tStatus2& status) override;
    double getCalibrationTemperature(u32 kind, tStatus2& status) override;
    void changePassword(const std::u16string& from, const std::u16string& to, tStatus2& status) override;
    void getCalibrationText(std::u16string& text, tStatus2& status) override;
    void setCalibrationText(const std::u16string& text, tStatus2& status) override;
    u32 getCalibrationTextLimit(tStatus2& status) override;
    u32 getCalibrationInfoValue(tStatus2& status) override;
    void copyCalibrationSection(tStatus2& status) override;

    void setContext(const nQVSEK110::tCalibrationContext& context, tStatus2& status) override;
    void collect(const nQVSEK110::tCalibrationContext& context, tStatus2& status) override;

private:
    bool hasExternalCalibration() const;
    void requireExternalCalibration(u32 line, tStatus2& status) const;

    void* session = nullptr; // its handle
};
}
