// Finds the partners of a supervisor in its task.
#pragma once

#include "platform/qvvoskp/iSchedulerAction.h"
#include "platform/qvvoskp/tControlOperation.h"

// Null with an error when there is none under the key, or it is of another class.
template <class T> T* findSupervisor(nQVDOSK100::iPrimitiveSupervisorMap* map, u32 key, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    return nQVBRQ100::strictCast<T>(map->getSupervisor(key, status), status.code);
}

// Tasks without a timed loop have no key: null, and no error.
inline nQVDOSK110::iSchedulerActionSupervisor* findScheduler(nQVDOSK100::iPrimitiveSupervisorMap* map,
                                                             u32 key, tStatus2& status)
{
    if (key == nQVDOSK100::kNoRuntimeID) return nullptr;
    return findSupervisor<nQVDOSK110::iSchedulerActionSupervisor>(map, key, status);
}
// Of no scheduler: null, and no error.
inline nQVDOSK110::iSchedulerAction* getSchedulerAction(nQVDOSK110::iSchedulerActionSupervisor* scheduler,
                                                        tStatus2& status)
{
    return scheduler ? scheduler->getSchedulerAction(status) : nullptr;
}
