#include "source/qvtarvr/tRemoteChildDeviceDisablerSupervisor.h"

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/tRemoteChildDeviceDisablerSupervisor"};

tRemoteChildDeviceDisablerSupervisor::tRemoteChildDeviceDisablerSupervisor()
    : tActionSupervisor({.source = kSource, .noPrimitive = 0, .unsupported = 172}, {})
{
}

void tRemoteChildDeviceDisablerSupervisor::deploy(const iPrimitiveSettings& given, tStatus2& status)
{
    if (status.code < 0) return;
    if (!nQVBRQ100::cast<tRemoteChildDeviceDisablerSettings>(&given))
        return kSource.report(status, -50150, 72);
    tActionSupervisor::deploy(given, status);
}

void tRemoteChildDeviceDisablerSupervisor::onReserve(tStatus2& status)
{
    allocating(status.code, [&] {
        tDriverProxy board(settings.deviceGUID, status);
        disabler = std::make_unique<tChildDeviceDisabler>(board, status);
    });
}

bool tRemoteChildDeviceDisablerSupervisor::runCommand(u32 code, iControlParameterBlock*,
                                                      iControlParameterBlock*, tStatus2& status)
{
    if (!disabler)
        kSource.report(status, -50004, 158);
    else if (code == kDisableAll)
        disabler->disableAll(status);
    else if (code == kEnableAll)
        disabler->enableAll(status);
    else
        return false;
    return true;
}
}
