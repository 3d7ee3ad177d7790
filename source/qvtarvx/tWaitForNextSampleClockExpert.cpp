/*
 * Waits for the next sample clock through a supervisor whose address it fetches with a control
 * call on the first wait. Later waits with the same timeout call the supervisor directly, and a
 * changed timeout goes through another control call that also waits.
 */
#include "source/qvtarvx/tWaitForNextSampleClockExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvpirk/convertTimeout.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvr/iWaitForNextSampleClockSupervisor.h"

namespace nQVUJX100 {
constexpr tErrorSource kSource{"source/qvtarvx/tWaitForNextSampleClockExpert"};

using enum nQVUJR100::iWaitForNextSampleClockSupervisor::tWaitCode;

// The waits report a late caller as an error or as a warning.
static bool isLateStatus(i32 code)
{
    constexpr u32 kLateBits = 209792;
    // A warning of 209800 and an error of -209800 both match, since 209800 contains all bits of
    // the mask. The unsigned negation is defined even for the lowest i32.
    const u32 warning = static_cast<u32>(code), error = 0u - warning;
    return (warning & kLateBits) == kLateBits || (error & kLateBits) == kLateBits;
}

void tWaitForNextSampleClockExpert::setRuntimeHandle(u32 newHandle)
{
    // The supervisor and timeout belong to the old handle, so the next wait must fetch them anew.
    handle = newHandle;
    supervisor = nullptr;
    lastTimeout = kNoTimeout;
}

void tWaitForNextSampleClockExpert::waitForNextSampleClock(double timeout, u32& late, tStatus2& status)
{
    if (status.code >= 0 && !task) kSource.report(status, -50004, 144);
    if (status.code >= 0 && !supervisor) open(timeout, status);
    // On this path the caller's late value stays untouched.
    if (status.code < 0) return;
    // After a first open the timeouts are equal, so that wait takes the direct call.
    if (timeout != lastTimeout)
        sendTimeout(kSetTimeoutAndWait, timeout, nullptr, status);
    else
        supervisor->waitForNextSampleClock(status);
    late = isLateStatus(status.code);
}

void tWaitForNextSampleClockExpert::open(double timeout, tStatus2& status)
{
    constexpr i32 kNotDeployed = -88700;
    u64 address = 0;
    nQVDOSK100::tFixedSizeControlParameterBlock answer(&address, sizeof address);
    sendTimeout(kGetWaitInterface, timeout, &answer, status);
    if (status.code == kNotDeployed) {
        status.clear();
        kSource.report(status, -200475, 136);
    }
    if (status.code < 0) return;
    supervisor = reinterpret_cast<nQVUJR100::iWaitForNextSampleClockSupervisor*>(answer.readU64(status));
    if (!supervisor) kSource.report(status, -50004, 144);
}

void tWaitForNextSampleClockExpert::sendTimeout(u32 code, double timeout, iControlParameterBlock* answer,
                                                tStatus2& status)
{
    u32 buffer = 0;
    nQVDOSK100::tFixedSizeControlParameterBlock in(&buffer, sizeof buffer);
    in.writeU32(convertTimeout(timeout, status), status);
    if (status.code < 0) return;
    task->control({handle, code}, &in, answer, status);
    // Remembered only on success; after a failure the next wait sends the timeout again.
    if (status.code >= 0) lastTimeout = timeout;
}
}
