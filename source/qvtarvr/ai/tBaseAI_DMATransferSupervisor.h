// Lets a DMA channel carry a task's samples from the FIFO into the framework's buffer.
#pragma once

#include "includes/qvhavr/tDoneAndErrorEventRegistrarAndLinker.h"
#include "platform/qvgrop/tDMATransferCoordinator.h"
#include "source/qvtarvp/ai/tBaseAI_DMATransferPrimitive.h"
#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvr/ai/tAIReadable.h"
#include "source/qvtarvr/tTrackedSupervisor.h"

namespace nQVUJR100 {
class tBaseAIDeviceFIFOSupervisor;

class tBaseAI_DMATransferSupervisor final
    : public tTrackedSupervisor<nQVUJP100::tBaseAI_DMATransferPrimitive, tAI_DMATransferSettings> {
public:
    QV_OBJECT(tBaseAI_DMATransferSupervisor, iPrimitiveSupervisor)
    tBaseAI_DMATransferSupervisor()
        : tTrackedSupervisor({{"source/qvtarvr/ai/tBaseAI_DMATransferSupervisor"}, 330}, {})
    {
    }
    void requestCancel(tStatus2& status) override;

private:
    void configure(tStatus2& status) override { primitive->configure(settings.runtimeData, status); }
    void onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override;
    void onReserve(tStatus2& status) override;
    void onLinkResource(tStatus2& status) override;
    void onUnlinkResource(tStatus2& status) override;
    void onRelease(tStatus2& status) override { events.release(status); }
    void onUnlink(tStatus2& status) override;

    tDoneAndErrorEventRegistrarAndLinker events;
    nQVGRODR100::iDMAChannelSupervisor* channelSupervisor = nullptr;
    nQVGRODR100::iDMATransferCoordinatorSupervisor* coordinatorSupervisor = nullptr;
    tBaseAIDeviceFIFOSupervisor* fifoSupervisor = nullptr;

    nQVGRODR100::iDMATransferCoordinator* coordinator = nullptr; // while the resources are linked
    tAIReadable reader; // for the samples that the channel cannot move
};
}
