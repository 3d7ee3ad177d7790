/*
 * Turns the coupling chosen for an analog-input channel into the code for its front end, and tells
 * whether two channels are coupled alike. `initialize` has to come first: it registers the
 * attribute and remembers the site, whose front end `getCouplingCode` consults before it settles
 * on direct coupling. Errors travel in the status, and a result that comes with a failed status
 * means nothing.
 */
#include "source/qvtarvx/ai/tAICouplingSubExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
static constexpr tErrorSource kSource{"source/qvtarvx/ai/tAICouplingSubExpert"};

void tAICouplingSubExpert::initialize(const tAIChannelSite& newSite, tTARVAttributeMap& map, tStatus2& status)
{
    site = &newSite;
    addAttributes(map, status, coupling);
}

i32 tAICouplingSubExpert::getCouplingCode(const tTaggedValue* excitation, tStatus2& status)
{
    if (status.code < 0) return 0;
    const i32 wanted = coupling.getCoercedValue(status);
    if (wanted == nQVBEVA100::kCouplingAC) return 1;
    if (wanted != nQVBEVA100::kCouplingDC) {
        kSource.report(status, -50150, 116);
        return 0;
    }

    // The current that feeds a sensor would drown a signal that is coupled directly.
    constexpr u32 kCurrentFeedingFrontEnd = 3, kSelectable = 1;
    // All the conditions must hold for a conflict: a front end of kind 3, an excitation that is
    // selectable and a value in amperes. A null excitation therefore passes.
    if (site->hasFrontEndKind(kCurrentFeedingFrontEnd) && excitation && excitation->kind == kSelectable &&
        excitation->value.unit == kAmperes) {
        tReport report;
        report.header(kConflictHeader);
        report.newLine().enumConflict(nQVBEVA100::kExcitationSource, nQVBEVA100::kInternal);
        report.newLine().conflict(nQVBEVA100::kExcitationValue, scaleByPowerOfTenExponent(excitation->value));
        report.newLine().enumConflict(coupling.id, coupling.getUserDesiredValue());
        kSource.report(status, -201172, 104, report);
    }
    return 0;
}

bool tAICouplingSubExpert::isSameCoupling(tAICouplingSubExpert& other, tStatus2& status)
{
    return status.code >= 0 && coupling.getCoercedValue(status) == other.coupling.getCoercedValue(status);
}
}
