// A trigger as error reports see it. The analog trigger is shared by all triggers of a task; when two of them
// want different things of it, each names its own attribute.
#pragma once

#include "platform/crt/types.h"

namespace nQVUJX100 {
class tReport;

enum class tTriggerAspect {
    type,
    source,
    slope, // or the active level of a level trigger
    level,
    hysteresis,
    windowCondition,
    windowTop,
    windowBottom,
    sourceChannel, // nothing to name
    coupling,
};

class iTriggerDescriber {
public:
    virtual ~iTriggerDescriber() = default;
    // Adds the attribute that stands for the aspect and its value; nothing when the trigger has none.
    virtual void describe(tTriggerAspect aspect, tReport& report) = 0;
};
}
