// Settings of the FIFO of clocked digital input.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tCDI_FIFOSettings : tSettings<tCDI_FIFOSettings> {
    QV_OBJECT(tCDI_FIFOSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    i32 primaryModeFlag = 0;   // when the FIFO asks for a transfer
    u32 secondaryModeFlag = 1; // as for outputs, but inputs never clear it

    auto fields(auto&& visit)
    {
        return visit(primaryModeFlag, secondaryModeFlag, identifier, runtimePrimitiveID);
    }
};
}
