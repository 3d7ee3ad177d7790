// Settings of the analog-output ground reference.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tAOGroundRefSettings : tSettings<tAOGroundRefSettings> {
    QV_OBJECT(tAOGroundRefSettings, tPrimitiveSettings)

    enum tControlCode : u32 { // what the supervisor does besides a task's actions
        kEnable = 257,
        kDisable = 258,
        kIsEnabled = 259, // answers 4 bytes
    };

    tGeneralIdentifier identifier;
    i32 groundRefDisabled = 0; // requests to switch it do nothing

    auto fields(auto&& visit) { return visit(identifier, groundRefDisabled, runtimePrimitiveID); }
};
}
