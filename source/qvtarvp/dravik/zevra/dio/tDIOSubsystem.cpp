/*
 * Builds the digital lines of a board from its capabilities. makeLines chooses two port
 * primitives, the constructor lays a latching primitive over each, and a board with
 * signal-conditioning lines gets one more object, which may share the primitive of port 0.
 */
#include "source/qvtarvp/dravik/zevra/dio/tDIOSubsystem.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvp/dravik/dio/fixedDirectionLines.h"
#include "source/qvtarvp/dravik/dio/tDravikImmedDigPrimitive.h"
#include "source/qvtarvp/dravik/dio/tDravikPFIImmedDigPrimitive.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/zevra/dio/tDIOSubsystem"};

bool hasFixedDirections(const tDigitalCaps& caps)
{
    // Both counts must match: 6 and 4 lines mean fixed directions, while 8 and 4 do not.
    return caps.ports[0].lineCount == 6 && caps.ports[1].lineCount == 4;
}

std::array<std::unique_ptr<iImmedDigPrimitive>, 2> makeLines(nQVUJRLP100::nDravik::tDravik& chip,
                                                             const tDigitalCaps& caps, tStatus2& status)
{
    if (hasFixedDirections(caps))
        return {std::make_unique<tDravikFixedInputImmedDigPrimitive>(chip),
                std::make_unique<tDravikFixedOutputImmedDigPrimitive>(chip, status)};
    return {std::make_unique<tDravikImmedDigPrimitive>(chip, status),
            std::make_unique<tDravikPFIImmedDigPrimitive>(chip, status)};
}
}

tDIOSubsystem::tDIOSubsystem(nQVUJRLP100::nDravik::tDravik& chip, const tDigitalCaps& caps, tStatus2& status)
    : immedDigPrimitives(makeLines(chip, caps, status)),
      latchingPrimitives{tImmedDigLatchingPrimitive(*immedDigPrimitives[0]),
                         tImmedDigLatchingPrimitive(*immedDigPrimitives[1])}
{
    // signalConditioning stays null after an error or on a board without such lines, so users must
    // test it.
    if (status.code < 0 || !caps.hasSignalConditioningLines) return;
    signalConditioning = std::make_unique<tSignalConditioning>(
        chip, hasFixedDirections(caps) ? nullptr : immedDigPrimitives[0].get(), status);
}

u32 tDIOSubsystem::query(tStatus2& status) const
{
    kSource.unsupported(status, 101);
    return 0;
}

tDIOSubsystem::tSignalConditioning::tSignalConditioning(nQVUJRLP100::nDravik::tDravik& chip,
                                                        nQVFIP100::iImmedDigPrim* portLines, tStatus2& status)
    : hwTimingController(chip, status),
      swTimingController(chip),
      commRoutingPrimitive(chip, portLines, status),
      vormImmedDigPrimitive(chip)
{
}
}
