// The FIFO of clocked digital input, in a task.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDI_FIFOPrimitive.h"
#include "source/qvtarvr/cdio/tCDIO_FIFOSupervisor.h"
#include "source/qvtarvr/cdio/tCDI_FIFOSettings.h"

namespace nQVUJR100 {
// Picks the primitive, settings and errors with which the shared FIFO supervisor serves input. The
// interrupt transfer casts its FIFO to the resulting type when it links.
struct tCDI_FIFO {
    using tFIFO = nQVUJP100::tBaseCDI_FIFOPrimitive;
    using tSettings = tCDI_FIFOSettings;
    static constexpr tActionErrors kErrors{
        .source = {"source/qvtarvr/cdio/tBaseCDI_FIFOSupervisor"}, .noPrimitive = 166, .unsupported = 231};
};
using tBaseCDI_FIFOSupervisor = tCDIO_FIFOSupervisor<tCDI_FIFO>;
}
