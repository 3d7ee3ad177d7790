/*
 * Gives out the version range of this module and tests whether a caller's range fits it.
 * compareVersion leaves an earlier error alone; otherwise it merges the verdict of checkRange into
 * the status and, when the result is negative, lets traceMismatch write both ranges to the trace.
 */
#include "objects/codegen/qvujr/version.h"

#include "platform/qvkwalp/statusCode.h"
#include "platform/qvkwalp/tTrace.h"

namespace {
i32 checkRange(const tSSVersion& upper, const tSSVersion& lower)
{
    // The order of the bounds is tested first, because a reversed range that lies inside the
    // installed one would pass both tests below.
    if (upper < lower) return -50000;
    if (upper < kOldestCompatibleVersion) return -50253;
    // The ranges only have to overlap: a caller whose upper bound is above kCurrentVersion still
    // passes when its lower bound is not.
    if (kCurrentVersion < lower) return -50252;
    return 0;
}

void traceMismatch(const tSSVersion& upper, const tSSVersion& lower, i32 status, const char* component)
{
    constexpr const char* kModule = "qvujrp";
    constexpr const char* kFile = "objects/codegen/qvujr/version";
    constexpr const char* kKind = "warning";
    // Tells the two cases apart in the trace: 117 with a component name, 105 without.
    const u32 line = component ? 117 : 105;
    if (!nQVKWAL100::evalCheck(kKind, kModule, 0, line, kFile)) return;
    nQVKWAL100::notificationAction(kKind, kModule, 0, line, kFile, "CHECK(vunStatusIsNonfatal(status))");
    nQVKWAL100::continuationAction(kKind, kModule, 0, line, kFile);

    char upperText[16], lowerText[16], currentText[16], oldestText[16];
    upper.toString(upperText);
    lower.toString(lowerText);
    kCurrentVersion.toString(currentText);
    kOldestCompatibleVersion.toString(oldestText);

    nQVKWAL100::tTrace& trace = *nQVKWAL100::tTrace::getInstance();
    trace.putPrefix(kModule, 0, line, kFile, 105, 0);
    trace.putf("version check failed with status = %d. ", status);
    if (component)
        trace.putf("Component '%s'", component);
    else
        trace.putf("The calling component");
    trace.putf(" desires the range %s - %s however the installed range is %s - %s", lowerText, upperText,
               oldestText, currentText);
    trace.endl();
}
}

tSSVersion getCurrentVersion(i32&)
{
    return kCurrentVersion;
}

tSSVersion getOldestCompatibleVersion(i32&)
{
    return kOldestCompatibleVersion;
}

void compareVersion(const tSSVersion& upper, const tSSVersion& lower, i32& status, const char* component)
{
    if (status < 0) return;
    status = mergeStatusCode(status, checkRange(upper, lower));
    if (status < 0) traceMismatch(upper, lower, status, component);
}
