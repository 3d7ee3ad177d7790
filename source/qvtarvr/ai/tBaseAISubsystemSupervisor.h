// Drives all analog-input primitives of a board together: the one that takes a task's actions.
#pragma once

#include "source/qvtarvp/dravik/zevra/ai/tAISubsystem.h"
#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvr/tTrackedSupervisor.h"

namespace nQVUJR100 {
class tBaseAISubsystemSupervisor final
    : public tTrackedSupervisor<nQVUJP100::tAISubsystem, tAISubsystemSettings> {
public:
    QV_OBJECT(tBaseAISubsystemSupervisor, iPrimitiveSupervisor)
    tBaseAISubsystemSupervisor()
        : tTrackedSupervisor({{"source/qvtarvr/ai/tBaseAISubsystemSupervisor"}, 156},
                             {nQVDOSK100::kCommit, nQVDOSK100::kArm, nQVDOSK100::kStart, nQVDOSK100::kStop,
                              nQVDOSK100::kDisarm, nQVDOSK100::kUncommit})
    {
    }

private:
    void configure(tStatus2& status) override { primitive->configure(settings.runtimeData, status); }
    void onDeploy(tStatus2&) override { tracker.allow({nQVDOSK100::kStart}, settings.startAllowed); }
};
}
