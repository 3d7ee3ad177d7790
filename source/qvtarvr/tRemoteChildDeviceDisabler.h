// Does the work of a tChildDeviceDisabler on the host that has the board.
#pragma once

#include "source/qvtarvr/remoteSettings.h"
#include "source/qvtarvr/tChildDeviceDisabler.h"
#include "source/qvtarvr/tRuntimeHost.h"

namespace nQVUJR100 {
class tRemoteChildDeviceDisabler final : public iChildDeviceDisabler {
public:
    tRemoteChildDeviceDisabler(tDriverProxy& board, tStatus2& status);
    void disableAll(tStatus2& status) override;
    void enableAll(tStatus2& status) override;

private:
    void run(u32 command, tStatus2& status);

    tRemoteChildDeviceDisablerSettings settings;
    nQVDOSK100::tEnvironmentID environment;
    tRuntimeHost runtime; // the supervisor is there during one command only
};
}
