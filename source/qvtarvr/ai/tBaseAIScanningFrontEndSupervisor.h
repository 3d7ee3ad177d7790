// Hands a task's scan list to the front end, and changes single entries of it between two runs.
#pragma once

#include "source/qvtarvp/ai/tBaseAIScanningFrontEndPrimitive.h"
#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvr/tTrackedSupervisor.h"

namespace nQVUJR100 {
class tBaseAIScanningFrontEndSupervisor final
    : public tTrackedSupervisor<nQVUJP100::tBaseAIScanningFrontEndPrimitive, tAIScanningFrontEndSettings> {
public:
    QV_OBJECT(tBaseAIScanningFrontEndSupervisor, iPrimitiveSupervisor)
    tBaseAIScanningFrontEndSupervisor()
        : tTrackedSupervisor({{"source/qvtarvr/ai/tBaseAIScanningFrontEndSupervisor"}, 199}, {})
    {
    }

private:
    void configure(tStatus2& status) override { primitive->configure(settings.runtimeData, status); }
    void onDeploy(tStatus2& status) override;
    bool runCommand(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                    tStatus2& status) override;
};
}
