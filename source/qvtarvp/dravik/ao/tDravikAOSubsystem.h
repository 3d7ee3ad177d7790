// All analog-output primitives of a board.
//
// A waveform needs them in this order:
//     commit   the outputs, the FIFO, the timing engine
//     arm      the FIFO, which takes its first samples; then the engine, which counts them
//     start    the FIFO, which now holds what it will repeat; then the engine, last of all
//     stop     the engine, which takes the FIFO along; a run that ends by itself does the same
//     uncommit the engine, the FIFO, the outputs
// By DMA, the transfer is started before the FIFO is armed. How a run ended stands in ao/tAORun.h.
#pragma once

#include "source/qvtarvp/ao/tAORun.h"
#include "source/qvtarvp/ao/tBaseAOGroundRefPrimitive.h"
#include "source/qvtarvp/ao/tBaseAOTimingControllerPrimitive.h"
#include "source/qvtarvp/ao/tBaseAO_DACPrimitive.h"
#include "source/qvtarvp/ao/tBaseAO_FIFOPrimitive.h"

#include <memory>
#include <vector>

namespace nQVUJP100 {
class tDravikAOSubsystem {
public:
    tDravikAOSubsystem(const tDeviceCapabilityRecord& record, tDravikBus& bus,
                       const tDeviceInfoRecord& deviceInfo, tStatus2& status);
    ~tDravikAOSubsystem();

    tAORun run;

    // All there after a construction without an error. Destroyed from the last to the first.
    std::unique_ptr<tBaseAO_FIFOPrimitive> fifo;
    std::unique_ptr<tBaseAOTimingControllerPrimitive> timingController;
    std::vector<std::unique_ptr<tBaseAO_DACPrimitive>> dacs; // by channel
    std::unique_ptr<tBaseAOGroundRefPrimitive> groundRef;
};
}
