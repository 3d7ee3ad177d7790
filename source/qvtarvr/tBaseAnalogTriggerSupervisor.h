// Runs the board's analog trigger for a task.
#pragma once

#include "source/qvtarvp/dravik/tDravikAnalogTriggerPrimitive.h"
#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
// The base class receives this class as a template argument and the action table through its
// constructor, leaving configure as the only step overridden here.
class tBaseAnalogTriggerSupervisor final
    : public tActionSupervisor<tBaseAnalogTriggerSupervisor, nQVUJP100::tDravikAnalogTriggerPrimitive,
                               tAnalogTriggerSettings> {
public:
    QV_OBJECT(tBaseAnalogTriggerSupervisor, iPrimitiveSupervisor)
    tBaseAnalogTriggerSupervisor();

private:
    // Being static, it exists before the constructor hands it to the base class.
    static const tAction kActions[];
    void configure(tStatus2& status) override;
};
}
