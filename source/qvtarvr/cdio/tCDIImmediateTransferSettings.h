// Settings of clocked digital input that is read on the caller's thread.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tCDIImmediateTransferSettings : tSettings<tCDIImmediateTransferSettings> {
    QV_OBJECT(tCDIImmediateTransferSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 fifoSupervisorKey = kNotSet;
    u32 fifoDepth = 0;
    i32 sampleMode = 3; // 0 continuous, 1 finite, 3 not configured
    u32 totalSamples = 0;
    u32 keepNewest = 0; // older samples are dropped
    u32 warnWhenDataRemain = 0;
    tSSTimeAbsolute sampleInterval;

    auto fields(auto&& visit)
    {
        return visit(fifoSupervisorKey, fifoDepth, sampleMode, totalSamples, keepNewest, warnWhenDataRemain,
                     sampleInterval, identifier, runtimePrimitiveID);
    }
};
}
