#include "includes/qvhavr/tTimeoutTimer.h"

#include <limits>

// One step of the timebase more than asked for: a wait may be longer, never shorter.
void tTimeoutTimer::setTimeout(u64 duration, u32 unit, i32* status)
{
    if (isRunning()) return refuse(status);
    i32 scratch = 0;
    timeout =
        tTimerUtility::convert(duration, unit, tTimerTimebase::kResolutionUnit, status ? status : &scratch);
    if (timeout <= std::numeric_limits<u64>::max() - tTimerTimebase::kResolution)
        timeout += tTimerTimebase::kResolution;
}

bool tTimeoutTimer::hasExpired(i32* status) const
{
    return hasFailed(status) || getTicks(status) >= timeout;
}

u64 tTimeoutTimer::getRemainingTime(u32 unit, i32* status) const
{
    const u64 elapsed = getTicks(status);
    if (hasFailed(status) || elapsed >= timeout) return 0;
    const u64 rest = timeout - elapsed;
    const u64 units = convertTo(unit, rest, status);
    i32 scratch = 0;
    return tTimerUtility::convert(units, unit, tTimerTimebase::kResolutionUnit, &scratch) < rest ? units + 1
                                                                                                 : units;
}

bool tTimeoutTimer::sleepUntilExpired(i32* status) const
{
    i32 scratch = 0;
    i32& code = status ? *status : scratch;
    if (!isRunning()) {
        code = mergeStatusCode(code, -50104);
        return false;
    }
    while (!hasExpired(&code)) {
        if (!tTimerTimeWaster::canSleepNow()) {
            refuse(&code);
            return false;
        }
        tTimerTimeWaster::sleep(getRemainingTime(tTimerTimeWaster::kResolutionUnit, &code), &code);
    }
    return code >= 0;
}

void sleepTimeUnits(u64 milliseconds)
{
    tTimeoutTimer timer;
    timer.restart(milliseconds, kMilliseconds, nullptr);
    timer.sleepUntilExpired(nullptr);
}
