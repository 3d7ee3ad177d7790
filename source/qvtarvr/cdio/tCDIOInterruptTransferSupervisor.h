// Moves clocked digital samples between the FIFO and the task's buffer at interrupt time.
//
// A direction names the classes and errors: tBaseCDIInterruptTransferSupervisor.h,
// tBaseCDOInterruptTransferSupervisor.h.
#pragma once

#include "source/qvtarvr/cdio/tCDIOTransferSupervisor.h"
#include "source/qvtarvr/cdio/transferPartners.h"

namespace nQVUJR100 {
template <class Direction> class tCDIOInterruptTransferSupervisor final
    : public tCDIOTransferSupervisor<tCDIOInterruptTransferSupervisor<Direction>, Direction> {
public:
    QV_OBJECT(tCDIOInterruptTransferSupervisor, iPrimitiveSupervisor)
    tCDIOInterruptTransferSupervisor();

private:
    void configure(tStatus2&) override
    {
        this->primitive->configure(Direction::getConfiguration(this->settings));
    }
    void onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override;
    void onLinkResource(tStatus2& status) override;
    void onUnlinkResource(tStatus2& status) override;

    // Supervisors of the task; whether they are the right ones shows when their resources are linked.
    tObject* buffer = nullptr;
    tObject* fifo = nullptr;
    typename Direction::tPartner partner;
};
}
