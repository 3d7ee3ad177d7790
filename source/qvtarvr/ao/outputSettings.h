// Settings of output transfers that only other modules create, fill and read. The board does nothing with
// them: kinds, order and defaults are what counts.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
// Plain data in pairs: a block of runtime data, and the settings that hold that block as their
// first own member. Each struct hands its members to a visitor through fields, in one fixed
// sequence, and returns what the visitor returns. The settings pass the runtime block as a single
// argument, so a visitor has to deal with the nested struct itself, and they end with
// runtimePrimitiveID, which they inherit. Moving, adding or retyping a member changes what each
// visitor meets.
struct tAOImmedTransferRuntimeData {
    u32 word0 = 0, word1 = 0, word2 = 0;

    auto fields(auto&& visit) { return visit(word0, word1, word2); }
};

struct tAOImmedTransferSettings : tSettings<tAOImmedTransferSettings> {
    QV_OBJECT(tAOImmedTransferSettings, tPrimitiveSettings)

    tAOImmedTransferRuntimeData runtimeData;
    // These two start as kNotSet and word3 as 0, so a reader can tell an untouched value only for
    // the first two.
    u32 word1 = kNotSet, word2 = kNotSet;
    std::string text;
    u32 word3 = 0;

    auto fields(auto&& visit) { return visit(runtimeData, word1, word2, text, word3, runtimePrimitiveID); }
};

struct tAOInterruptTransferRuntimeData {
    u64 count = 0;
    u32 word1 = 0, word2 = 0, word3 = 0;
    // Signed between unsigned neighbours: a visitor that goes by type meets an i32 at this place.
    i32 word4 = 0;
    u32 word5 = 0, word6 = 0, word7 = 0;

    auto fields(auto&& visit) { return visit(count, word1, word2, word3, word4, word5, word6, word7); }
};

struct tAOInterruptTransferSettings : tSettings<tAOInterruptTransferSettings> {
    QV_OBJECT(tAOInterruptTransferSettings, tPrimitiveSettings)

    tAOInterruptTransferRuntimeData runtimeData;
    u32 word1 = kNotSet, word2 = kNotSet;
    std::string text;

    auto fields(auto&& visit) { return visit(runtimeData, word1, word2, text, runtimePrimitiveID); }
};

struct tAOWaitForNextSampleClockRuntimeData {
    // The defaults are not all zero: an untouched block visits as 100, 0, 1.
    u32 word0 = 100, word1 = 0;
    i32 word2 = 1;

    auto fields(auto&& visit) { return visit(word0, word1, word2); }
};

struct tAOWaitForNextSampleClockSettings : tSettings<tAOWaitForNextSampleClockSettings> {
    QV_OBJECT(tAOWaitForNextSampleClockSettings, tPrimitiveSettings)

    tAOWaitForNextSampleClockRuntimeData runtimeData;
    u32 word1 = kNotSet, word2 = 0;

    auto fields(auto&& visit) { return visit(runtimeData, word1, word2, runtimePrimitiveID); }
};

struct tOutputDMATransferRuntimeData {
    i32 word0 = 0;
    u32 word1 = 0;
    i32 word2 = 1;
    u32 word3 = 0;

    auto fields(auto&& visit) { return visit(word0, word1, word2, word3); }
};

struct tOutputDMATransferSettings : tSettings<tOutputDMATransferSettings> {
    QV_OBJECT(tOutputDMATransferSettings, tPrimitiveSettings)

    tOutputDMATransferRuntimeData runtimeData;
    u32 word1 = kNotSet, word2 = kNotSet, word3 = kNotSet;
    tGeneralIdentifier identifier;
    u32 word4 = kNotSet;

    // The identifier stands between word3 and word4, in step with the declarations, not next to
    // runtimePrimitiveID.
    auto fields(auto&& visit)
    {
        return visit(runtimeData, word1, word2, word3, identifier, word4, runtimePrimitiveID);
    }
};

struct tOutputTimingControllerRuntimeData {
    u32 word0 = 0, word1 = 0, word2 = 0, word3 = 0;
    i32 word4 = 0, word5 = 1, word6 = 1, word7 = 0, word8 = 1, word9 = 0;
    u32 word10 = 2;
    i32 word11 = 0, word12 = 0, word13 = 0;
    u32 word14 = 1;
    i32 word15 = 0;
    u32 word16 = 0;
    // The numbers in the names are positions counted from 0: this vector takes place 17, between
    // word16 and word18, and count takes place 22, between word21 and word23.
    std::vector<u32> values;
    u32 word18 = 1, word19 = 0, word20 = 0, word21 = 0;
    u64 count = 0;
    u32 word23 = 0;
    i32 word24 = 0;
    u32 word25 = 0, word26 = 0;

    auto fields(auto&& visit)
    {
        return visit(word0, word1, word2, word3, word4, word5, word6, word7, word8, word9, word10, word11,
                     word12, word13, word14, word15, word16, values, word18, word19, word20, word21, count,
                     word23, word24, word25, word26);
    }
};

struct tOutputTimingControllerSettings : tSettings<tOutputTimingControllerSettings> {
    QV_OBJECT(tOutputTimingControllerSettings, tPrimitiveSettings)

    tOutputTimingControllerRuntimeData runtimeData;
    tGeneralIdentifier identifier;
    u32 word1 = kNotSet, word2 = 0, word3 = 0, word4 = 0;

    // Here the identifier comes right after the runtime data and before the words, unlike in the
    // DMA transfer settings.
    auto fields(auto&& visit)
    {
        return visit(runtimeData, identifier, word1, word2, word3, word4, runtimePrimitiveID);
    }
};
}
