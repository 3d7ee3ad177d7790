// Settings of one analog-output channel.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
// Carries the values for one analog output and hands them to a visitor in a fixed order, with the
// identifier declared first but visited after the plain values.
struct tAO_DACSettings : tSettings<tAO_DACSettings> {
    QV_OBJECT(tAO_DACSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 channel = 0;
    i32 updateMode = 0;
    i32 bipolar = 1;
    i32 referenceFlag = 0;
    i32 referenceCode = 0;
    i32 offsetCode = 7;
    u32 dacMode = 0;

    auto fields(auto&& visit)
    {
        return visit(channel, updateMode, bipolar, referenceFlag, referenceCode, offsetCode, dacMode,
                     identifier, runtimePrimitiveID);
    }
};
}
