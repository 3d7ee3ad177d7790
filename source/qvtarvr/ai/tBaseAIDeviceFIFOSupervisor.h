// Reserves the FIFO between converter and host for a task, and lends it to the task's transfer.
#pragma once

#include "source/qvtarvp/ai/tBaseAIDeviceFIFOPrimitive.h"
#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvr/tTrackedSupervisor.h"

namespace nQVUJR100 {
class tBaseAIDeviceFIFOSupervisor final
    : public tTrackedSupervisor<nQVUJP100::tBaseAIDeviceFIFOPrimitive, tAIDeviceFIFOSettings> {
public:
    QV_OBJECT(tBaseAIDeviceFIFOSupervisor, iPrimitiveSupervisor)
    tBaseAIDeviceFIFOSupervisor()
        : tTrackedSupervisor({{"source/qvtarvr/ai/tBaseAIDeviceFIFOSupervisor"}, 181}, {})
    {
    }
    nQVUJP100::tBaseAIDeviceFIFOPrimitive* getFIFO() const { return primitive.get(); } // null: not reserved

private:
    void configure(tStatus2& status) override { primitive->configure(settings.runtimeData, status); }
};
}
