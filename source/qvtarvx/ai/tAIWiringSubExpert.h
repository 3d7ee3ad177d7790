// The names of the connector terminals to which a channel is wired. They are for the user only.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeIDs.h"
#include "source/qvtarvx/ai/tAIChannelSite.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
class tAIWiringSubExpert {
public:
    // Blanks all names, since no configuration writes each of them. The map is the channel's.
    void initialize(const tAIChannelSite& newSite, tTARVAttributeMap& newChannel, tStatus2& status);
    void computeTerminalNames(const tAIInputCodes& inputs, tStatus2& status);
    iAttribute* getWiringAttribute(i32 id, tStatus2& status); // null: the board has no such terminal

private:
    void computeOrdinaryNames(const tAIInputCodes& inputs, tStatus2& status);
    void computeQ331Names(const tAIInputCodes& inputs, tStatus2& status);
    i32 getChannelValue(i32 id, tStatus2& status) const;

    const tAIChannelSite* site = nullptr;
    tTARVAttributeMap* channel = nullptr;
    tTARVAttributeMap attributes;
    tTextAttribute attribute8649{8649}, positive{nQVBEVA100::kPositiveTerminal},
        negative{nQVBEVA100::kNegativeTerminal}, connector{nQVBEVA100::kConnector},
        module{nQVBEVA100::kAccessoryName};
    tTextAttribute positiveVoltageExcitation{nQVBEVA100::kPositiveVoltageExcitation},
        positiveExcitationTerminal{nQVBEVA100::kPositiveExcitationTerminal};
    tTextAttribute negativeVoltageExcitation{nQVBEVA100::kNegativeVoltageExcitation},
        negativeExcitationTerminal{nQVBEVA100::kNegativeExcitationTerminal};
    tTextAttribute quarterBridge{nQVBEVA100::kQuarterBridgeTerminal};
    tTextAttribute positiveCurrentExcitation{nQVBEVA100::kPositiveCurrentExcitation},
        negativeCurrentExcitation{nQVBEVA100::kNegativeCurrentExcitation};
};
}
