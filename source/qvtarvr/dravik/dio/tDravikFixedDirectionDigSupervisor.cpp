/*
 * Ties the lines of a static digital task to the PFI terminals they share. Reserving takes the
 * lines through the base first and the terminals second, and a failure of the second step undoes
 * the first. What was taken is kept in an optional, so releasing does not depend on the current
 * settings. Supervisors for lines of fixed direction also cut the control codes down to a commit.
 */
#include "source/qvtarvr/dravik/dio/tDravikFixedDirectionDigSupervisor.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvvoskp/tControlOperation.h"

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/dravik/dio/tDravikFixedDirectionDigSupervisor"};

void tDravikPFIDigSupervisor::reserveResource(tStatus2& status)
{
    if (status.code < 0) return;
    tImmedDigSup::reserveResource(status);
    // Inputs with skip set take no terminals; reserved stays empty, and releaseResource then stops
    // after the base.
    if (status.code < 0 || (lineMode == kInput && skip)) return;

    reserved = {tDravikPFIDigReserver(identifier.getGUID(), lineMode == kOutput ? outputs : inputs),
                lineMask};
    reserved->reserver.reserveLines(reserved->lines, status);
    if (status.code >= 0) return;
    reserved.reset();
    // The cleanup gets a status of its own, so the caller still sees why the terminals were
    // refused.
    dropped([&](tStatus2& scratch) { tImmedDigSup::releaseResource(scratch); });
}

void tDravikPFIDigSupervisor::releaseResource(tStatus2& status)
{
    merged(status, [&](tStatus2& scratch) { tImmedDigSup::releaseResource(scratch); });
    if (!reserved) return;
    // A separate status matters here: releaseLines does nothing when it is handed one that already
    // holds an error.
    merged(status, [&](tStatus2& scratch) { reserved->reserver.releaseLines(reserved->lines, scratch); });
    reserved.reset();
}

void tDravikFixedDirectionDigSupervisor::control(u32 code, iControlParameterBlock*, iControlParameterBlock*,
                                                 tStatus2& status)
{
    if (status.code < 0) return;
    switch (code) {
    case nQVDOSK100::kCommit: break;
    case kReleaseLines: return kSource.unsupported(status, 90);
    case kDriveLines: return kSource.unsupported(status, 96);
    default: return kSource.unsupported(status, 102);
    }
    if (!primitive) return kSource.report(status, -224629, 64);
    // Outputs configure the enabled lines, inputs the others of the mask: with lineMask 0x0F and
    // enabledLines 0x03, an input commit configures 0x0C.
    if (lineMode == kOutput)
        primitive->configureLines(enabledLines, kOutput, status);
    else
        primitive->configureLines(lineMask & ~enabledLines, kInput, status);
    if (status.code >= 0) state = kCommitted;
}

static constexpr u8 k37PinInputs[] = {0, 1, 2, 3, 4, 5}, k37PinOutputs[] = {6, 7, 8, 9};

tDravik37PinDigSupervisor::tDravik37PinDigSupervisor()
    : tDravikFixedDirectionDigSupervisor(k37PinInputs, k37PinOutputs)
{
}
}
