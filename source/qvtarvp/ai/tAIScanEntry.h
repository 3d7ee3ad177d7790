// One entry of the scan list: how the front end measures a channel.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "source/qvtarvrlp/channelCaps.h"
#include "source/qvtarvrlp/tScaledValue.h"

namespace nQVUJP100 {
struct tAIScanEntry {
    u32 lastOfGroup = 0;
    u32 word1 = 0;
    u32 attribute104 = 0;
    tScaledRange range = {{-10, 0, kVolts}, {10, 0, kVolts}};
    i32 negativeInput = 0; // a channel number or a tInputCode
    i32 positiveInput = kAIGround;
    i32 coupling = 0;
    u32 mux = 0;
    u32 filter = 0;
    u32 autoZeroMode = 0;
    u32 word6 = 0;
    i32 bridge = 4; // none
    u32 bridgeA = 0;
    u32 bridgeB = 0;
    u32 word10 = 0;
    tTaggedValue excitation;
    i32 usageType = kAnyUsageType;
    i32 resistance = 0;
    std::vector<u32> extraValues;

    // Of a range or excitation that may be missing: 0 V to 0 V, no excitation.
    template <class Value> static Value valueOrNone(const Value* given, const tStatus2& status)
    {
        return given && status.code >= 0 ? *given : Value{};
    }

    auto fields(auto&& visit)
    {
        return visit(lastOfGroup, word1, attribute104, range, negativeInput, positiveInput, coupling, mux,
                     filter, autoZeroMode, word6, bridge, bridgeA, bridgeB, word10, excitation, usageType,
                     resistance, extraValues);
    }
    friend bool operator==(const tAIScanEntry& a, const tAIScanEntry& b) { return sameFields(a, b); }
};

using tAIScanList = std::vector<tAIScanEntry>;
}
