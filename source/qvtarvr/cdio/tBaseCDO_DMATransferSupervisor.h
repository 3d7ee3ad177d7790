// Clocked digital output by DMA, in a task.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDO_DMATransferPrimitive.h"
#include "source/qvtarvr/cdio/tCDIO_DMATransferSupervisor.h"
#include "source/qvtarvr/cdio/tCDO_DMATransferSettings.h"

namespace nQVUJR100 {
// The output side of the DMA supervisor that both directions share: its primitive, settings and
// errors.
struct tCDO_DMATransfer {
    using tTransfer = nQVUJP100::tBaseCDO_DMATransferPrimitive;
    using tSettings = tCDO_DMATransferSettings;
    static constexpr tActionErrors kErrors{.source = {"source/qvtarvr/cdio/tBaseCDO_DMATransferSupervisor"},
                                           .noPrimitive = 195,
                                           .unsupported = 288};
    // The mode is all that the transfer is told, and it is cast without a check: its numbers must
    // be those of tCDIOSampleMode.
    static tTransfer::tSettings getConfiguration(const tSettings& settings)
    {
        return {.mode = static_cast<nQVUJP100::tCDIOSampleMode>(settings.mode)};
    }
};
using tBaseCDO_DMATransferSupervisor = tCDIO_DMATransferSupervisor<tCDO_DMATransfer>;
}
