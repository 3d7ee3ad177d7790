// Settings of clocked digital input that moves its samples at interrupt time.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tCDIInterruptTransferSettings : tSettings<tCDIInterruptTransferSettings> {
    QV_OBJECT(tCDIInterruptTransferSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 bufferSupervisorKey = kNotSet;
    u32 fifoSupervisorKey = kNotSet;
    u32 chunkLimit = 0;   // samples that one interrupt may move
    i32 sampleMode = 3;   // 0 continuous, 1 finite, 3 not configured
    u32 transferUnit = 0; // samples in one move
    u32 totalSamples = 0;

    auto fields(auto&& visit)
    {
        return visit(bufferSupervisorKey, fifoSupervisorKey, chunkLimit, sampleMode, transferUnit,
                     totalSamples, identifier, runtimePrimitiveID);
    }
};
}
