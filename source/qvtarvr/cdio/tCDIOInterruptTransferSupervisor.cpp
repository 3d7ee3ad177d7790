#include "source/qvtarvr/cdio/tCDIOInterruptTransferSupervisor.h"

#include "source/qvtarvr/cdio/tBaseCDIInterruptTransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDOInterruptTransferSupervisor.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
// clang-format off
template <class Direction> const typename tCDIOInterruptTransferSupervisor<Direction>::tBase::tAction
tCDIOInterruptTransferSupervisor<Direction>::kActions[] = {
    {kCommit,   tBase::template up<&Direction::tTransfer::commit>,     tBase::kCommitted},
    {kArm,      tBase::template up<&Direction::tTransfer::arm>,        tBase::kArmed},
    {kStart,    tBase::template up<&Direction::tTransfer::start>,      tBase::kRunning},
    {kStop,     tBase::template down<&Direction::tTransfer::stop>,     tBase::kArmed},
    {kDisarm,   tBase::template down<&Direction::tTransfer::disarm>,   tBase::kCommitted},
    {kUncommit, tBase::template down<&Direction::tTransfer::uncommit>, tBase::kReady},
};
// clang-format on

template <class Direction> tCDIOInterruptTransferSupervisor<Direction>::tCDIOInterruptTransferSupervisor()
    : tBase(Direction::kErrors, kActions)
{
}

template <class Direction>
void tCDIOInterruptTransferSupervisor<Direction>::onLink(iPrimitiveSupervisorMap* map, tStatus2& status)
{
    buffer = map->getSupervisor(this->settings.bufferSupervisorKey, status);
    fifo = map->getSupervisor(this->settings.fifoSupervisorKey, status);
}

template <class Direction> void tCDIOInterruptTransferSupervisor<Direction>::onLinkResource(tStatus2& status)
{
    using nQVBRQ100::strictCast;
    auto* bufferSupervisor = strictCast<typename Direction::tBufferSupervisor>(buffer, status.code);
    auto* fifoSupervisor = strictCast<typename Direction::tFIFOSupervisor>(fifo, status.code);
    if (status.code < 0) return;
    partner.link((bufferSupervisor->*Direction::kGetBuffer)(status), fifoSupervisor->getFIFO());
    this->primitive->setPartner(&partner);
    this->primitive->registerObservers(status);
}

template <class Direction>
void tCDIOInterruptTransferSupervisor<Direction>::onUnlinkResource(tStatus2& status)
{
    if (this->primitive) {
        this->primitive->unregisterObservers(status);
        this->primitive->setPartner(nullptr);
    }
    partner.link(nullptr, nullptr);
}

template class tCDIOInterruptTransferSupervisor<tCDIInterruptTransfer>;
template class tCDIOInterruptTransferSupervisor<tCDOInterruptTransfer>;
}
