/*
 * Checks the settings given to configure and copies them at commit, so that a run works on values
 * that later calls of configure do not touch.
 */
#include "source/qvtarvp/cdio/tCDIOInterruptTransferPrimitive.h"

namespace nQVUJP100 {
bool tCDIOInterruptTransferPrimitive::isConfigured() const
{
    const bool hasCount = wanted.mode != kCDIOFinite || wanted.totalSamples > 0;
    return wanted.mode != kCDIONotConfigured && wanted.chunkLimit > 0 && wanted.transferUnit > 0 && hasCount;
}

void tCDIOInterruptTransferPrimitive::commitSettings(tStatus2& status)
{
    if (status.code < 0) return;
    // An armed run is left before its settings change.
    leaveRun(status);
    if (!partner || !isConfigured()) reportCode(&status.code, -50004);
    if (status.code >= 0) settings = wanted;
    reach(kCommitted, status);
}
}
