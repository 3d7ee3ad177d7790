/*
 * Connects a DMA transfer primitive to a channel and a coordinator that it gets from other
 * supervisors. onLink only finds those supervisors by the ids in the settings; onLinkResource then
 * fetches the objects themselves and hands them over, and onUnlinkResource withdraws them in the
 * opposite order.
 */
#include "source/qvtarvr/cdio/tCDIO_DMATransferSupervisor.h"

#include "source/qvtarvr/cdio/tBaseCDI_DMATransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDO_DMATransferSupervisor.h"

using namespace nQVDOSK100;
using namespace nQVGRODR100;

namespace nQVUJR100 {
template <class Direction> tCDIO_DMATransferSupervisor<Direction>::tCDIO_DMATransferSupervisor() = default;

template <class Direction>
void tCDIO_DMATransferSupervisor<Direction>::onLink(iPrimitiveSupervisorMap* map, tStatus2& status)
{
    channelSupervisor = findSupervisor<iDMAChannelSupervisor>(map, this->settings.dmaChannelId, status);
    coordinatorSupervisor =
        findSupervisor<iDMATransferCoordinatorSupervisor>(map, this->settings.coordinatorId, status);
}

template <class Direction> void tCDIO_DMATransferSupervisor<Direction>::onLinkResource(tStatus2& status)
{
    this->primitive->setDMAChannel(channelSupervisor->getDMAChannel(status));
    partner.setCoordinator(coordinatorSupervisor->getCoordinator(status));
    // The partner has its coordinator by now, because attach registers the completion observer
    // only with a coordinator that is already set.
    this->primitive->setPartner(&partner, status);
    this->primitive->registerObservers(status);
}

template <class Direction> void tCDIO_DMATransferSupervisor<Direction>::onUnlinkResource(tStatus2& status)
{
    if (this->primitive) {
        this->primitive->unregisterObservers(status);
        // Detached while the partner still holds the coordinator, through which an attach with
        // null withdraws the observer.
        dropped([&](tStatus2& scratch) { this->primitive->setPartner(nullptr, scratch); });
        this->primitive->setDMAChannel(nullptr);
    }
    partner.setCoordinator(nullptr);
}

template class tCDIO_DMATransferSupervisor<tCDI_DMATransfer>;
template class tCDIO_DMATransferSupervisor<tCDO_DMATransfer>;
}
