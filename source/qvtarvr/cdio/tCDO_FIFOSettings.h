// Settings of the FIFO of clocked digital output.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tCDO_FIFOSettings : tSettings<tCDO_FIFOSettings> {
    QV_OBJECT(tCDO_FIFOSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    i32 primaryModeFlag = 0;   // when the FIFO asks for a transfer
    u32 secondaryModeFlag = 1; // 1: through a buffer, 0: immediate transfers

    auto fields(auto&& visit)
    {
        return visit(primaryModeFlag, secondaryModeFlag, identifier, runtimePrimitiveID);
    }
};
}
