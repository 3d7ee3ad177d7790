// The calibration manager of a board on another host: each request runs a supervisor there for as long as it
// takes, and in it the board's own manager. Sessions need a manager that stays, so they work only beside the
// board.
#pragma once

#include "platform/qvbevfp/calibration.h"
#include "source/qvtarvr/remoteSettings.h"
#include "source/qvtarvr/tRuntimeHost.h"

namespace nQVUJR100 {
class tRemotingCalibrationManager final : public nQVSEK110::iCalibrationManager {
public:
    QV_OBJECT(tRemotingCalibrationManager, nQVSEK110::iCalibrationManager)

    void initialize(tDriverProxy* board, tStatus2& status) override;
    void setManagerClass(const char* className, tStatus2& status); // of the board's own manager
    tObject* getInterface(const tClass&, tStatus2&) override { return nullptr; }

    // Not from afar
    void openSession(const std::u16string& password, void*& handle, tStatus2& status) override;
    void closeSession(u32 action, void*& handle, tStatus2& status) override;
    void changePassword(const std::u16string& from, const std::u16string& to, tStatus2& status) override;
    void copyCalibrationSection(tStatus2& status) override;

    // On an error: no time, -1 degrees, no text, no support, and all bits for the other numbers.
    void getCalibrationTime(tSSTimeAbsolute& time, u32 kind, tStatus2& status) override;
    double getCalibrationTemperature(u32 kind, tStatus2& status) override;
    void getCalibrationText(std::u16string& text, tStatus2& status) override;
    void setCalibrationText(const std::u16string& text, tStatus2& status) override;
    u32 getCalibrationTextLimit(tStatus2& status) override;
    u32 isSelfCalibrationSupported(tStatus2& status) override;
    void selfCalibrate(tStatus2& status) override;
    u32 getCalibrationInfoValue(tStatus2& status) override;

private:
    template <class Steps> void withSupervisor(tStatus2& status, Steps&& steps);
    void send(u32 command, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status);
    u32 query(u32 command, tStatus2& status); // while the supervisor is there
    u32 request(u32 command, u32 onError, tStatus2& status);

    std::string host;
    tRemotingCalibrationManagerSettings settings;
    nQVDOSK100::tEnvironmentID environment;
    tRuntimeHost runtime;
};
}
