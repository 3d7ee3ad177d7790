// Calibrates a board, and keeps the records of it: times, temperatures, a text and the password.
//
//     manager.openSession(password, handle, status);
//     manager.externalCalibrate(volts, status); // as they are connected to input 0
//     const u32 action = status.code < 0;       // 0 stores the result; any other number forgets it
//     merged(status, [&](tStatus2& clean) { manager.closeSession(action, handle, clean); });
//     manager.selfCalibrate(status);            // needs no session
//
// After a failure, only a clean status closes the session.
//
// A calibration works on the image of the EEPROM. When it is not stored in the end, the image gets back what
// it had, so that nobody else stores a part of it.
#pragma once

#include "source/qvtarvr/tBaseTARVCalibrationManager.h"

#include <memory>
#include <vector>

namespace nQVUJR100 {
class iPelraCalBoardCalibrator;
class tChildDeviceDisabler;
class tTARVEEPROMRuntimeManager;

class tPelraCalCalibrationManager final : public tBaseTARVCalibrationManager {
public:
    QV_OBJECT(tPelraCalCalibrationManager, tBaseTARVCalibrationManager)
    tPelraCalCalibrationManager(); // of no board yet
    ~tPelraCalCalibrationManager() override;

    void attachDevice(const tGUID& device, const tDeviceCapabilityRecord* record, tDriverProxy* board,
                      tStatus2& status) override;

    void openSession(const std::u16string& password, void*& handle, tStatus2& status) override;
    void closeSession(u32 action, void*& handle, tStatus2& status) override;
    void externalCalibrate(double referenceVoltage, tStatus2& status) override;
    void selfCalibrate(tStatus2& status) override;
    void copyCalibrationSection(tStatus2& status) override; // the external one over the board's own

    void getCalibrationTime(tSSTimeAbsolute& time, u32 kind, tStatus2& status) override;
    double getCalibrationTemperature(u32 kind, tStatus2& status) override;
    void changePassword(const std::u16string& from, const std::u16string& to, tStatus2& status) override;
    void getCalibrationText(std::u16string& text, tStatus2& status) override;
    void setCalibrationText(const std::u16string& text, tStatus2& status) override;
    u32 getCalibrationTextLimit(tStatus2& status) override;
    u32 getCalibrationInfoValue(tStatus2& status) override;

private:
    enum tOutcome { kForgotten, kRenewed, kAdjusted }; // renewed: only the time is new
    struct tSectionImage {
        u32 address = 0;
        std::vector<u8> bytes;
    };
    struct tRecordErrors;

    template <class Run> void runCalibrator(tStatus2& status, Run&& run);
    void stampMeasurements(iPelraCalBoardCalibrator& calibrator, tStatus2& status);
    void finishSession(tOutcome outcome, const tSectionImage& before, tStatus2& status);
    void updateStoredCalibration(tStatus2& status);
    tSectionImage readSection(u32 section, tStatus2& status);
    void restoreSection(const tSectionImage& before);

    bool requireEEPROM(u32 line, tStatus2& status) const;
    bool checkPassword(const std::u16string& password, tStatus2& status);
    template <class T> T readStamp(u32 stamp, u32 kind, const tRecordErrors& errors, tStatus2& status);

    void connectEEPROM(tStatus2& status);
    void disconnectEEPROM(tStatus2& status);
    template <class Steps> void withConnection(tStatus2& status, Steps&& steps);
    template <class Steps> void withWriteAccess(tStatus2& status, Steps&& steps);
    void reserveRoutes(tStatus2& status);
    void releaseRoutes(tStatus2& status);

    tGUID device;
    std::unique_ptr<tDriverProxy> driver;
    std::unique_ptr<tChildDeviceDisabler> childDeviceDisabler;
    std::unique_ptr<tTARVEEPROMRuntimeManager> eeprom;

    void* session = nullptr; // its handle
    tSectionImage sessionImage;
    bool isSessionConnected = false;
    bool isAdjustmentAttempted = false; // in this session
    bool isAdjusted = false;            // by one of them that went well
    bool hasRoutes = false;             // of the board, reserved
};
}
