#include "source/qvtarvp/cdio/tCDIOInterruptTransferPrimitive.h"

namespace nQVUJP100 {
void tCDIOInterruptTransferPrimitive::checkReady(tStatus2& status) const
{
    const bool hasCount = settings.mode != kCDIOFinite || settings.totalSamples > 0;
    const bool isConfigured = settings.mode != kCDIONotConfigured && settings.chunkLimit > 0 &&
                              settings.transferUnit > 0 && hasCount;
    if (!partner || !isConfigured) reportCode(&status.code, -50004);
}
}
