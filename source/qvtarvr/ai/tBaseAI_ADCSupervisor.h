// Reserves the converter for a task.
#pragma once

#include "source/qvtarvp/ai/tBaseAI_ADCPrimitive.h"
#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvr/tTrackedSupervisor.h"

namespace nQVUJR100 {
class tBaseAI_ADCSupervisor final
    : public tTrackedSupervisor<nQVUJP100::tBaseAI_ADCPrimitive, tAI_ADCSettings> {
public:
    QV_OBJECT(tBaseAI_ADCSupervisor, iPrimitiveSupervisor)
    tBaseAI_ADCSupervisor() : tTrackedSupervisor({{"source/qvtarvr/ai/tBaseAI_ADCSupervisor"}, 161}, {}) {}

private:
    void configure(tStatus2& status) override { primitive->configure(status); }
    bool runCommand(u32 code, iControlParameterBlock*, iControlParameterBlock*, tStatus2& status) override
    {
        if (code != tAI_ADCSettings::kRuntimeControl) return false;
        primitive->runtimeControl(1, status);
        return true;
    }
};
}
