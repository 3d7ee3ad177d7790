/*
 * Connects an interrupt-time transfer to the task's buffer and FIFO, for input and output alike.
 * onLink() looks both supervisors up by their keys, onLinkResource() checks their types and joins
 * their resources in the partner, and onUnlinkResource() undoes that.
 */
#include "source/qvtarvr/cdio/tCDIOInterruptTransferSupervisor.h"

#include "source/qvtarvr/cdio/tBaseCDIInterruptTransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDOInterruptTransferSupervisor.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
template <class Direction>
tCDIOInterruptTransferSupervisor<Direction>::tCDIOInterruptTransferSupervisor() = default;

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
    // Both pointers are used right below, so a failed lookup or cast must end here.
    if (status.code < 0) return;
    partner.link((bufferSupervisor->*Direction::kGetBuffer)(status), fifoSupervisor->getFIFO());
    // The partner is linked by now, and the observers come last, so that they find it complete.
    this->primitive->setPartner(&partner);
    this->primitive->registerObservers(status);
}

template <class Direction>
void tCDIOInterruptTransferSupervisor<Direction>::onUnlinkResource(tStatus2& status)
{
    // The reverse order: observers go first, while their partner is still linked. Without a
    // primitive, the partner is still cleared.
    if (this->primitive) {
        this->primitive->unregisterObservers(status);
        this->primitive->setPartner(nullptr);
    }
    partner.link(nullptr, nullptr);
}

// The members are defined in this source file, so a new direction needs its own line here or it
// will not link.
template class tCDIOInterruptTransferSupervisor<tCDIInterruptTransfer>;
template class tCDIOInterruptTransferSupervisor<tCDOInterruptTransfer>;
}
