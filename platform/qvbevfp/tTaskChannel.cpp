/*
 * Passes what is asked of a channel on to its outermost expert, and answers itself only for the
 * two scale names. The forwarding calls do nothing once the status holds an error. Otherwise they
 * use the expert as it is, so `setExpert` has to come before them.
 */
#include "platform/qvbevfp/tTaskChannel.h"

#include "platform/qvbevfp/attributes.h"

namespace nQVTEQ100 {
tTaskChannel::tTaskChannel(const tWString& name) : name(name)
{
    dropped([&](tStatus2& scratch) {
        inputScaleName.setDefaultValue({}, scratch);
        outputScaleName.setDefaultValue({}, scratch);
    });
}

void tTaskChannel::disable()
{
    // The device's expert finds the channel by its name. Both pointers are cleared afterwards, so
    // a second call does nothing.
    if (device) dropped([&](tStatus2& scratch) { device->disableChannel(name, scratch); });
    setExpert(nullptr, nullptr);
}

iAttributeTransaction* tTaskChannel::getTransaction() const
{
    // Null before `setExpert`, too, because a cast of null gives null.
    return dynamic_cast<iAttributeTransaction*>(expert);
}

iAttribute* tTaskChannel::queryChannelAttributePtr(i32 id, const tWString& channel, tStatus2& status)
{
    return status.code < 0 ? nullptr : expert->queryChannelAttributePtr(id, channel, status);
}

iAttribute* tTaskChannel::queryChannelAttributePtr(i32 id, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    // Asked first, so the ids 6112 and 4488 never reach the expert.
    for (iAttribute* own : {&inputScaleName, &outputScaleName})
        if (own->id == id) return own;
    return expert->queryChannelAttributePtr(id, status);
}

tObject* tTaskChannel::queryChannelExpertInterfaceChainToParent(const tClass& type, tStatus2& status)
{
    return status.code < 0 ? nullptr : expert->queryChannelExpertInterfaceChainToParent(type, status);
}

void tTaskChannel::exportChannelAttributes(iObjectWriter& writer, tStatus2& status)
{
    if (status.code >= 0) expert->exportChannelAttributes(writer, status);
}
}
