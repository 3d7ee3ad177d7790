// Locks and events on the simulated clock.
#pragma once

#include "platform/crt/types.h"

class iSync {
public:
    static constexpr u32 kForever = 0xFFFFFFFF; // a time-out

    struct tParam {
        u32 version = 1;
        u32 kind = 0;     // 0 and 4 locks, 2 and 3 events
        u32 argument = 0; // of an event, bit 5: one wait takes the signal back
    };
    virtual u32 wait(u32 timeoutMs, i32* status) = 0; // 1 obtained or signalled, else 0
    virtual void signal(i32* status) = 0;             // set the event, release the lock
    virtual void reset(i32* status) = 0;              // event: not signalled; lock: nothing
protected:
    virtual ~iSync() = default;
};
iSync* syncOpen(const iSync::tParam& param, i32* status);
void syncClose(iSync* object, i32* status); // null: nothing
