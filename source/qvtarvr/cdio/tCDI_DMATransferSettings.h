// Settings of clocked digital input by DMA.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tCDI_DMATransferSettings : tSettings<tCDI_DMATransferSettings> {
    QV_OBJECT(tCDI_DMATransferSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 dmaChannelId = kNotSet;
    u32 coordinatorId = kNotSet;
    i32 finite = 0;
    tGeneralIdentifier endpointIdentifier;

    // Hands all fields to the visitor in one fixed order, ending with runtimePrimitiveID, which is
    // not declared here. A field left out would go unseen by visitors.
    auto fields(auto&& visit)
    {
        return visit(identifier, dmaChannelId, coordinatorId, finite, endpointIdentifier, runtimePrimitiveID);
    }
};
}
