// Runs beside a board and suspends its child devices for a client on another host.
#pragma once

#include "source/qvtarvr/remoteSettings.h"
#include "source/qvtarvr/tActionSupervisor.h"
#include "source/qvtarvr/tChildDeviceDisabler.h"

namespace nQVUJR100 {
class tRemoteChildDeviceDisablerSupervisor final
    : public tActionSupervisor<tRemoteChildDeviceDisablerSupervisor, tNoPrimitive,
                               tRemoteChildDeviceDisablerSettings> {
public:
    QV_OBJECT(tRemoteChildDeviceDisablerSupervisor, iPrimitiveSupervisor)
    tRemoteChildDeviceDisablerSupervisor();

    enum tCommand : u32 { kDisableAll = 430, kEnableAll = 431 };

    void deploy(const iPrimitiveSettings& given, tStatus2& status) override;

private:
    void onReserve(tStatus2& status) override;
    void onRelease(tStatus2&) override { disabler.reset(); }
    bool runCommand(u32 code, iControlParameterBlock*, iControlParameterBlock*, tStatus2& status) override;

    std::unique_ptr<tChildDeviceDisabler> disabler; // while the supervisor is reserved
};
}
