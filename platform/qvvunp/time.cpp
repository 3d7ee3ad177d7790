/*
 * Converts between time units and offers the simulated clock as timebase and sleep. Reading the
 * time or sleeping is what lets it pass, so polling loops make progress.
 */
#include "platform/qvvunp/time.h"

#include "platform/qvkwalp/statusCode.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tScheduler.h"

#include <array>
#include <limits>

u64 tTimerUtility::convert(u64 value, u32 fromUnit, u32 toUnit, i32* status)
{
    // Entry 0 belongs to no unit; isUnit keeps it from being used as a divisor.
    constexpr std::array<u64, 5> kNanosecondsIn{0, 1, 1'000, 1'000'000, 1'000'000'000}; // by tTimeUnit
    if (hasFailed(status)) return 0;
    const auto isUnit = [](u32 unit) { return unit >= kNanoseconds && unit <= kSeconds; };
    if (!isUnit(fromUnit) || !isUnit(toUnit)) {
        reportCode(status, -50003);
        return 0;
    }
    const u64 from = kNanosecondsIn[fromUnit], to = kNanosecondsIn[toUnit];
    // Rounds down: 1999 ns are 1 µs.
    if (from <= to) return value / (to / from);
    const u64 factor = from / to, largest = std::numeric_limits<u64>::max();
    // Saturates instead of wrapping: 20,000,000,000 s in nanoseconds exceed 64 bits and give the
    // largest value.
    return value > largest / factor ? largest : value * factor;
}

u64 tTimerTimebase::getCount()
{
    nSimulation::passTime(nSimulation::kPollStep);
    return nSimulation::theClock.time;
}

u32 tTimerTimeWaster::canSleepNow()
{
    return nSimulation::isAtInterruptLevel() ? 0 : 1;
}

void tTimerTimeWaster::sleep(u64 time, i32* status)
{
    if (hasFailed(status)) return;
    nSimulation::knowThisThread();
    // A sleep of 0 only yields, so it also works at interrupt level.
    if (time == 0) return nSimulation::passTime(nSimulation::kPollStep);
    if (!canSleepNow()) return reportCode(status, -50006);
    nSimulation::sleepFor(time);
}
