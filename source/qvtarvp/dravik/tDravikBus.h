// One board, opened: its chip's registers, the sequences and interrupts over them, and its DMA channels.
// Everything that touches the hardware goes through what this object holds.
#pragma once

#include "platform/bus/iBus.h"
#include "platform/qvbrqp/tGUID.h"
#include "platform/qvkwalp/tStatus2.h"

#include <memory>
#include <vector>

class iDeviceNode;
struct tDeviceCapabilityRecord;

namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}
class tDravikHelper;
class tDravikInterruptDispatcher;
class tZALTChannel;
}

namespace nQVUJP100 {
class tDravikBus {
public:
    tDravikBus(iDeviceNode& node, const tDeviceCapabilityRecord& record, const tGUID& deviceGUID,
               tStatus2& status, bool withInterrupts = true);
    ~tDravikBus();
    tDravikBus(const tDravikBus&) = delete;
    tDravikBus& operator=(const tDravikBus&) = delete;

    // These exist after a construction without an error.
    nQVUJRLP100::nDravik::tDravik& getChip() const { return *chip; }
    nQVUJRLP100::tDravikHelper& getHelper() const { return *helper; }
    nQVUJRLP100::tDravikInterruptDispatcher& getDispatcher() const { return *dispatcher; } // with interrupts
    iBus& getPlatformBus() const { return *bus; }

    // Null for a channel that the board does not have or that could not be opened.
    nQVUJRLP100::tZALTChannel* getDMAChannel(u32 number) const
    {
        return number < channels.size() ? channels[number].get() : nullptr;
    }
    const tGUID& getDeviceGUID() const { return deviceGUID; }

private:
    void openChipWindow(tStatus2& status);
    void openDMAChannels(u32 count, tStatus2& status);
    void releaseBus();

    iDeviceNode& node;
    const tGUID deviceGUID;
    iBus* bus = nullptr;
    tWindow chipWindow = 0;
    std::vector<tWindow> channelWindows;

    // Destroyed from the last to the first.
    std::vector<std::unique_ptr<nQVUJRLP100::tZALTChannel>> channels;
    std::unique_ptr<nQVUJRLP100::nDravik::tDravik> chip;
    std::unique_ptr<nQVUJRLP100::tDravikHelper> helper;
    std::unique_ptr<nQVUJRLP100::tDravikInterruptDispatcher> dispatcher;
};
}
