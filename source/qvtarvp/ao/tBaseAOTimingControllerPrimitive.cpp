#include "source/qvtarvp/ao/tBaseAOTimingControllerPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tWaitTimeout.h"
#include "source/qvtarvp/ao/tBaseAO_FIFOPrimitive.h"

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ao/tBaseAOTimingControllerPrimitive"};
}

void tBaseAOTimingControllerPrimitive::setTimeout(u32 milliseconds, tStatus2& status)
{
    if (status.code >= 0) waitTimeout = milliseconds;
}

void tBaseAOTimingControllerPrimitive::abortWait()
{
    aborted = true;
    sampleClock.signal();
}

void tBaseAOTimingControllerPrimitive::waitForNextSampleClock(tStatus2& status)
{
    if (options.polling)
        _waitForNextSampleClockPolled(status);
    else
        _waitForNextSampleClockInterrupt(status);
}

void tBaseAOTimingControllerPrimitive::_waitForNextSampleClockInterrupt(tStatus2& status)
{
    if (status.code < 0) return;
    if (samplesSeen == 0) {
        fifo.noteFirstSample();
        enableSampleClockInterrupt(status);
    }
    if (samplesSeen <= options.initialSamples) ++samplesSeen;

    i32 waiting = 0;
    sampleClock.reset();
    const bool hasCome = !aborted && sampleClock.wait(waitTimeout, waiting); // an earlier abort was reset too
    if (aborted) return kSource.report(status, -224608, 129);
    if (!hasCome) return kSource.report(status, -200474, 135);

    const u32 startOfPass = options.sampleMode == kAOFinite ? ~0u : options.firstPassSamples - 1;
    const u32 left = readPassSamplesLeft(status);
    const u32 leftBefore = left == startOfPass ? 0 : left + 1;
    const bool isLate = samplesSeen > options.initialSamples && lastCount != leftBefore;
    lastCount = left; // the next wait follows this clock, however late it was
    if (isLate) reportLate(status);
}

void tBaseAOTimingControllerPrimitive::_waitForNextSampleClockPolled(tStatus2& status)
{
    if (status.code < 0) return;
    const bool isLate = samplesSeen >= options.initialSamples && isSampleClockSeen(status);
    if (samplesSeen < options.initialSamples && samplesSeen++ == 0) fifo.noteFirstSample();
    acknowledgeSampleClock(status); // a late one is told once
    if (isLate) reportLate(status);
    if (status.code < 0) return;

    tWaitTimeout timeout;
    timeout.set(waitTimeout, kMilliseconds, &status.code);
    timeout.start(&status.code);
    bool hasCome = false, hasExpired = false;
    while (!hasCome && !hasExpired && !aborted) {
        hasCome = isSampleClockSeen(status);
        hasExpired = timeout.hasExpired(&status.code);
    }
    acknowledgeSampleClock(status);
    if (aborted) return kSource.report(status, -224608, 213);
    if (!hasCome) kSource.report(status, -200474, 219);
}

void tBaseAOTimingControllerPrimitive::reportLate(tStatus2& status) const
{
    reportCode(&status.code, options.lateIsWarning ? 209802 : -209802);
}
}
