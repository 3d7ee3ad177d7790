// The names of the connector terminals to which a channel is wired. They are for the user only.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "source/qvtarvx/ai/tAIChannelSite.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
class tAIWiringSubExpert {
public:
    // The map is the channel's.
    void initialize(const tAIChannelSite& newSite, tTARVAttributeMap& newChannel, tStatus2& status);
    bool areNamesComputed() const { return isComputed; }
    void computeTerminalNames(const tAIInputCodes& inputs, tStatus2& status);
    iAttribute* getWiringAttribute(i32 id, tStatus2& status); // null: the board has no such terminal

private:
    void computeOrdinaryNames(const tAIInputCodes& inputs, tStatus2& status);
    void computeQ331Names(const tAIInputCodes& inputs, tStatus2& status);
    i32 getChannelValue(i32 id, tStatus2& status) const;

    const tAIChannelSite* site = nullptr;
    tTARVAttributeMap* channel = nullptr;
    tTARVAttributeMap attributes;
    tTextAttribute attribute8649{8649}, positive{8654}, negative{8655}, connector{8853}, module{8650};
    tTextAttribute positiveVoltageExcitation{8659}, positiveExcitationTerminal{10676};
    tTextAttribute negativeVoltageExcitation{8660}, negativeExcitationTerminal{10677};
    tTextAttribute quarterBridge{8677};
    tTextAttribute positiveCurrentExcitation{8657}, negativeCurrentExcitation{8658};
    bool isComputed = false;
};
}
