/*
 * Lends the DMA channels of a board and passes on the news of finished transfers. A strategy
 * reaches the bus of its board through the device tree, acquires a channel number there and wraps
 * it in a channel object, which has to come back through releaseChannel to free the number. The
 * registrar keeps one process-wide list that leads from a device GUID to its strategy.
 */
#include "platform/qvgrop/tDMAChannel.h"

#include "platform/qvvunp/iDeviceTree.h"

#include <algorithm>

namespace nQVGRODR100 {
// --- observers

void tDMAChannel::addObserver(iDMATransferCompleteObserver* observer, tStatus2& status)
{
    if (status.code < 0) return;
    // A free place is used before the list grows: with {A, null, C}, a new D goes to index 1.
    const auto place = std::find(observers.begin(), observers.end(), nullptr);
    if (place != observers.end())
        *place = observer;
    else
        allocating(status.code, [&] { observers.push_back(observer); });
}

void tDMAChannel::removeObserver(iDMATransferCompleteObserver* observer, tStatus2&)
{
    // Clears the first match only, so an observer added twice needs two removals.
    const auto place = std::find(observers.begin(), observers.end(), observer);
    if (place != observers.end()) *place = nullptr;
}

// An observer may remove itself, and another thread may remove any while one waits: the places stay.
void tDMAChannel::tellTransferComplete(tStatus2& status)
{
    // An index, not an iterator: an observer added during a call may make the vector move its
    // storage. Each observer gets its own scratch status, so an error of one does not keep the
    // next from being told.
    for (std::size_t i = 0; i < observers.size(); ++i)
        if (observers[i])
            merged(status, [&](tStatus2& scratch) { observers[i]->onDMATransferComplete(scratch); });
}

// --- channels of a board

tVUNDMAReservationStrategy::tVUNDMAReservationStrategy(u32 deviceKey, tStatus2&) : deviceKey(deviceKey) {}

tDMAChannel* tVUNDMAReservationStrategy::reserveChannel(tStatus2& status)
{
    if (status.code < 0) return nullptr;
    iDeviceTree* tree = iDeviceTree::getDeviceTree();
    iDeviceNode* node = tree ? tree->getNode(deviceKey, &status.code) : nullptr;
    iBus* bus = node ? node->getBus(&status.code) : nullptr; // the node owns it
    if (!bus) {
        // Without a tree no call has set a code, so this makes sure that the null result comes
        // with an error.
        status.code = mergeStatusCode(status.code, -50300);
        return nullptr;
    }
    const i32 number = bus->acquireDMAChannel(&status.code);
    if (number < 0) return nullptr;
    tDMAChannel* channel = nullptr;
    // If the object cannot be made, the number goes back at once; nobody else would know it to
    // release it.
    if (!allocating(status.code, [&] { channel = new tDMAChannel(*bus, static_cast<u32>(number)); }))
        bus->releaseDMAChannel(number);
    return channel;
}

void tVUNDMAReservationStrategy::releaseChannel(tDMAChannel* channel, tStatus2&)
{
    // The incoming status is not looked at, so a channel is given back even after an error.
    if (!channel) return;
    channel->bus.releaseDMAChannel(static_cast<i32>(channel->number));
    delete channel;
}

// --- strategies of all boards

namespace {
struct tRegistered {
    tGUID device;
    tVUNDMAReservationStrategy* strategy;
};
std::vector<tRegistered> registeredDevices;
}

void tDeviceRegistrar::registerDevice(const tGUID& device, tVUNDMAReservationStrategy* strategy,
                                      tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code, [&] { registeredDevices.push_back({device, strategy}); });
}

void tDeviceRegistrar::unregisterDevice(const tGUID& device, tStatus2& status)
{
    if (status.code < 0) return;
    std::erase_if(registeredDevices, [&](const tRegistered& entry) { return entry.device == device; });
}

tVUNDMAReservationStrategy* tDeviceRegistrar::find(const tGUID& device, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    // The earliest entry wins if a device is registered twice, while unregisterDevice erases all
    // entries of the device.
    for (const tRegistered& entry : registeredDevices)
        if (entry.device == device) return entry.strategy;
    status.code = -50004;
    return nullptr;
}
}
