/*
 * Puts an accessory's channel expert in front of each channel expert of the board. createChannel
 * has the parent make its channel first, wraps that in whatever the derived class returns from
 * createChannelExpert, and links the two; disableChannel takes both down again. Device attributes
 * are left to the parent, so setParentExpert has to come before createChannel.
 */
#include "source/qvtarvx/Accessories/tAccessoryDeviceExpert.h"

#include <algorithm>

namespace nQVUJX100 {
void tAccessoryDeviceExpert::initialize(iTaskFacade* newTask, IholqObjectEZPtr newConfiguration,
                                        tStatus2& status)
{
    if (status.code < 0) return;
    task = newTask;
    configuration = std::move(newConfiguration);
}

void tAccessoryDeviceExpert::setParentExpert(iDeviceExpert* newParent, tStatus2& status)
{
    if (status.code >= 0) parent = newParent;
}

iChannelExpert* tAccessoryDeviceExpert::createChannel(const tWString& name,
                                                      const nQVJUV200::tPhysicalChannelConfigurationItr& at,
                                                      tStatus2& status)
{
    // Without a parent there is no board channel to wrap, which is reported as -50004 unless an
    // earlier error is already in status.
    if (status.code >= 0 && !parent) status.code = -50004;
    if (status.code < 0) return nullptr;
    iChannelExpert* const boardChannel =
        parent->createChannel(name, at.getParentPhysicalChannelConfigurationItr(), status);
    if (status.code < 0) return nullptr;

    iChannelExpert* made = nullptr;
    allocating(status.code, [&] {
        auto channel =
            createChannelExpert(name, boardChannel, at.getPhysicalChannelConfigurationRef(), status);
        if (status.code < 0) return;
        made = channel.get();
        channels.push_back(std::move(channel));
    });
    if (status.code < 0) {
        // The board's channel exists by now and would be left without its accessory channel, so it
        // is disabled again. That call gets a status of its own, and status keeps the error that
        // stopped the creation.
        dropped([&](tStatus2& scratch) { parent->disableChannel(name, scratch); });
        return nullptr;
    }
    boardChannel->setChildChannelExpert(made, status);
    return made;
}

void tAccessoryDeviceExpert::disableChannel(const tWString& name, tStatus2& status)
{
    if (status.code < 0) return;
    if (parent) parent->disableChannel(name, status);
    // Runs even if the parent has just failed. Erasing destroys the expert, so the pointer that
    // createChannel returned for this name must not be used afterwards.
    const auto found =
        std::ranges::find_if(channels, [&](const auto& channel) { return channel->getName() == name; });
    if (found != channels.end()) channels.erase(found);
}

void tAccessoryDeviceExpert::exportDeviceAttributes(iObjectWriter& writer, tStatus2& status)
{
    if (parent) parent->exportDeviceAttributes(writer, status);
}

iAttribute* tAccessoryDeviceExpert::queryDeviceAttributePtr(i32 id, const tWString& channel, tStatus2& status)
{
    return status.code >= 0 && parent ? parent->queryDeviceAttributePtr(id, channel, status) : nullptr;
}

iAttribute* tAccessoryDeviceExpert::queryDeviceAttributePtr(i32 id, tStatus2& status)
{
    return status.code >= 0 && parent ? parent->queryDeviceAttributePtr(id, status) : nullptr;
}
}
