// Knows the inputs of a board's analog trigger. The capability record of a board names the class.
#pragma once

#include "platform/qvbrqp/tObject.h"
#include "platform/qvwev2p/iTerminalUtilities.h"

namespace nQVUJX100 {
class iChipAnalogTriggerSubExpert : public virtual tObject {
public:
    QV_CLASS_ID(iChipAnalogTriggerSubExpert, tObject)
    void initialize(nQVWEV220::iTerminalUtilities* newTerminals, const tGUID& newDevice)
    {
        terminals = newTerminals;
        device = &newDevice;
    }
    virtual void verifySource(const tWString& terminal, tStatus2& status) = 0;
    virtual u32 getSourceSelector() const = 0; // as the run-time settings name the source

protected:
    nQVWEV220::iTerminalUtilities* terminals = nullptr;
    const tGUID* device = nullptr;
};

// The terminals "APFI0" and "APFI1".
class tAPFIAnalogTriggerSubExpert : public iChipAnalogTriggerSubExpert {
public:
    QV_OBJECT(tAPFIAnalogTriggerSubExpert, iChipAnalogTriggerSubExpert)
    void verifySource(const tWString& terminal, tStatus2& status) override;
    u32 getSourceSelector() const override { return selector; }

private:
    u32 selector = 1;
};
}
