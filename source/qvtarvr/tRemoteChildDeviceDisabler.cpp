#include "source/qvtarvr/tRemoteChildDeviceDisabler.h"

#include "includes/qvhavr/bracketed.h"
#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvr/tRemoteChildDeviceDisablerSupervisor.h"

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/tRemoteChildDeviceDisabler"};

tRemoteChildDeviceDisabler::tRemoteChildDeviceDisabler(tDriverProxy& board, tStatus2& status)
{
    settings.deviceGUID = board.getDeviceGUID(status);
    const std::string host = board.getHostName(status);
    allocating(status.code, [&] { environment = {kUserSide, host}; });
    runtime.create(host, status);
    if (status.code >= 0) settings.runtimePrimitiveID = runtime->allocateHandle(status);
}

void tRemoteChildDeviceDisabler::disableAll(tStatus2& status)
{
    run(tRemoteChildDeviceDisablerSupervisor::kDisableAll, status);
}

void tRemoteChildDeviceDisabler::enableAll(tStatus2& status)
{
    run(tRemoteChildDeviceDisablerSupervisor::kEnableAll, status);
}

void tRemoteChildDeviceDisabler::run(u32 command, tStatus2& status)
{
    if (status.code < 0) return;
    if (!runtime) return kSource.report(status, -50004, 126);
    const u32 handle = settings.runtimePrimitiveID;
    const auto deploy = [&](tStatus2& scratch) {
        runtime.deploy(settings, "nQVUJR100::tRemoteChildDeviceDisablerSupervisor", environment, scratch);
    };
    const auto undeploy = [&](tStatus2& scratch) { runtime.remove(handle, environment, scratch); };
    bracketed(status, deploy, undeploy, [&] {
        runtime->control({handle, command}, nullptr, nullptr, status);
    });
}
}
