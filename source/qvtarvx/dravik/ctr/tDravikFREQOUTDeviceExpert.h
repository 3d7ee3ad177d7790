// The frequency output of one board in a task. Owns the attributes, the timing, and the only channel that
// there can be. The framework creates it by name.
#pragma once

#include "source/qvtarvx/dravik/ctr/tDravikCtrAttributeManager.h"
#include "source/qvtarvx/dravik/ctr/tDravikFREQOUTChannelExpert.h"
#include "source/qvtarvx/dravik/ctr/tDravikFREQOUTTimingExpert.h"

namespace nQVUJX100 {
// Joins two roles in one object: the expert for a device, which builds and compiles the channel,
// and the provider of control operations for commit, start, stop and uncommit. initialize has to
// succeed before createChannel and compile can work, and queryExpertInterface hands out the second
// role and the timing expert. The channel and the timing expert both work on the one attribute
// manager held here.
class tDravikFREQOUTDeviceExpert final : public nQVJUV200::iDeviceExpert, public iControlProviderExpert {
public:
    QV_OBJECT(tDravikFREQOUTDeviceExpert, nQVJUV200::iDeviceExpert, iControlProviderExpert)

    void initialize(iTaskFacade* newTask, IholqObjectEZPtr device, tStatus2& status) override;
    void setParentExpert(iDeviceExpert* newParent, tStatus2&) override { parent = newParent; }
    void addChildExpert(iDeviceExpert*, tStatus2&) override {}
    iChannelExpert* createChannel(const tWString& name, const nQVJUV200::tPhysicalChannelConfigurationItr& at,
                                  tStatus2& status) override;
    void disableChannel(const tWString& name, tStatus2& status) override;
    void exportDeviceAttributes(iObjectWriter&, tStatus2&) override {}
    void analyzeChannels(tStatus2&) override {}
    void analyzeTiming(tStatus2&) override {}
    void compile(tStatus2& status) override;

    tObject* queryExpertInterface(const tClass& type, tStatus2& status) override;
    iAttribute* queryDeviceAttributePtr(i32, const tWString&, tStatus2&) override { return nullptr; }
    iAttribute* queryDeviceAttributePtr(i32, tStatus2&) override { return nullptr; }

    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addStartControlOperations(tControlOperations& to, tStatus2& status) override;
    void addStopControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;

private:
    iTaskFacade* task = nullptr;
    const tDeviceCapabilityRecord* board = nullptr; // null: the initialisation failed
    // Not owned. When set, it takes part in creating and disabling channels and answers the
    // interface queries that end here.
    iDeviceExpert* parent = nullptr;
    // Declared before timing and channel, which refer to it: members are destroyed in reverse
    // order, so it outlives both.
    tDravikCtrAttributeManager manager;
    tDravikFREQOUTTimingExpert timing;
    // Null before createChannel and again after disableChannel; the control operations then leave
    // the channel out.
    std::unique_ptr<tDravikFREQOUTChannelExpert> channel;
};
}
