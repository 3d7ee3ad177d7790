// Settings of the analog-output ground reference.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tAOGroundRefSettings : tSettings<tAOGroundRefSettings> {
    QV_OBJECT(tAOGroundRefSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    i32 groundRefDisabled = 0; // requests to switch it do nothing

    auto fields(auto&& visit) { return visit(identifier, groundRefDisabled, runtimePrimitiveID); }
};
}
