// The static digital lines of one board, and what drives a signal-conditioning chassis over them.
#pragma once

#include "source/qvtarvp/dravik/dio/tDravikCommRoutingPrimitive.h"
#include "source/qvtarvp/dravik/dio/tDravikHWTimingControllerPrimitive.h"
#include "source/qvtarvp/dravik/dio/tDravikSWTimingControllerPrimitive.h"
#include "source/qvtarvp/dravik/dio/tDravikVORMImmedDigPrimitive.h"
#include "source/qvtarvp/dravik/dio/tImmedDigLatchingPrimitive.h"

#include <array>
#include <memory>

struct tDigitalCaps;

namespace nQVUJP100 {
class tDIOSubsystem {
public:
    tDIOSubsystem(nQVUJRLP100::nDravik::tDravik& chip, const tDigitalCaps& caps, tStatus2& status);

    // Port lines and PFI lines, or the fixed inputs and the fixed outputs.
    const std::array<std::unique_ptr<iImmedDigPrimitive>, 2> immedDigPrimitives;
    std::array<tImmedDigLatchingPrimitive, 2> latchingPrimitives; // over those of the same index

    // Only on boards with lines for it.
    struct tSignalConditioning {
        tSignalConditioning(nQVUJRLP100::nDravik::tDravik& chip, nQVFIP100::iImmedDigPrim* portLines,
                            tStatus2& status);

        tDravikHWTimingControllerPrimitive hwTimingController;
        tDravikSWTimingControllerPrimitive swTimingController;
        tDravikCommRoutingPrimitive commRoutingPrimitive;
        tDravikVORMImmedDigPrimitive vormImmedDigPrimitive;
    };
    std::unique_ptr<tSignalConditioning> signalConditioning;

    u32 query(tStatus2& status) const; // not supported
};
}
