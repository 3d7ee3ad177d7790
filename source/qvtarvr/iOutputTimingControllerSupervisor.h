// Names the timing supervisors of outputs for other modules. No supervisor of this board is asked for it.
#pragma once

#include "platform/qvbrqp/tObject.h"

namespace nQVUJR100 {
class iOutputTimingControllerSupervisor : public virtual tObject {
public:
    QV_CLASS_ID(iOutputTimingControllerSupervisor, tObject)
};
}
