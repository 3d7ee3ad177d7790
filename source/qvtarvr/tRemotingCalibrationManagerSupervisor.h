// Runs beside a board, and lets its calibration manager work for a client on another host.
#pragma once

#include "platform/qvbevfp/calibration.h"
#include "source/qvtarvr/remoteSettings.h"
#include "source/qvtarvr/tActionSupervisor.h"

#include <memory>

namespace nQVUJR100 {
class tRemotingCalibrationManagerSupervisor final
    : public tActionSupervisor<tRemotingCalibrationManagerSupervisor, tNoPrimitive,
                               tRemotingCalibrationManagerSettings> {
public:
    QV_OBJECT(tRemotingCalibrationManagerSupervisor, iPrimitiveSupervisor)
    tRemotingCalibrationManagerSupervisor();

    // Numbers are u32, temperatures double; a time is its four words, the highest first.
    enum tCommand : u32 {
        kGetTime = 502,        // of a kind of calibration
        kGetTemperature = 503, // the same
        kGetText = 505,
        kGetTextLimit = 506,
        kIsSelfCalibrationSupported = 507,
        kSelfCalibrate = 508,
        kGetInfoValue = 509,
        kCopySection = 510,
        kSetText = 513,
    };

private:
    void onDeploy(tStatus2& status) override;
    void onReserve(tStatus2& status) override;
    void onRelease(tStatus2&) override { manager.reset(); }
    bool runCommand(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                    tStatus2& status) override;

    std::unique_ptr<tDriverProxy> driver;
    std::unique_ptr<nQVSEK110::iCalibrationManager> manager; // while the supervisor is reserved
};
}
