// Lets PFI lines show their levels of pfiOutput once they are outputs. Under kPFILock.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

#include <span>

namespace nQVUJP100 {
// `flushed` are the registers that go out: those of all lines, or of a board's few.
inline void routeStaticOutputs(
    nQVUJRLP100::nDravik::tDravik& chip, u32 lines, tStatus2& status, bool force = false,
    std::span<const nQVUJRLP100::nDravik::tPFISources> flushed = nQVUJRLP100::nDravik::pfiSources)
{
    constexpr u32 kStaticOutput = 16;
    for (u32 line = 0; line < 16; ++line)
        if (lines >> line & 1) chip.set(nQVUJRLP100::nDravik::pfiSource(line), kStaticOutput, status);
    for (const tRegister& sources : flushed) chip.flush(sources, status, force);
}
}
