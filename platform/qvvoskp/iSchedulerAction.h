// Actions that a primitive fires at interrupt time.
#pragma once

#include "platform/qvvoskp/iPrimitiveSupervisor.h"

namespace nQVDOSK110 {
class iSchedulerAction {
public:
    virtual ~iSchedulerAction() = default;
    virtual void fire(u64 count, u32 value) = 0; // at interrupt time
    virtual void stop(tStatus2&) = 0;            // stop or disarm notice
    virtual void start(tStatus2&) = 0;           // start or arm notice
};
class iSchedulerActionSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iSchedulerActionSupervisor, iPrimitiveSupervisor)
    virtual iSchedulerAction* getSchedulerAction(tStatus2&) = 0;
};
}
