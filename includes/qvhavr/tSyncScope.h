// Holds a lock of the platform until the end of the block:
//
//     tSyncScope lock(runLock, status);
//     if (!lock) return;
//
// Taking it does nothing on an error status; steps that must run on one give a scratch status. Releasing
// works whatever the status says, and gives back only what was taken.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "platform/qvvunp/iSync.h"

class tSyncScope {
public:
    tSyncScope(iSync* lock, tStatus2& status)
    {
        if (status.code >= 0 && lock && lock->wait(iSync::kForever, &status.code)) held = lock;
    }
    ~tSyncScope() { release(); }
    tSyncScope(const tSyncScope&) = delete;
    tSyncScope& operator=(const tSyncScope&) = delete;

    explicit operator bool() const { return held != nullptr; }

    // Gives the lock back before the end of the block.
    void release()
    {
        i32 scratch = 0;
        if (held) held->signal(&scratch);
        held = nullptr;
    }

private:
    iSync* held = nullptr;
};
