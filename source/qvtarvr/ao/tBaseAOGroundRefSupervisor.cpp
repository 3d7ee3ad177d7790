/*
 * Turns the control codes of a task into calls on the ground reference primitive. Commit and
 * uncommit only move the state, while the codes to enable, disable and ask leave it unchanged.
 * Those three pass through isSwitchable first, which decides whether the primitive may be touched.
 */
#include "source/qvtarvr/ao/tBaseAOGroundRefSupervisor.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
constexpr tErrorSource kSource{"source/qvtarvr/ao/tBaseAOGroundRefSupervisor"};

// clang-format off
const tBaseAOGroundRefSupervisor::tAction tBaseAOGroundRefSupervisor::kActions[] = {
    {kCommit,    up<>,                                          kCommitted},
    {kUncommit,  down<>,                                        kReady},
    {kEnable,    up<&tBaseAOGroundRefSupervisor::enable>,       kUnchanged},
    {kDisable,   up<&tBaseAOGroundRefSupervisor::disable>,      kUnchanged},
    {kIsEnabled, up<&tBaseAOGroundRefSupervisor::writeEnabled>, kUnchanged},
};
// clang-format on

tBaseAOGroundRefSupervisor::tBaseAOGroundRefSupervisor()
    : tActionSupervisor({.source = kSource, .noPrimitive = 0, .unsupported = 337}, kActions)
{
}

// False without an error: the task leaves the reference alone.
bool tBaseAOGroundRefSupervisor::isSwitchable(u32 line, tStatus2& status) const
{
    // Comes before the check for the primitive, so a task with this setting gets no error even
    // when there is no primitive.
    if (settings.groundRefDisabled) return false;
    if (!primitive) kSource.report(status, -50004, line);
    return primitive.get();
}

void tBaseAOGroundRefSupervisor::enable(tStatus2& status)
{
    if (isSwitchable(276, status)) primitive->enableGroundRef(status);
}

void tBaseAOGroundRefSupervisor::disable(tStatus2& status)
{
    if (isSwitchable(299, status)) primitive->disableGroundRef(status);
}

void tBaseAOGroundRefSupervisor::writeEnabled(iControlParameterBlock*, iControlParameterBlock* out,
                                              tStatus2& status)
{
    // The answer is 0 whenever the reference is not switchable; only a missing primitive also puts
    // an error in status.
    const u32 enabled = isSwitchable(322, status) ? primitive->getGroundRef() : 0;
    writeResults(out, status, enabled);
}
}
