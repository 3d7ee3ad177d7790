/*
 * Opens one board step by step and closes it in reverse: bus and chip window, DMA channels,
 * register object, helper and interrupt dispatcher, with the bridge setup at the end. A step that
 * fails puts its error into the status, and the steps after it are skipped. The object exists even
 * then, so its destructor must cope with whatever part was made.
 */
#include "source/qvtarvp/dravik/tDravikBus.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "source/qvtarvp/dravik/eeprom/tDravikEEPROM.h"
#include "source/qvtarvp/dravik/setZALTNT.h"
#include "source/qvtarvrlp/dravik/tDravikHelper.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "source/qvtarvrlp/dravik/tZALTChannel.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100;

namespace {
constexpr u32 kInterruptIdentifier = 1;
constexpr tBridgeChipVersion kBridgeChip{.chip = 0x40103140, .minimumRevision = 1};

constexpr u32 getChannelOffset(u32 channel)
{
    // Channel 0 lies at 0x500, channel 2 at 0x700.
    return 0x500 + 0x100 * channel;
}
}

tDravikBus::tDravikBus(iDeviceNode& node, const tDeviceCapabilityRecord& record, const tGUID& deviceGUID,
                       tStatus2& status, bool withInterrupts)
    : node(node), deviceGUID(deviceGUID)
{
    openChipWindow(status);
    // Comes before the first register access, since no register answers while the window still
    // shows the EEPROM.
    if (status.code >= 0) hideEEPROM(*bus, status);
    openDMAChannels(record.bus->dmaChannelCount, status);
    if (status.code < 0) return;
    allocating(status.code, [&] {
        chip = std::make_unique<nDravik::tDravik>(bus, chipWindow, status);
        if (status.code < 0) return;
        helper = std::make_unique<tDravikHelper>(*chip);
        // Without interrupts the dispatcher stays null, and getDispatcher must not be called.
        if (withInterrupts)
            dispatcher = std::make_unique<tDravikInterruptDispatcher>(*chip, kInterruptIdentifier, status);
        setZALTNT(*bus, node, kBridgeChip, status);
    });
}

tDravikBus::~tDravikBus()
{
    dispatcher.reset();
    helper.reset();
    chip.reset();
    while (!channels.empty()) channels.pop_back();
    // The channels work through these windows, so the windows are released only once the channels
    // are gone.
    while (!channelWindows.empty()) {
        bus->releaseWindow(&channelWindows.back());
        channelWindows.pop_back();
    }
    releaseBus();
}

void tDravikBus::openChipWindow(tStatus2& status)
{
    if (status.code < 0) return;
    bus = node.getBus(&status.code);
    // No status is passed: a failure shows as window 0, as does a missing bus, and both end in
    // -50352 below.
    if (bus) chipWindow = bus->openWindow(0, 0, 0, 0, nullptr);
    if (chipWindow) return;
    releaseBus();
    reportCode(&status.code, -50352);
}

void tDravikBus::releaseBus()
{
    if (!bus) return;
    bus->releaseWindow(&chipWindow);
    node.releaseBus(&bus);
}

// A channel that cannot be opened stays null; the others work without it.
void tDravikBus::openDMAChannels(u32 count, tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code, [&] {
        // Sized before any is opened, so that an index is the channel's number and an unopened
        // channel is null.
        channelWindows.resize(count);
        channels.resize(count);
        for (u32 i = 0; i < count; ++i) {
            channelWindows[i] = bus->openWindow(1, 2, getChannelOffset(i), 0, &status.code);
            if (channelWindows[i])
                channels[i] = std::make_unique<tZALTChannel>(*bus, channelWindows[i], status);
        }
    });
}
}
