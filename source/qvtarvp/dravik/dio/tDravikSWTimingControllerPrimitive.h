// Lets software move the clock line towards a signal-conditioning chassis while the serial engine is off.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tDravikSWTimingControllerPrimitive final : public nQVFIP100::iVORM_SWTimingController {
public:
    explicit tDravikSWTimingControllerPrimitive(nQVUJRLP100::nDravik::tDravik& chip) : chip(chip) {}

    void setClockLine(u32 level, tStatus2& status) override; // -223748 while the engine is on

private:
    nQVUJRLP100::nDravik::tDravik& chip;
};
}
