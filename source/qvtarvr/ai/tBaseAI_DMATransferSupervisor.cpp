#include "source/qvtarvr/ai/tBaseAI_DMATransferSupervisor.h"

#include "source/qvtarvr/ai/tBaseAIDeviceFIFOSupervisor.h"

namespace nQVUJR100 {
void tBaseAI_DMATransferSupervisor::onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status)
{
    using namespace nQVGRODR100;
    channelSupervisor =
        findSupervisor<iDMAChannelSupervisor>(map, settings.dmaChannelSupervisorIndex, status);
    coordinatorSupervisor =
        findSupervisor<iDMATransferCoordinatorSupervisor>(map, settings.coordinatorSupervisorIndex, status);
    events.link(facade, status);
    fifoSupervisor =
        findSupervisor<tBaseAIDeviceFIFOSupervisor>(map, settings.deviceFIFOSupervisorIndex, status);
}

void tBaseAI_DMATransferSupervisor::onReserve(tStatus2& status)
{
    if (settings.doneEvents && !settings.doneEventsSuppressed) events.reserve({nQVDOSK110::kIsDone}, status);
}

void tBaseAI_DMATransferSupervisor::onLinkResource(tStatus2& status)
{
    coordinator = coordinatorSupervisor->getCoordinator(status);
    const u32 channel = channelSupervisor->getDMAChannelNumber(status);
    if (status.code < 0) return;
    primitive->dmaChannel = static_cast<i32>(channel);
    primitive->dmaStream = coordinator;
    events.linkResource(primitive.get(), status);

    constexpr u32 kChannelAlone = 3; // the channel reads the FIFO to its end, and needs no reader
    auto* fifo = fifoSupervisor->getFIFO();
    if (settings.useAIReadable) reader.fifo = fifo;
    if (settings.useAIReadable || !fifo || fifo->getDataCondition() != kChannelAlone)
        coordinator->setReader(&reader, status);
}

void tBaseAI_DMATransferSupervisor::onUnlinkResource(tStatus2& status)
{
    if (coordinator) merged(status, [&](tStatus2& scratch) { coordinator->setReader(nullptr, scratch); });
    coordinator = nullptr;
    reader.fifo = nullptr;
    if (primitive) {
        primitive->dmaChannel = -1;
        primitive->dmaStream = nullptr;
    }
    events.unlinkResource(primitive.get(), status);
}

void tBaseAI_DMATransferSupervisor::onUnlink(tStatus2&)
{
    events.unlink();
    channelSupervisor = nullptr;
    coordinatorSupervisor = nullptr;
    fifoSupervisor = nullptr;
}

void tBaseAI_DMATransferSupervisor::requestCancel(tStatus2& status)
{
    if (tracker.getState() > kReady && primitive) primitive->signalThread(status);
}
}
