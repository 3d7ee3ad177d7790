/*
 * Holds a loop until the next sample clock, either by polling the converter's flag or by sleeping
 * on an event that the sample start interrupt signals. Commit picks the way, and from then on an
 * open clockEvent stands for the interrupt. In both ways the first checkAfterCount waits are not
 * checked for lateness; after them, a clock that came before the wait began makes it late, which
 * is reported as an error or a warning. Arm starts the counts afresh for each run.
 */
#include "source/qvtarvp/ai/tBaseAI_WFNSCPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvvunp/iSync.h"

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAI_WFNSCPrimitive"};
constexpr iSync::tParam kClockEvent{.kind = 2, .argument = 44};

void reportTimeout(tStatus2& status)
{
    reportCode(&status.code, -200474);
}
}

tBaseAI_WFNSCPrimitive::tBaseAI_WFNSCPrimitive(tBaseAITimingControllerPrimitive& timingController,
                                               tBaseAI_ADCPrimitive& adc)
    : timingController(timingController), adc(adc)
{
}

tBaseAI_WFNSCPrimitive::~tBaseAI_WFNSCPrimitive()
{
    dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tBaseAI_WFNSCPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    // Also closes the event of an earlier commit, so that a change to polling leaves clockEvent
    // null, which is what the waits go by.
    uncommit(status);
    committed = parameters;
    // The interrupt of a timed loop acknowledges each clock before a poll could see it.
    if (timingController.getTiming().timedLoopSignal == kScanStartLoop) committed.polling = 0;
    // Loads pollLimit even if no timeout was ever set; the 10000 ms default then applies.
    setTimeout(timeout, status);
    if (committed.polling) return;
    clockEvent = syncOpen(kClockEvent, &status.code);
    timingController.addSampleStartObserver(this, tBaseAITimingControllerPrimitive::kOnDemand, status);
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tBaseAI_WFNSCPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    waitsDone = clockCount = handledCount = 0;
    hearsClock = abortRequested = false;
}

void tBaseAI_WFNSCPrimitive::start(tStatus2& status)
{
    kSource.unsupported(status, 121);
}

void tBaseAI_WFNSCPrimitive::stop(tStatus2& status)
{
    kSource.unsupported(status, 130);
}

void tBaseAI_WFNSCPrimitive::uncommit(tStatus2&)
{
    // The observer goes before the event, because onInterrupt signals it.
    if (!clockEvent) return;
    timingController.removeSampleStartObserver(this);
    syncClose(clockEvent, nullptr);
    clockEvent = nullptr;
}

void tBaseAI_WFNSCPrimitive::setTimeout(u32 milliseconds, tStatus2& status)
{
    if (status.code < 0) return;
    timeout = milliseconds;
    pollLimit.set(timeout, kMilliseconds, &status.code);
}

void tBaseAI_WFNSCPrimitive::waitForNextSampleClock(tStatus2& status)
{
    if (status.code < 0) return;
    clockEvent ? waitInterrupt(status) : waitPolled(status);
}

void tBaseAI_WFNSCPrimitive::abortWait()
{
    // Set before the signal, or the woken thread would find nothing new and sleep again. It stays
    // until the next arm, so later waits of the run end at once, too.
    abortRequested = true;
    if (clockEvent) clockEvent->signal(nullptr);
}

u32 tBaseAI_WFNSCPrimitive::onInterrupt(tBaseAITimingControllerPrimitive&, tStatus2&)
{
    // Counted before the signal, since the waiting thread believes only the count. Returning 0
    // asks for no deferred pass.
    ++clockCount;
    if (clockEvent) clockEvent->signal(nullptr);
    return 0;
}

void tBaseAI_WFNSCPrimitive::onSecondaryInterrupt(tBaseAITimingControllerPrimitive&, tStatus2& status)
{
    kSource.unsupported(status, 412);
}

void tBaseAI_WFNSCPrimitive::reportLate(tStatus2& status) const
{
    reportCode(&status.code, committed.lateIsWarning ? 209802 : -209802);
}

bool tBaseAI_WFNSCPrimitive::waitsAlthough(bool isLate) const
{
    // A wait in time always goes ahead. A late one does so only if waitWhenLate is set and the
    // timeout is not 0.
    return !isLate || (committed.waitWhenLate && timeout != 0);
}

// The first waits only find the pace: they never count as late.
void tBaseAI_WFNSCPrimitive::waitPolled(tStatus2& status)
{
    if (waitsDone < committed.checkAfterCount) {
        ++waitsDone;
        // Clears a clock that came earlier, so that the poll finds a fresh one. The acknowledge
        // after it keeps the next wait from seeing the same clock again.
        adc.acknowledgeSampleClock(status);
        const bool hasCome = poll(timeout != 0, status);
        adc.acknowledgeSampleClock(status);
        if (!hasCome) reportTimeout(status);
        return;
    }
    const bool isLate = adc.isSampleClockPending(status);
    if (isLate) adc.acknowledgeSampleClock(status);
    if (waitsAlthough(isLate)) {
        const bool hasCome = timeout != 0 && poll(true, status);
        adc.acknowledgeSampleClock(status);
        if (!hasCome) reportTimeout(status);
    }
    // Reported last: an error code set earlier would make poll give up at its first round without
    // a clock.
    if (isLate) reportLate(status);
}

// False when the time is over. A loop that keeps up with its clock never reads the time.
bool tBaseAI_WFNSCPrimitive::poll(bool isLimited, tStatus2& status)
{
    constexpr u32 kFreePolls = 5;
    // Rounds 0 to 4 only read the flag, round 5 starts the time limit, and from round 6 on it is
    // checked. An abort or a failed read returns true, so the caller adds no timeout to it.
    for (u32 polls = 0; !abortRequested && !adc.isSampleClockPending(status); ++polls) {
        if (status.code < 0) break;
        if (!isLimited || polls < kFreePolls) continue;
        if (polls == kFreePolls)
            pollLimit.start(&status.code);
        else if (pollLimit.hasExpired(&status.code))
            return false;
    }
    return true;
}

void tBaseAI_WFNSCPrimitive::waitInterrupt(tStatus2& status)
{
    // Read before the interrupt is enabled, so that a clock arriving right after that already
    // counts as new.
    const u32 lastClock = clockCount;
    if (!hearsClock) timingController.enableSampleStartInterrupt(status);
    hearsClock = true;

    if (waitsDone < committed.checkAfterCount) {
        ++waitsDone;
        waitForClockAfter(lastClock, status);
        // Takes in all clocks so far, so none of them makes the first checked wait late.
        handledCount = clockCount;
        return;
    }
    // With handledCount 7 and clockCount 9 the wait is late: it moves on to 9, waits for clock 10
    // and ends with 10. If clock 11 has come by then, the next wait is late again. Comparing for
    // inequality also holds when the counter wraps.
    const bool isLate = handledCount != lastClock;
    handledCount = lastClock;
    if (waitsAlthough(isLate) && waitForClockAfter(lastClock, status)) ++handledCount;
    if (isLate) reportLate(status);
}

// The event may be an old one: only the count tells. False without a new clock.
bool tBaseAI_WFNSCPrimitive::waitForClockAfter(u32 lastClock, tStatus2& status)
{
    // An abort leaves the loop without a timeout report, and the result then still depends on the
    // count alone.
    while (clockCount == lastClock && !abortRequested) {
        i32 waiting = 0;
        if (clockEvent->wait(timeout, &waiting)) continue;
        reportTimeout(status);
        break;
    }
    return clockCount != lastClock;
}
}
