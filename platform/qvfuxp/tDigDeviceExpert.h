// The device expert of digital tasks. The module replaces the parts in which its boards differ, through hooks
// that are called after the construction: they return null and set the status on failure.
#pragma once

#include "platform/qvfuxp/settingsBuilders.h"

namespace nQVFUX100 {
class tDigDeviceExpert : public virtual iDeviceExpert, public iAttributeProvider {
public:
    QV_OBJECT(tDigDeviceExpert, iDeviceExpert)
    tDigDeviceExpert() = default;
    ~tDigDeviceExpert() override; // without touching the run-time: the task drops settings with their ids
    tDigDeviceExpert(const tDigDeviceExpert&) = delete;
    tDigDeviceExpert& operator=(const tDigDeviceExpert&) = delete;

    void initialize(iTaskFacade* newTask, IholqObjectEZPtr device, tStatus2& status) override;
    void setParentExpert(iDeviceExpert* newParent, tStatus2& status) override;
    void addChildExpert(iDeviceExpert* newChild, tStatus2& status) override;
    iChannelExpert* createChannel(const tWString& name, const tPhysicalChannelConfigurationItr& at,
                                  tStatus2& status) override;
    void disableChannel(const tWString& name, tStatus2& status) override;
    void exportDeviceAttributes(iObjectWriter&, tStatus2&) override {}
    void analyzeChannels(tStatus2&) override {}
    void analyzeTiming(tStatus2& status) override;
    void compile(tStatus2& status) override;
    tObject* queryExpertInterface(const tClass& type, tStatus2& status) override;
    iAttribute* queryDeviceAttributePtr(i32, const tWString&, tStatus2&) override { return nullptr; }
    iAttribute* queryDeviceAttributePtr(i32, tStatus2&) override { return nullptr; }
    iAttribute* getAttributePtr(i32, const tWString&, tStatus2&) override { return nullptr; }
    iAttribute* getAttributePtr(i32, tStatus2&) override { return nullptr; }

protected:
    virtual tDigDeviceCapabilities* _createDeviceCapabilities(tStatus2& status);
    virtual tImmedDigSettingsBuilder* _createImmedDigSettingsBuilder(tStatus2& status);
    virtual iDigStreamBuilder* _createStreamBuilder(tStatus2& status); // tImmedDigStreamBuilder
    virtual tDigChannelExpert* _createChannelExpert(tStatus2& status);
    virtual tLineTree* _createLineTree(tStatus2& status);
    virtual tChannelGroup* _createChannelGroup(tStatus2& status);

    // How every compilation begins: without the subdevices that the task no longer uses.
    void startCompile(tStatus2& status);

    iTaskFacade* task = nullptr;
    tImmedDigSettingsBuilder* immediateBuilder = nullptr;
    tChannelGroup* channelGroup = nullptr;
    tLineTree* lineTree = nullptr;
    tDigDeviceCapabilities* capabilities = nullptr;
    std::vector<tDigChannelExpert*> channels;
    iDigStreamBuilder* streamBuilder = nullptr; // the module may replace it
    iDigControlProviderExpert* controlProviders = nullptr;
    u32 compileStarted = 0;

private:
    iDeviceExpert* parent = nullptr;
    std::vector<iDeviceExpert*> children;
};
}
