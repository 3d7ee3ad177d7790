// What a task offers to experts that look at its channels.
#pragma once

#include "platform/qvbevfp/iChannelExpert.h"

namespace nQVJUV200 {
// Holds names as text and no pointers, so filling one in ties the caller to no channel, device or
// scale object.
struct tLocalChannelSpecification {
    tWString name, endpointDeviceIdentifier;
    std::vector<tWString> physicalChannelNames, scaleNames;
};

// Channels are addressed by name here. A missing one is an ordinary answer of getChannel, so test
// the returned pointer as well as the status before using it.
class iChannelTaskFacade : public virtual tObject {
public:
    QV_CLASS_ID(iChannelTaskFacade, tObject)
    virtual iChannelExpert* getChannel(const tWString& name, tStatus2& status) = 0; // null: none
    virtual void createChannel(const tLocalChannelSpecification& what, const tWString& forChannel,
                               tStatus2& status) = 0;
    virtual u32 hasChannel(const tWString& name, tStatus2& status) = 0;
    virtual void addUser(const tWString& name, const tWString& forChannel, tStatus2& status) = 0;
    virtual void dropUser(const tWString& name, const tWString& forChannel, tStatus2& status) = 0;
};
}
