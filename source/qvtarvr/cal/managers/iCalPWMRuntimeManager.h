// Sets the pulses from which a board makes its adjustable calibration voltage.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJR100 {
class iCalPWMRuntimeManager {
public:
    virtual ~iCalPWMRuntimeManager() = default;
    virtual void createRuntime(tStatus2& status) = 0; // in place of the one before
    virtual void destroyRuntime(tStatus2& status) = 0;
    // Ticks of the timebase: low in the upper 16 bits, high in the lower ones; 0 switches the pulses off.
    virtual void writePulseSetting(u32 value, tStatus2& status) = 0;
};
}
