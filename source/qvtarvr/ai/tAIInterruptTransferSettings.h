// Settings of analog input that moves its samples at interrupt time.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tAIInterruptTransferSettings : tSettings<tAIInterruptTransferSettings> {
    QV_OBJECT(tAIInterruptTransferSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 bufferSupervisorKey = kNotSet;
    u32 fifoSupervisorKey = kNotSet;

    auto fields(auto&& visit)
    {
        return visit(bufferSupervisorKey, fifoSupervisorKey, identifier, runtimePrimitiveID);
    }
};
}
