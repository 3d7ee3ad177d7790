// Clocked digital input at interrupt time, in a task.
#pragma once

#include "platform/qvgrop/bufferStreams.h"
#include "source/qvtarvp/cdio/tBaseCDIInterruptTransferPrimitive.h"
#include "source/qvtarvr/cdio/tBaseCDI_FIFOSupervisor.h"
#include "source/qvtarvr/cdio/tCDIInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIOInterruptTransferSupervisor.h"

namespace nQVUJR100 {
// What tCDIOInterruptTransferSupervisor needs to know to serve input. It uses these member names
// for both directions, so tCDOInterruptTransfer must declare the same ones.
struct tCDIInterruptTransfer {
    using tTransfer = nQVUJP100::tBaseCDIInterruptTransferPrimitive;
    using tSettings = tCDIInterruptTransferSettings;
    using tPartner = tCDIInterruptTransferDestination;
    using tFIFOSupervisor = tBaseCDI_FIFOSupervisor;
    using tBufferSupervisor = nQVGRORL100::iBufferWriteablePrimitiveSupervisor;
    // Input fills the task's buffer, hence the writeable side. The pointer to member lets
    // onLinkResource() make one call for both directions.
    static constexpr auto kGetBuffer = &tBufferSupervisor::getBufferWriteable;
    static constexpr tActionErrors kErrors{
        .source = {"source/qvtarvr/cdio/tBaseCDIInterruptTransferSupervisor"},
        .noPrimitive = 224,
        .unsupported = 317};
    // Runs when the supervisor configures its primitive. The two supervisor keys are left out,
    // since onLink() uses them to find the buffer and the FIFO.
    static tTransfer::tSettings getConfiguration(const tSettings& settings)
    {
        return {.chunkLimit = settings.chunkLimit,
                .transferUnit = settings.transferUnit,
                .mode = static_cast<nQVUJP100::tCDIOSampleMode>(settings.sampleMode),
                .totalSamples = settings.totalSamples};
    }
};
using tBaseCDIInterruptTransferSupervisor = tCDIOInterruptTransferSupervisor<tCDIInterruptTransfer>;
}
