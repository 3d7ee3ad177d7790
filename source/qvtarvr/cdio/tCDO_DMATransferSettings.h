// Settings of clocked digital output by DMA.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tCDO_DMATransferSettings : tSettings<tCDO_DMATransferSettings> {
    QV_OBJECT(tCDO_DMATransferSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 dmaChannelId = kNotSet;
    u32 coordinatorId = kNotSet;
    i32 mode = 0;                           // 0 continuous, 1 finite, 2 repeated from the FIFO
    i32 totalSamples = 0, prefillCount = 0; // travel with the others; the transfer needs neither
    tGeneralIdentifier endpointIdentifier;

    auto fields(auto&& visit)
    {
        return visit(identifier, dmaChannelId, coordinatorId, mode, streamedAs<i32, u32>(totalSamples),
                     streamedAs<i32, u32>(prefillCount), endpointIdentifier, runtimePrimitiveID);
    }
};
}
