// Power-up states of digital lines.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVLUD000 {
inline constexpr char kProgPowerupPrimName[] =
    "ProgPowerupPrim"; // free, but unlike every other resource name
struct tPowerupState {
    u32 present = 0, tristateMask = 0, outputValues = 0;
}; // one a port
class iProgPowerupPrim {
public:
    virtual ~iProgPowerupPrim() = default;
    virtual void setPowerupStates(const tPowerupState*, u32 count, tStatus2&) = 0;
    virtual tPowerupState* getPowerupStates(u32* count, tStatus2&) = 0; // the primitive's own array
};
}
