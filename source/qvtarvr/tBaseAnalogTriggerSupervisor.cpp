/*
 * Ties a task's actions to calls on the analog trigger primitive and hands the primitive its
 * settings. The action table pairs each action with a call and a resulting state: a commit leads
 * to committed, an arm changes no state, and an uncommit leads back to ready.
 */
#include "source/qvtarvr/tBaseAnalogTriggerSupervisor.h"

using namespace nQVDOSK100;
using nQVUJP100::tDravikAnalogTriggerPrimitive;

namespace nQVUJR100 {
// An uncommit also disarms: there is no code for that alone.
// clang-format off
const tBaseAnalogTriggerSupervisor::tAction tBaseAnalogTriggerSupervisor::kActions[] = {
    {kCommit,   up<&tDravikAnalogTriggerPrimitive::commit>,     kCommitted},
    {kArm,      up<&tDravikAnalogTriggerPrimitive::arm>,        kUnchanged},
    {kUncommit, down<&tDravikAnalogTriggerPrimitive::uncommit>, kReady},
};
// clang-format on

tBaseAnalogTriggerSupervisor::tBaseAnalogTriggerSupervisor()
    : tActionSupervisor(
          {.source = {"source/qvtarvr/tBaseAnalogTriggerSupervisor"}, .noPrimitive = 167, .unsupported = 214},
          kActions)
{
}

void tBaseAnalogTriggerSupervisor::configure(tStatus2& status)
{
    // Needs a primitive already in place. The levels pass through as they are, and a failure comes
    // back in the status.
    primitive->configure({.triggerSource = static_cast<u32>(settings.triggerSource),
                          .triggerMode = static_cast<u32>(settings.triggerMode),
                          .levelA = settings.levelA,
                          .levelB = settings.levelB,
                          .value5 = settings.settingsValue,
                          .value6 = static_cast<u32>(settings.coupledAC)},
                         status);
}
}
