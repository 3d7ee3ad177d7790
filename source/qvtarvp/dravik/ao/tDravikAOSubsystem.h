// All analog-output primitives of a board.
#pragma once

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

    // All there after a construction without an error. Destroyed from the last to the first.
    std::unique_ptr<tBaseAO_FIFOPrimitive> fifo;
    std::unique_ptr<tBaseAOTimingControllerPrimitive> timingController;
    std::vector<std::unique_ptr<tBaseAO_DACPrimitive>> dacs; // by channel
    std::unique_ptr<tBaseAOGroundRefPrimitive> groundRef;
};
}
