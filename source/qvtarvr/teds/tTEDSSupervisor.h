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

    enum tControlCode : u32 {   //    takes                     answers
        kReadBytes = 410,       //   a, count, c               the bytes
        kWriteBytes = 411,      //   a, count, c, the bytes
        kReadEightBytesA = 412, //  x                         the bytes
        kReadEightBytesB = 413,
        kWriteEightBytes = 414, //  x, the bytes
        kReadValue = 415,       //  x                         4 bytes
    };

    void requestCancel(tStatus2& status) override;

private:
    bool runCommand(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                    tStatus2& status) override;
};
}
