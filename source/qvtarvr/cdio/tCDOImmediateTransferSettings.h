// Settings of clocked digital output that is written on the caller's thread.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tCDOImmediateTransferSettings : tSettings<tCDOImmediateTransferSettings> {
    QV_OBJECT(tCDOImmediateTransferSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 fifoSupervisorKey = kNotSet;
    u32 fifoDepth = 0;
    i32 sampleMode = 3; // 0 continuous, 1 finite, 3 not configured
    u32 totalSamples = 0;
    u32 word5 = 0;
    u32 writePath = 0; // 0 plain, else hardware-timed single point

    auto fields(auto&& visit)
    {
        return visit(fifoSupervisorKey, fifoDepth, sampleMode, totalSamples, word5, writePath, identifier,
                     runtimePrimitiveID);
    }
};
}
