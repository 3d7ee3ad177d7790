// An output whose voltage is the width of its pulses. Samples are unsigned.
#pragma once

#include "source/qvtarvp/ao/tBaseAO_DACPrimitive.h"

namespace nQVUJP100 {
class tDravikAO_PWM_DACPrimitive final : public tBaseAO_DACPrimitive {
public:
    tDravikAO_PWM_DACPrimitive(u32 channel, tDravikBus& bus, const tDeviceInfoRecord& deviceInfo,
                               tStatus2& status);
    void writeSample(i16 sample, tStatus2& status) override;
};
}
