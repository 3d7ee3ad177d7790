// Clocked digital input by DMA, in a task.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDI_DMATransferPrimitive.h"
#include "source/qvtarvr/cdio/iCDI_DMATransferSupervisor.h"
#include "source/qvtarvr/cdio/tCDIO_DMATransferSupervisor.h"
#include "source/qvtarvr/cdio/tCDI_DMATransferSettings.h"

namespace nQVUJR100 {
// The input side of the DMA supervisor that both directions share: its primitive, settings and
// errors.
struct tCDI_DMATransfer {
    using tTransfer = nQVUJP100::tBaseCDI_DMATransferPrimitive;
    using tSettings = tCDI_DMATransferSettings;
    static constexpr tActionErrors kErrors{.source = {"source/qvtarvr/cdio/tBaseCDI_DMATransferSupervisor"},
                                           .noPrimitive = 196,
                                           .unsupported = 289};
    static tTransfer::tSettings getConfiguration(const tSettings& settings)
    {
        // The field finite is cast to the mode as it stands, so its numbers must be those of
        // tCDIOSampleMode.
        return {.mode = static_cast<nQVUJP100::tCDIOSampleMode>(settings.finite)};
    }
};

// Adds to the shared supervisor an interface through which others get at the transfer. The pointer
// they receive is borrowed: the supervisor's primitive member keeps the ownership, so they must
// not delete it.
class tBaseCDI_DMATransferSupervisor final : public tCDIO_DMATransferSupervisor<tCDI_DMATransfer>,
                                             public iCDI_DMATransferSupervisor {
public:
    QV_OBJECT(tBaseCDI_DMATransferSupervisor, tCDIO_DMATransferSupervisor, iCDI_DMATransferSupervisor)
    nQVUJP100::tBaseCDI_DMATransferPrimitive* getTransfer() const override { return primitive.get(); }
};
}
