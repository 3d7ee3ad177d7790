// Settings of access to the data sheets that sensors carry.
#pragma once

#include "source/qvtarvr/tEmptySettings.h"

namespace nQVUJR100 {
struct tTEDSSettings : tSettings<tTEDSSettings> {
    QV_OBJECT(tTEDSSettings, tPrimitiveSettings)

    tEmptyRuntimeData runtimeData;
    u32 word1 = kNotSet;
    u32 word2 = kNotSet;
    u32 word3 = kNotSet;
    u32 word4 = kNotSet;
    tGeneralIdentifier identifier;

    auto fields(auto&& visit) { return visit(word1, word2, word3, word4, identifier, runtimePrimitiveID); }
};
}
