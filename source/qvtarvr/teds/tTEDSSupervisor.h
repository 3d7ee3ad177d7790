// Gives a task access to the data sheet that a sensor carries.
#pragma once

#include "source/qvtarvp/iTEDSCommunicator.h"
#include "source/qvtarvr/tTrackedSupervisor.h"
#include "source/qvtarvr/teds/tTEDSSettings.h"

namespace nQVUJR100 {
class tTEDSSupervisor final : public tTrackedSupervisor<nQVUJP100::iTEDSCommunicator, tTEDSSettings> {
public:
    QV_OBJECT(tTEDSSupervisor, iPrimitiveSupervisor)
    tTEDSSupervisor();

    // `a`, `c` and `x` are handed to the communicator; all take 4 bytes.
    enum tControlCode : u32 {
        kReadBytes = 410,       // takes a, count, c; answers the bytes
        kWriteBytes = 411,      // takes a, count, c and the bytes
        kReadEightBytesA = 412, // takes x; answers the bytes
        kReadEightBytesB = 413, // the same
        kWriteEightBytes = 414, // takes x and the bytes
        kReadValue = 415,       // takes x; answers 4 bytes
    };

    void requestCancel(tStatus2& status) override;

private:
    bool runCommand(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                    tStatus2& status) override;
};
}
