#include "source/qvtarvp/ao/tBaseAO_FIFOPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <algorithm>

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ao/tBaseAO_FIFOPrimitive"};
}

void tBaseAO_FIFOPrimitive::setRegeneration(u32 wanted, tStatus2& status)
{
    if (status.code < 0) return;
    if (wanted == 1 && caps.fifoDepth == 0) return kSource.report(status, -223749, 274);
    requested.regeneration = wanted;
}

void tBaseAO_FIFOPrimitive::setConditionMode(u32 mode)
{
    constexpr u32 kNotFull = 2;
    requested.conditionMode = caps.fifoDepth ? mode : kNotFull;
}

void tBaseAO_FIFOPrimitive::setWriteSize(u32 samples)
{
    requested.writeSize = caps.fifoDepth ? samples : 1;
}

// The list comes from a stream: a wrong one changes nothing.
void tBaseAO_FIFOPrimitive::setChannels(std::span<const u32> physicalChannels, tStatus2& status)
{
    if (status.code < 0) return;
    const auto exists = [&](u32 channel) { return channel < requested.channels.size(); };
    if (physicalChannels.size() > caps.channelCount || !std::ranges::all_of(physicalChannels, exists))
        return reportCode(&status.code, -50003);
    std::ranges::copy(physicalChannels, requested.channels.begin());
    requested.channelCount = static_cast<u32>(physicalChannels.size());
}

void tBaseAO_FIFOPrimitive::registerDMAObserver(tStatus2& status)
{
    if (status.code < 0) return;
    dmaChannel->addObserver(this, status);
    if (status.code >= 0) observedChannel = dmaChannel;
}

void tBaseAO_FIFOPrimitive::unregisterDMAObserver(tStatus2& status)
{
    if (observedChannel) observedChannel->removeObserver(this, status);
    observedChannel = nullptr;
}

void tBaseAO_FIFOPrimitive::onDMATransferComplete(tStatus2&)
{
    dmaComplete.signal();
}

void tBaseAO_FIFOPrimitive::waitForDMATransferComplete(tStatus2& status)
{
    constexpr u32 kTimeoutMs = 10000;
    i32 waiting = 0;
    if (status.code >= 0 && !dmaComplete.wait(kTimeoutMs, waiting)) kSource.report(status, -50400, 112);
}
}
