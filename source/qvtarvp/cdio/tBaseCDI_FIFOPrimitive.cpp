/*
 * Reads samples from the input FIFO on the caller's thread, one register access per sample.
 */
#include "source/qvtarvp/cdio/tBaseCDI_FIFOPrimitive.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

#include <cstring>

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

u32 tBaseCDI_FIFOPrimitive::read(void* samples, u32 byteCount, tStatus2& status)
{
    const u32 width = getDeviceInfoValue();
    u32 stored = 0;
    // Steps by whole samples, so byteCount has to be a multiple of the width: 8 bytes at width 2
    // take four reads.
    for (; stored < byteCount && status.code >= 0; stored += width) {
        const u32 sample = chip.refresh(cdiFIFO, status);
        std::memcpy(static_cast<u8*>(samples) + stored, &sample, width);
    }
    return stored;
}

bool tBaseCDI_FIFOPrimitive::isBit17Set(tStatus2& status)
{
    return status.code >= 0 && chip.read(correlatedStatus.bit17, status);
}
}
