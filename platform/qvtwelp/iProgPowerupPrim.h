// Power-up states of digital lines.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVLUD000 {
// Any text that no other resource has.
inline constexpr char kProgPowerupPrimName[] = "ProgPowerupPrim";

// Of one port.
struct tPowerupState {
    u32 present = 0, tristateMask = 0, outputValues = 0;
};
class iProgPowerupPrim {
public:
    virtual ~iProgPowerupPrim() = default;
    virtual void setPowerupStates(const tPowerupState*, u32 count, tStatus2&) = 0;
    virtual tPowerupState* getPowerupStates(u32* count, tStatus2&) = 0; // the primitive's own array
};
}
