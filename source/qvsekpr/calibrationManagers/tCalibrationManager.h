// Calibrates a board by a procedure that others describe: the info provider of the board's driver client says
// what is to be measured, a data collector of the class that it names does so, and the client's storage keeps
// the results. The manager itself guards sessions with a password and keeps the records.
#pragma once

#include "platform/qvbevfp/calibration.h"
#include "source/qvsekpr/tBoardConnection.h"

namespace nQVSEKPR4UJR100 {
class tCalibrationManager final : public nQVSEK110::iCalibrationManager {
public:
    QV_OBJECT(tCalibrationManager, nQVSEK110::iCalibrationManager)

    void initialize(tDriverProxy* device, tStatus2& status) override;
    tObject* getInterface(const tClass& wanted, tStatus2& status) override; // the data collector
    bool checkPassword(const std::u16string& password, tStatus2& status);

    // A session only says that its owner may store what was collected.
    void openSession(const std::u16string& password, void*& handle, tStatus2& status) override;
    void closeSession(u32 action, void*& handle, tStatus2& status) override;
    void selfCalibrate(tStatus2& status) override;
    void copyCalibrationSection(tStatus2& status) override;

    void getCalibrationTime(tSSTimeAbsolute& time, u32 kind, tStatus2& status) override;
    double getCalibrationTemperature(u32 kind, tStatus2& status) override;
    void changePassword(const std::u16string& from, const std::u16string& to, tStatus2& status) override;
    void getCalibrationText(std::u16string& text, tStatus2& status) override;
    void setCalibrationText(const std::u16string& text, tStatus2& status) override;
    u32 getCalibrationTextLimit(tStatus2& status) override;
    u32 isSelfCalibrationSupported(tStatus2& status) override;
    u32 getCalibrationInfoValue(tStatus2& status) override;

private:
    void close();
    template <class T> T getInfo(i32 attribute, tStatus2& status);
    template <class Steps> void withStorage(tStatus2& status, Steps&& steps);
    template <class Steps> void withTransaction(tStatus2& status, Steps&& steps);
    template <class T> T readValue(const nQVSEK110::tCalibrationContext& record, tStatus2& status);
    template <class T> T readStamp(u32 kind, bool isTime, u32 line, tStatus2& status);
    void writeText(i32 record, const std::u16string& text, tStatus2& status);

    // All of them, or none
    tBoardConnection board;
    nQVSEK110::iCalibrationStorage* storage = nullptr;
    nQVSEK110::iCalibrationInfoProvider* info = nullptr;
    std::unique_ptr<nQVSEK110::iCalibrationDataCollector> collector;
    u32 hasExternalCalibration = 0, hasSelfCalibration = 0;

    void* session = nullptr; // its handle
};
}
