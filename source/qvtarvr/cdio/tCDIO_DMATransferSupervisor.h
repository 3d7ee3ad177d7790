// Moves clocked digital samples between the FIFO and the task's buffer by DMA.
//
// A direction names the classes and errors: tBaseCDI_DMATransferSupervisor.h,
// tBaseCDO_DMATransferSupervisor.h.
#pragma once

#include "platform/qvgrop/tDMAChannel.h"
#include "source/qvtarvr/cdio/tCDIOTransferSupervisor.h"
#include "source/qvtarvr/cdio/transferPartners.h"

namespace nQVUJR100 {
template <class Direction> class tCDIO_DMATransferSupervisor
    : public tCDIOTransferSupervisor<tCDIO_DMATransferSupervisor<Direction>, Direction> {
public:
    QV_OBJECT(tCDIO_DMATransferSupervisor, iPrimitiveSupervisor)
    tCDIO_DMATransferSupervisor();

private:
    void configure(tStatus2& status) override
    {
        this->primitive->configure(Direction::getConfiguration(this->settings), status);
    }
    void onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override;
    void onLinkResource(tStatus2& status) override;
    void onUnlinkResource(tStatus2& status) override;

    nQVGRODR100::iDMAChannelSupervisor* channelSupervisor = nullptr;
    nQVGRODR100::iDMATransferCoordinatorSupervisor* coordinatorSupervisor = nullptr;
    tCDIO_DMATransferPartner partner;
};
}
