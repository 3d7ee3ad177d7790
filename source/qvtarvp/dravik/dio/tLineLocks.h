// The locks of a group of static lines. Reading and writing go on side by side; a change of direction keeps
// both out.
#pragma once

#include "includes/qvhavr/tSyncScope.h"

namespace nQVUJP100 {
struct tLineLocks {
    explicit tLineLocks(tStatus2& status)
    {
        if (status.code < 0) return;
        writing = syncOpen({}, &status.code);
        reading = syncOpen({}, &status.code);
    }
    ~tLineLocks()
    {
        syncClose(reading, nullptr);
        syncClose(writing, nullptr);
    }
    tLineLocks(const tLineLocks&) = delete;
    tLineLocks& operator=(const tLineLocks&) = delete;

    iSync* writing = nullptr; // taken first
    iSync* reading = nullptr;
};
}
