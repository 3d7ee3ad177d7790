// The run of the analog outputs: whether it is over and why, how far it came, and who has been told. Timing
// engine and FIFO share it; both note here what ends the run, and ask here.
//
// A run ends by its last sample, by an error of the FIFO, or because a caller stops it, and two of these can
// come at once. The first one noted counts. Then one thread takes the run down, under `ending`:
// tBaseAOTimingControllerPrimitive::endRun.
#pragma once

#include "includes/qvhavr/tSyncScope.h"
#include "includes/qvhavr/tToldOnce.h"

#include <atomic>

namespace nQVUJP100 {
class tAORun {
public:
    enum tEnd : u32 { kNotOver, kPlayed, kFailed, kStopped, kStoppedEarly }; // the last: a finite run
    struct tError {
        i32 code;
        u32 line;
    };

    explicit tAORun(tStatus2& status) : ending(syncOpen({.kind = 4}, &status.code))
    {
        sourceTold.tellNow(); // nobody waits for the end of a run that never began
        observerTold.tellNow();
    }
    ~tAORun() { syncClose(ending, nullptr); }
    tAORun(const tAORun&) = delete;
    tAORun& operator=(const tAORun&) = delete;

    // Called by FIFO and engine when they are armed. Waits until the run before has been taken down.
    void begin()
    {
        tStatus2 scratch;
        const tSyncScope scope(ending, scratch);
        end = kNotOver;
        position = 0;
    }
    void finish(tEnd why) // also at interrupt time
    {
        tEnd before = kNotOver;
        end.compare_exchange_strong(before, why);
    }
    tEnd getEnd() const { return end; }

    // Samples for each channel, once the run is over; 0 until then. Written by endRun, under the lock of the
    // trigger register, which readers take, too.
    u64 position = 0;

    // Why the data source is told an end that is no good one. The error comes from interrupt handlers, which
    // have it reported later; the reason from the thread that arms, and from the source itself while it
    // refills at interrupt time. Both are read when the interrupts are off.
    tError error{};
    tStatus2 reason;

    // Set by whoever is first to tell, reset by the one that is armed.
    tToldOnce sourceTold;   // the FIFO tells its data source
    tToldOnce observerTold; // the engine tells its observer, after that

    iSync* const ending; // recursive; held while the run is taken down

private:
    std::atomic<tEnd> end = kNotOver; // written by interrupt handlers and by callers that stop
};
}
