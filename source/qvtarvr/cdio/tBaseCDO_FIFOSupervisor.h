// The FIFO of clocked digital output, in a task.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDO_FIFOPrimitive.h"
#include "source/qvtarvr/cdio/tCDIO_FIFOSupervisor.h"
#include "source/qvtarvr/cdio/tCDO_FIFOSettings.h"

namespace nQVUJR100 {
// Picks the primitive, settings and errors with which the shared FIFO supervisor serves output.
// The interrupt transfer casts its FIFO to the resulting type when it links.
struct tCDO_FIFO {
    using tFIFO = nQVUJP100::tBaseCDO_FIFOPrimitive;
    using tSettings = tCDO_FIFOSettings;
    static constexpr tActionErrors kErrors{
        .source = {"source/qvtarvr/cdio/tBaseCDO_FIFOSupervisor"}, .noPrimitive = 166, .unsupported = 231};
};
using tBaseCDO_FIFOSupervisor = tCDIO_FIFOSupervisor<tCDO_FIFO>;
}
