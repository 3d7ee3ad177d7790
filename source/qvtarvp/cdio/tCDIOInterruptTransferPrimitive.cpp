#include "source/qvtarvp/cdio/tCDIOInterruptTransferPrimitive.h"

namespace nQVUJP100 {
bool tCDIOInterruptTransferPrimitive::isConfigured() const
{
    const bool hasCount = settings.mode != kCDIOFinite || settings.totalSamples > 0;
    return settings.mode != kCDIONotConfigured && settings.chunkLimit > 0 && settings.transferUnit > 0 &&
           hasCount;
}

void tCDIOInterruptTransferPrimitive::checkReady(tStatus2& status) const
{
    if (!partner || !isConfigured()) reportCode(&status.code, -50004);
}
}
