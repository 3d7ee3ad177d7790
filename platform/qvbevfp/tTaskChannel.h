// A channel of a task as its user sees it: the outermost channel expert, and the names of the user's scales.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/iDeviceExpert.h"

namespace nQVTEQ100 {
class tTaskChannel final : public nQVJUV200::iChannelExpert {
public:
    explicit tTaskChannel(const tWString& name);
    const tWString& getName() const { return name; }
    void setExpert(nQVJUV200::iDeviceExpert* newDevice, iChannelExpert* newExpert)
    {
        device = newDevice;
        expert = newExpert;
    }
    void disable(); // deletes the channel's experts
    iAttributeTransaction* getTransaction() const;

    void setChildChannelExpert(iChannelExpert*, tStatus2&) override {} // nobody is nearer to the user
    iAttribute* queryChannelAttributePtr(i32 id, const tWString& channel, tStatus2&) override;
    iAttribute* queryChannelAttributePtr(i32 id, tStatus2&) override;
    tObject* queryChannelExpertInterfaceChainToParent(const tClass&, tStatus2&) override;
    tObject* queryChannelExpertInterfaceChainToChild(const tClass&, tStatus2&) override { return nullptr; }
    void exportChannelAttributes(iObjectWriter&, tStatus2&) override;

private:
    const tWString name;
    nQVJUV200::iDeviceExpert* device = nullptr;                            // the last of the channel's chain
    iChannelExpert* expert = nullptr;                                      // owned by the device's expert
    nQVJUV200::tTextAttribute inputScaleName{6112}, outputScaleName{4488}; // empty: there are no such scales
};
}
