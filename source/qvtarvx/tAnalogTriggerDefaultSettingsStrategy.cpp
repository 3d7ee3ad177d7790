/*
 * Carries the verified trigger values into the run-time settings of the board's supervisor.
 * `initialize` has to come first, as it sets up the manager whose settings setValues fills; the
 * sub-expert calls commit after that.
 */
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/iAnalogTriggerSettingsStrategy.h"

namespace nQVUJX100 {
void tAnalogTriggerDefaultSettingsStrategy::initialize(iTaskFacade* task,
                                                       const tDeviceCapabilityRecord& capabilities,
                                                       const tGUID& device, tStatus2& status)
{
    // Neither ai nor trigger is checked for null here, so the board must have an analog trigger.
    // The sub-expert's constructor returns before this call when it has none.
    const char* const supervisor = capabilities.ai->trigger->classes->supervisor;
    setUpSettings({task, device, {2, 0}}, {{manager, "AnalogTrigger", supervisor}}, status);
}

void tAnalogTriggerDefaultSettingsStrategy::setValues(const tAnalogTriggerValues& values, tStatus2& status)
{
    if (status.code < 0) return;
    nQVUJR100::tAnalogTriggerSettings& settings = manager.settings;
    settings.triggerSource = static_cast<i32>(values.sourceSelector);
    settings.triggerMode = static_cast<i32>(values.mode);
    settings.levelA = values.high;
    settings.levelB = values.low;
    settings.settingsValue = values.settingsValue;
    settings.coupledAC = static_cast<i32>(values.isCoupledAC);
}
}
