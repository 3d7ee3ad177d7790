// Sees to the FIFO of clocked digital input or output for a task: its interrupts, and when it asks for
// samples to be moved. The transfer's own supervisor starts and stops it. Its commit comes after the
// transfer's, because only the interrupts that the transfer observes are switched on.
//
// A direction names the classes and errors: tBaseCDI_FIFOSupervisor.h, tBaseCDO_FIFOSupervisor.h.
#pragma once

#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
template <class Direction> class tCDIO_FIFOSupervisor final
    : public tActionSupervisor<tCDIO_FIFOSupervisor<Direction>, typename Direction::tFIFO,
                               typename Direction::tSettings> {
    using tBase =
        tActionSupervisor<tCDIO_FIFOSupervisor, typename Direction::tFIFO, typename Direction::tSettings>;

public:
    QV_OBJECT(tCDIO_FIFOSupervisor, iPrimitiveSupervisor)
    tCDIO_FIFOSupervisor();

    typename Direction::tFIFO* getFIFO() const { return this->primitive.get(); } // null unless reserved

private:
    static const typename tBase::tAction kActions[];
    void removeHandlers(tStatus2&) { this->primitive->removeHandlers(); }

    void configure(tStatus2& status) override
    {
        this->primitive->setPrimaryModeFlag(this->settings.primaryModeFlag, status);
        this->primitive->setSecondaryModeFlag(this->settings.secondaryModeFlag);
    }
};
}
