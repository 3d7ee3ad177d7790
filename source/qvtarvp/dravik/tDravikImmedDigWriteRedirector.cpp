/*
 * Reads and configures lines through a borrowed target, but writes them as one sample through the
 * output FIFO. Each of these calls goes ahead only with a target and a status without an error.
 */
#include "source/qvtarvp/dravik/tDravikImmedDigWriteRedirector.h"

#include "source/qvtarvp/cdio/tBaseCDO_FIFOPrimitive.h"

namespace nQVUJP100 {
constexpr u32 kAllLines = 0xFFFFFFFF;

bool tDravikImmedDigWriteRedirector::hasTarget(tStatus2& status) const
{
    if (!target) reportCode(&status.code, -50004);
    return status.code >= 0;
}

u32 tDravikImmedDigWriteRedirector::read(u32 lines, u32* value, tStatus2& status)
{
    return hasTarget(status) ? target->read(lines, value, status) : 0;
}

// A sample sets all lines, so the others repeat their levels.
u32 tDravikImmedDigWriteRedirector::write(u32 lines, u32 value, tStatus2& status)
{
    if (!hasTarget(status)) return 0;
    u32 levels = 0;
    // Samples left in the FIFO would go out ahead of this one.
    fifo.clear(status);
    target->read(kAllLines, &levels, status);
    levels = (levels & ~lines) | (value & lines);
    const u32 written = fifo.writeOne(levels, status);
    fifo.updateNow(status);
    return written;
}

void tDravikImmedDigWriteRedirector::configureLines(u32 lines, u32 mode, tStatus2& status)
{
    if (hasTarget(status)) target->configureLines(lines, mode, status);
}
}
