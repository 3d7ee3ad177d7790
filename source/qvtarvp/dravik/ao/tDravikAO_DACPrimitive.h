// An output with a converter that takes its samples as they are.
#pragma once

#include "source/qvtarvp/ao/tBaseAO_DACPrimitive.h"

namespace nQVUJP100 {
class tDravikAO_DACPrimitive final : public tBaseAO_DACPrimitive {
public:
    tDravikAO_DACPrimitive(u32 bipolar, bool dividesReference, u32 channel, tDravikBus& bus,
                           const tDeviceInfoRecord& deviceInfo, tStatus2& status);
    void writeSample(i16 sample, tStatus2& status) override;

private:
    void waitUntilTaken(tStatus2& status);
};
}
