// Clocked digital output at interrupt time, in a task.
#pragma once

#include "platform/qvgrop/bufferStreams.h"
#include "source/qvtarvp/cdio/tBaseCDOInterruptTransferPrimitive.h"
#include "source/qvtarvr/cdio/tBaseCDO_FIFOSupervisor.h"
#include "source/qvtarvr/cdio/tCDIOInterruptTransferSupervisor.h"
#include "source/qvtarvr/cdio/tCDOInterruptTransferSettings.h"

namespace nQVUJR100 {
// What tCDIOInterruptTransferSupervisor needs to know to serve output. It uses these member names
// for both directions, so tCDIInterruptTransfer must declare the same ones.
struct tCDOInterruptTransfer {
    using tTransfer = nQVUJP100::tBaseCDOInterruptTransferPrimitive;
    using tSettings = tCDOInterruptTransferSettings;
    using tPartner = tCDOInterruptTransferSource;
    using tFIFOSupervisor = tBaseCDO_FIFOSupervisor;
    using tBufferSupervisor = nQVGRORL100::iBufferReadablePrimitiveSupervisor;
    // Output takes its samples out of the task's buffer, hence the readable side, where input asks
    // for the writeable one.
    static constexpr auto kGetBuffer = &tBufferSupervisor::getBufferReadable;
    static constexpr tActionErrors kErrors{
        .source = {"source/qvtarvr/cdio/tBaseCDOInterruptTransferSupervisor"},
        .noPrimitive = 224,
        .unsupported = 317};
    // Runs when the supervisor configures its primitive. Unlike input, output also passes on a
    // prefill count. The mode is cast without a check, so its numbers must be those of
    // tCDIOSampleMode.
    static tTransfer::tSettings getConfiguration(const tSettings& settings)
    {
        return {.chunkLimit = settings.chunkLimit,
                .transferUnit = settings.transferUnit,
                .mode = static_cast<nQVUJP100::tCDIOSampleMode>(settings.mode),
                .totalSamples = settings.totalSamples,
                .prefillCount = settings.prefillCount};
    }
};
using tBaseCDOInterruptTransferSupervisor = tCDIOInterruptTransferSupervisor<tCDOInterruptTransfer>;
}
