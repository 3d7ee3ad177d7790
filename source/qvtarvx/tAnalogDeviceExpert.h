// What the device experts of analog inputs and of analog outputs have in common: the board, the attributes of
// the device, and the accessories between the board and the user.
#pragma once

#include "platform/qvbevfp/iDeviceExpert.h"
#include "platform/qvbevfp/terminals.h"
#include "source/qvtarvx/frameworkObjects.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
class tAnalogDeviceExpert : public nQVJUV200::iDeviceExpert,
                            public nQVFENQ200::iTerminalProviderExpert,
                            public nQVJUV200::iControlProviderExpert {
public:
    void setParentExpert(iDeviceExpert* newParent, tStatus2& status) override;
    void addChildExpert(iDeviceExpert* child, tStatus2& status) override;
    void exportDeviceAttributes(iObjectWriter& writer, tStatus2& status) override;
    void analyzeTiming(tStatus2& status) override;

    iAttribute* queryDeviceAttributePtr(i32, const tWString&, tStatus2&) override { return nullptr; }
    iAttribute* queryDeviceAttributePtr(i32 id, tStatus2& status) override;

protected:
    void identifyBoard(const IholqObjectEZPtr& device, tStatus2& status);
    virtual const tDeviceCapabilityRecord* findRecord(u32 productID, tStatus2& status) const;

    // Every verification asks first: -50004 after an initialisation that did not reach its end.
    bool isReady(tStatus2& status) const;

    iTaskFacade* task = nullptr;
    tGUID guid;
    const tDeviceCapabilityRecord* capabilities = nullptr;
    u32 isAlternateDevice = 0;
    iDeviceExpert* parent = nullptr; // nearer to the hardware
    bool isComplete = false;         // the derived expert says so
    tFrameworkObject<nQVWEV220::iTerminalUtilities> terminals;
    tTARVAttributeMap attributes;

private:
    std::vector<iDeviceExpert*> children;
};
}
