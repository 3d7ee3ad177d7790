// Measures ground beside a channel and subtracts it. No board offers this; on them the mode is always "none".
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/expressions.h"
#include "platform/qvbevfp/iChannelTaskFacade.h"
#include "source/qvtarvx/ai/tAITerminalSubExpert.h"

namespace nQVUJX100 {
class tAIAutoZeroSubExpert : public nQVJUV200::iAttributeObserver {
public:
    ~tAIAutoZeroSubExpert() override;
    void initialize(const tAIChannelSite& newSite, const tWString& newChannelName,
                    tAITerminalSubExpert& newTerminal, tTARVAttributeMap& map, tStatus2& status);

    u32 getAutoZeroModeCode(tStatus2& status); // for the scan list
    bool isAutoZeroMode10244(tStatus2& status);
    void checkAutoZeroMode(bool isFirst, i32& shared, tStatus2& status);

    // The part of the scaling: `changed` becomes 1 when the ground channel's scaling is new.
    void refreshReference(u32& changed, tStatus2& status);
    void wrapInput(nQVFENQ200::iInputExpression*& input, tStatus2& status);

    void onAttributeChanged(const nQVJUV200::tAttributeBase* previous, nQVJUV200::tAttributeBase* attribute,
                            tStatus2& status) override;

    tAttributeObservable<i32> mode{nQVBEVA100::kAutoZeroMode};
    tTextAttribute referenceName{nQVBEVA100::kAutoZeroReference}; // of the ground channel; empty: none

private:
    bool isSupported() const { return site && site->getFrontEnd().autoZero > 0; }
    bool isInternalChannel() const;
    bool subtractsReference(u32 line, tStatus2& status); // an unknown mode is reported at the line
    void installReferenceChannel(tStatus2& status);
    void releaseReferenceChannel(tStatus2& status);
    void dropReference(tStatus2& status);

    const tAIChannelSite* site = nullptr;
    nQVJUV200::iChannelTaskFacade* channels = nullptr;
    const tWString* channelName = nullptr;
    tAITerminalSubExpert* terminal = nullptr;
    nQVJUV200::iChannelExpert* reference = nullptr;
    nQVFENQ200::tInputSubtractExpression difference;
};
}
