#include "source/qvtarvr/cdio/tCDIO_DMATransferSupervisor.h"

#include "source/qvtarvr/cdio/tBaseCDI_DMATransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDO_DMATransferSupervisor.h"

using namespace nQVDOSK100;
using namespace nQVGRODR100;

namespace nQVUJR100 {
// clang-format off
template <class Direction> const typename tCDIO_DMATransferSupervisor<Direction>::tBase::tAction
tCDIO_DMATransferSupervisor<Direction>::kActions[] = {
    {kCommit,   tBase::template up<&Direction::tTransfer::commit>,     tBase::kCommitted},
    {kArm,      tBase::template up<&Direction::tTransfer::arm>,        tBase::kArmed},
    {kStart,    tBase::template up<&Direction::tTransfer::start>,      tBase::kRunning},
    {kStop,     tBase::template down<&Direction::tTransfer::stop>,     tBase::kArmed},
    {kDisarm,   tBase::template down<&Direction::tTransfer::disarm>,   tBase::kCommitted},
    {kUncommit, tBase::template down<&Direction::tTransfer::uncommit>, tBase::kReady},
};
// clang-format on

template <class Direction> tCDIO_DMATransferSupervisor<Direction>::tCDIO_DMATransferSupervisor()
    : tBase(Direction::kErrors, kActions)
{
}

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
    this->primitive->setPartner(&partner, status);
    this->primitive->registerObservers(status);
}

template <class Direction> void tCDIO_DMATransferSupervisor<Direction>::onUnlinkResource(tStatus2& status)
{
    if (this->primitive) {
        this->primitive->unregisterObservers(status);
        dropped([&](tStatus2& scratch) { this->primitive->setPartner(nullptr, scratch); });
        this->primitive->setDMAChannel(nullptr);
    }
    partner.setCoordinator(nullptr);
}

template class tCDIO_DMATransferSupervisor<tCDI_DMATransfer>;
template class tCDIO_DMATransferSupervisor<tCDO_DMATransfer>;
}
