// Settings of analog output that writes its samples straight to the converters.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tAO_DACTransferSettings : tSettings<tAO_DACTransferSettings> {
    QV_OBJECT(tAO_DACTransferSettings, tPrimitiveSettings)

    std::vector<u32> dacSupervisorKeys; // one for each channel of the task, in its order
    u32 notifyDone = 0;
    u32 updateTimingPerSet = 0; // every set of samples ends with a software update
    u32 useTiming = 0;
    u32 timingSupervisorKey = kNotSet;

    auto fields(auto&& visit)
    {
        return visit(notifyDone, updateTimingPerSet, useTiming, timingSupervisorKey, dacSupervisorKeys,
                     runtimePrimitiveID);
    }
};
}
