// An accessory between a board and the user: puts a channel expert of its own in front of each of the
// board's, and hands on what it does not answer itself.
#pragma once

#include "platform/qvbevfp/iDeviceExpert.h"
#include "source/qvtarvx/tChannelExpert.h"

namespace nQVUJX100 {
class tAccessoryDeviceExpert : public nQVJUV200::iDeviceExpert {
public:
    QV_CLASS_ID(tAccessoryDeviceExpert, nQVJUV200::iDeviceExpert)
    void initialize(iTaskFacade* newTask, IholqObjectEZPtr newConfiguration, tStatus2& status) override;
    void setParentExpert(iDeviceExpert* newParent, tStatus2& status) override;
    void addChildExpert(iDeviceExpert*, tStatus2&) override {} // nobody asks for them
    iChannelExpert* createChannel(const tWString& name, const nQVJUV200::tPhysicalChannelConfigurationItr& at,
                                  tStatus2& status) override;
    void disableChannel(const tWString& name, tStatus2& status) override;
    void exportDeviceAttributes(iObjectWriter& writer, tStatus2& status) override;
    void analyzeChannels(tStatus2&) override {}
    void analyzeTiming(tStatus2&) override {}
    void compile(tStatus2&) override {}

    tObject* queryExpertInterface(const tClass&, tStatus2&) override { return nullptr; }
    iAttribute* queryDeviceAttributePtr(i32 id, const tWString& channel, tStatus2& status) override;
    iAttribute* queryDeviceAttributePtr(i32 id, tStatus2& status) override;

protected:
    virtual std::unique_ptr<tChannelExpert>
    createChannelExpert(const tWString& name, iChannelExpert* boardChannel,
                        const nQVJUV200::tPhysicalChannelConfiguration& configuration, tStatus2& status) = 0;

    iDeviceExpert* parent = nullptr;
    iTaskFacade* task = nullptr;
    IholqObjectEZPtr configuration;
    std::vector<std::unique_ptr<tChannelExpert>> channels;
};
}
