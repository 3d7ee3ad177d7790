// The coupling of an analog-input channel.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvx/ai/tAIChannelSite.h"

namespace nQVUJX100 {
class tTARVAttributeMap;

class tAICouplingSubExpert {
public:
    // Keeps the address of `newSite`, not a copy, so the site must outlive this object.
    void initialize(const tAIChannelSite& newSite, tTARVAttributeMap& map, tStatus2& status);
    // For the front end: 0 direct, 1 alternating.
    i32 getCouplingCode(const tTaggedValue* excitation, tStatus2& status);
    // False once the status has failed, even for equal couplings.
    bool isSameCoupling(tAICouplingSubExpert& other, tStatus2& status);

    tAttributeEnum<nQVBEVA100::tCoupling> coupling{nQVBEVA100::kAICoupling};

private:
    // Null until `initialize`; `getCouplingCode` needs it for every coupling but AC.
    const tAIChannelSite* site = nullptr;
};
}
