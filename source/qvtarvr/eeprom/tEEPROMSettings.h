// Settings of access to the EEPROM.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tEEPROMSettings : tSettings<tEEPROMSettings> {
    QV_OBJECT(tEEPROMSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 word1 = kNotSet;

    // Visits the fields in this fixed order, the inherited runtimePrimitiveID last, and passes on
    // what the visitor returns.
    auto fields(auto&& visit) { return visit(identifier, word1, runtimePrimitiveID); }
};
}
