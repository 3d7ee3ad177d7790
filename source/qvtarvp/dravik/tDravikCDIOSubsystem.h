// Everything that serves clocked digital input and output on one board.
//
// Each task needs one FIFO and one transfer, in this order:
//     link     the transfer enters itself as an observer of the FIFO
//     commit   the transfer, which says how the FIFO works, then the FIFO, which switches on what is observed
//     arm      the transfer, with an output's first samples, then the FIFO's interrupts
//     start    the transfer, which starts the FIFO
// and all of it back in the reverse order.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDIImmediateTransferPrimitive.h"
#include "source/qvtarvp/cdio/tBaseCDIInterruptTransferPrimitive.h"
#include "source/qvtarvp/cdio/tBaseCDI_DMATransferPrimitive.h"
#include "source/qvtarvp/cdio/tBaseCDOImmediateTransferPrimitive.h"
#include "source/qvtarvp/cdio/tBaseCDOInterruptTransferPrimitive.h"
#include "source/qvtarvp/cdio/tBaseCDO_DMATransferPrimitive.h"
#include "source/qvtarvp/dravik/tDravikImmedDigWriteRedirector.h"

namespace nQVUJP100 {
struct tDravikCDIOSubsystem {
    tDravikCDIOSubsystem(const tCorrelatedDigitalCaps& caps, tDravikBus& bus,
                         const tDeviceInfoRecord& deviceInfo, tStatus2& status)
        : cdiFIFO(caps, bus),
          cdoFIFO(caps, bus, status),
          cdiImmediateTransfer(deviceInfo, cdiFIFO),
          cdoImmediateTransfer(deviceInfo, cdoFIFO),
          isComplete(status.code >= 0)
    {
        // A process that died while it used them left them running, and samples inside.
        cdiFIFO.stopAndClear(status);
        cdoFIFO.stopAndClear(status);
    }

    bool isReady() const { return isComplete; } // false after an error

    // The FIFOs go last: all others use them.
    tBaseCDI_FIFOPrimitive cdiFIFO;
    tBaseCDO_FIFOPrimitive cdoFIFO;
    tBaseCDI_DMATransferPrimitive cdiDMATransfer{cdiFIFO};
    tBaseCDIInterruptTransferPrimitive cdiInterruptTransfer{cdiFIFO};
    tBaseCDIImmediateTransferPrimitive cdiImmediateTransfer;
    tBaseCDO_DMATransferPrimitive cdoDMATransfer{cdoFIFO};
    tBaseCDOInterruptTransferPrimitive cdoInterruptTransfer{cdoFIFO};
    tBaseCDOImmediateTransferPrimitive cdoImmediateTransfer;
    tDravikImmedDigWriteRedirector writeRedirector{cdoFIFO};

private:
    const bool isComplete;
};
}
