// Levels of digital lines, on their way from the interrupt that stores them at each change to the one thread
// that reads them. The thread gets the newest; the interrupt never writes where it reads.
//
//     u8* target = snapshots.getTarget();        // at interrupt time
//     if (target) ...                            // fill it
//     snapshots.countChange();
//     ...
//     const u8* newest = snapshots.takeNewest(); // under the bus lock; null: no change since the last one
#pragma once

#include "platform/qvkwalp/statusCode.h"

#include <utility>
#include <vector>

namespace nQVUJR100 {
class tChangeSnapshots {
public:
    // While nobody reads.
    void allocate(u32 size, i32& code)
    {
        allocating(code, [&] { halves.resize(u64{2} * size); });
        if (code >= 0) snapshotSize = size;
    }
    void release()
    {
        halves = {};
        snapshotSize = 0;
    }
    bool exist() const { return !halves.empty(); }
    u32 getSize() const { return snapshotSize; }

    // All others under the bus lock.
    u8* getTarget() { return exist() ? getHalf(targetHalf) : nullptr; }
    void countChange() { ++changes; }
    u64 getChangeCount() const { return changes; }

    const u8* takeNewest()
    {
        if (!exist() || changes == takenChanges) return nullptr;
        missed |= changes - takenChanges > 1;
        takenChanges = changes;
        const u8* newest = getHalf(targetHalf);
        targetHalf ^= 1;
        return newest;
    }
    void skipAll() { takenChanges = changes; } // before a new run
    void restart()                             // before a new task
    {
        changes = takenChanges = 0;
        missed = false;
    }

    bool takeMissed() { return std::exchange(missed, false); } // a change was overwritten before it was read

private:
    u8* getHalf(u32 half) { return halves.data() + u64{half} * snapshotSize; }

    std::vector<u8> halves;
    u32 snapshotSize = 0;
    u32 targetHalf = 0;
    u64 changes = 0, takenChanges = 0;
    bool missed = false;
};
}
