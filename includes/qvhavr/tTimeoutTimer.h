// Limits how long something may take:
//
//     tTimeoutTimer timer;
//     timer.restart(10, kMilliseconds, &status.code);
//     while (isBusy(status))
//         if (timer.hasExpired(&status.code)) return kSource.report(status, -50400, 599);
//
// restart works in every state of the timer; setTimeout and start refuse a running one. Status words may be
// null.
#pragma once

#include "includes/qvhavr/tStopwatch.h"

class tTimeoutTimer : public tStopwatch {
public:
    void setTimeout(u64 duration, u32 unit, i32* status);

    // Stopped, no time measured, with this time-out: ready for start.
    void arm(u64 duration, u32 unit, i32* status)
    {
        reset();
        setTimeout(duration, unit, status);
    }
    void restart(u64 duration, u32 unit, i32* status)
    {
        arm(duration, unit, status);
        start(status);
    }
    void restart(i32* status) // with the time-out that it has
    {
        reset();
        start(status);
    }

    bool hasExpired(i32* status) const;                // also true on an error: polling loops must end
    u64 getRemainingTime(u32 unit, i32* status) const; // rounded up; 0 once expired, and on an error
    bool sleepUntilExpired(i32* status) const;         // false on an error, and where nothing may sleep

private:
    u64 timeout = 0; // in the resolution unit of the timebase
};

void sleepTimeUnits(u64 milliseconds);
