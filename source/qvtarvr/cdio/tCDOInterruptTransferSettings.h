// Settings of clocked digital output that moves its samples at interrupt time.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tCDOInterruptTransferSettings : tSettings<tCDOInterruptTransferSettings> {
    QV_OBJECT(tCDOInterruptTransferSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 bufferSupervisorKey = kNotSet;
    u32 fifoSupervisorKey = kNotSet;
    u32 chunkLimit = 0;   // samples that one interrupt may move
    i32 mode = 3;         // 0 continuous, 1 finite, 2 repeated from the FIFO, 3 not configured
    u32 transferUnit = 0; // samples in one move
    u32 totalSamples = 0;
    u32 prefillCount = 0;

    auto fields(auto&& visit)
    {
        return visit(bufferSupervisorKey, fifoSupervisorKey, chunkLimit, mode, transferUnit, totalSamples,
                     prefillCount, identifier, runtimePrimitiveID);
    }
};
}
