/*
 * Writes the level of the clock line, but only after the enable bit shows that the serial engine
 * is off.
 */
#include "source/qvtarvp/dravik/dio/tDravikSWTimingControllerPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

constexpr tErrorSource kSource{"source/qvtarvp/dravik/dio/tDravikSWTimingControllerPrimitive"};

void tDravikSWTimingControllerPrimitive::setClockLine(u32 level, tStatus2& status)
{
    if (status.code < 0) return;
    if (chip.get(signalConditioning.enable)) return kSource.report(status, -223748, 42);
    // Only 1 sets the line; another number, such as 2, clears it.
    chip.write(signalConditioning.clockLine, level == 1, status);
}
}
