// Measures time on the platform's timebase:
//
//     tStopwatch watch;
//     watch.start(&status.code);
//     ...
//     const u64 took = watch.getElapsedTime(kMicroseconds, &status.code);
//
// Status words may be null.
#pragma once

#include "platform/qvkwalp/statusCode.h"
#include "platform/qvvunp/time.h"

class tStopwatch {
public:
    static u64 getCurrentTime(u32 unit, i32* status) { return convertTo(unit, now(), status); }

    void start(i32* status)
    {
        if (running) return refuse(status);
        started = now();
        running = true;
    }

    // Keeps the time that was measured; the next start goes on from it.
    void stop(i32* status)
    {
        if (!running) return refuse(status);
        accumulated = getTicks(status);
        running = false;
    }

    void reset() // stopped, no time measured
    {
        accumulated = 0;
        running = false;
    }

    bool isRunning() const { return running; }

    u64 getElapsedTime(u32 unit, i32* status) const { return convertTo(unit, getTicks(status), status); }

protected:
    // A timebase that went backwards adds nothing, and a warning.
    u64 getTicks(i32* status) const
    {
        if (!running) return accumulated;
        const u64 time = now();
        if (time >= started) return accumulated + (time - started);
        reportCode(status, 50202);
        return accumulated;
    }

    // Not possible while the stopwatch runs, or while it stands.
    static void refuse(i32* status) { reportCode(status, -50006); }

    static u64 convertTo(u32 unit, u64 ticks, i32* status)
    {
        i32 scratch = 0;
        return tTimerUtility::convert(ticks, tTimerTimebase::kResolutionUnit, unit,
                                      status ? status : &scratch);
    }

private:
    static u64 now() { return tTimerTimebase::getCount() * tTimerTimebase::kResolution; }

    u64 started = 0;
    u64 accumulated = 0;
    bool running = false;
};
