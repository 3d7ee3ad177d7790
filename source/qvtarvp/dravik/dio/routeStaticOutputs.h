// Lets PFI lines show their levels of pfiOutput once they are outputs. Under kPFILock.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

namespace nQVUJP100 {
inline void routeStaticOutputs(nQVUJRLP100::nDravik::tDravik& chip, u32 lines, tStatus2& status,
                               bool force = false)
{
    constexpr u32 kStaticOutput = 16;
    for (u32 line = 0; line < 16; ++line)
        if (lines >> line & 1) chip.set(nQVUJRLP100::nDravik::pfiSource(line), kStaticOutput, status);
    for (const tRegister& sources : nQVUJRLP100::nDravik::pfiSources) chip.flush(sources, status, force);
}
}
