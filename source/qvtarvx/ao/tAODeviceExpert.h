// The analog outputs of one board in a task, as the framework creates them by name: it forwards all to the
// expert that knows them.
#pragma once

#include "platform/qvbevfp/iDeviceExpert.h"

namespace nQVUJX100 {
// Holds no channels or settings itself; its state is the one pointer to the wrapped expert.
class tAODeviceExpert : public nQVJUV200::iDeviceExpert {
public:
    QV_OBJECT(tAODeviceExpert, nQVJUV200::iDeviceExpert)

    void initialize(iTaskFacade* task, IholqObjectEZPtr device, tStatus2& status) override;
    void setParentExpert(iDeviceExpert* parent, tStatus2& status) override;
    void addChildExpert(iDeviceExpert* child, tStatus2& status) override;
    // The channel comes from the wrapped expert. The result is null when there is none, so callers
    // must test it.
    nQVJUV200::iChannelExpert* createChannel(const tWString& name,
                                             const nQVJUV200::tPhysicalChannelConfigurationItr& at,
                                             tStatus2& status) override;
    void disableChannel(const tWString& name, tStatus2& status) override;
    void exportDeviceAttributes(iObjectWriter& writer, tStatus2& status) override;
    // Fails with -50004 when initialize made no expert, and so does compile; analyzeTiming stays
    // silent in that case.
    void analyzeChannels(tStatus2& status) override;
    void analyzeTiming(tStatus2& status) override;
    void compile(tStatus2& status) override;

    // Answers for the wrapped expert and not for this object, so the interfaces found belong to
    // the inner one.
    tObject* queryExpertInterface(const tClass& type, tStatus2& status) override;
    iAttribute* queryDeviceAttributePtr(i32 id, const tWString& channel, tStatus2& status) override;
    iAttribute* queryDeviceAttributePtr(i32 id, tStatus2& status) override;

private:
    // Owned here and destroyed with this object. Null until initialize has made it.
    std::unique_ptr<iDeviceExpert> wrapped;
};
}
