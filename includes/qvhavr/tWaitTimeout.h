// How long a read or write may wait for the hardware: not at all, for ever, or up to a deadline.
//
//     wait.set(timeout, kMilliseconds, status);   // the caller's number: 0, 0xFFFFFFFF, or a time
//     wait.start(&status.code);
//     while (fifo.isEmpty(status))
//         if (wait.hasExpired(&status.code)) return kSource.report(status, -200474, 348);
#pragma once

#include "includes/qvhavr/tTimeoutTimer.h"
#include "platform/qvvunp/iSync.h"

#include <algorithm>

class tWaitTimeout {
public:
    static constexpr u32 kForever = iSync::kForever;

    void set(u32 timeout, u32 unit, i32* status)
    {
        kind = timeout == 0 ? kNoWait : timeout == kForever ? kEndless : kDeadline;
        if (kind == kDeadline) timer.arm(timeout, unit, status);
    }

    void reset() { timer.reset(); }
    void start(i32* status) // from now on, also when it was started before
    {
        if (kind == kDeadline) timer.restart(status);
    }

    bool isWaitAllowed() const { return kind != kNoWait; }
    bool hasExpired(i32* status) const
    {
        if (kind == kDeadline) return timer.hasExpired(status);
        tTimerTimebase::getCount(); // simulated time must pass in loops that watch only memory
        return kind == kNoWait || hasFailed(status);
    }

    // For a wait on an event: 0 and kForever keep their meaning.
    u32 getRemainingTime(u32 unit, i32* status) const
    {
        if (kind != kDeadline) return kind == kNoWait ? 0 : kForever;
        return static_cast<u32>(std::min<u64>(timer.getRemainingTime(unit, status), kForever));
    }

private:
    enum { kNoWait, kEndless, kDeadline } kind = kEndless;
    tTimeoutTimer timer;
};
