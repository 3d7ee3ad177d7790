// The FIFO that clocked digital samples pass on their way from the lines.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDIO_FIFOPrimitive.h"

namespace nQVUJP100 {
class tBaseCDI_FIFOPrimitive final : public tBaseCDIO_FIFOPrimitive {
public:
    tBaseCDI_FIFOPrimitive(const tCorrelatedDigitalCaps& caps, tDravikBus& bus)
        : tBaseCDIO_FIFOPrimitive(kInput, caps, bus)
    {
    }

    // Whole samples, lowest byte first. Answers the bytes that were read; an empty FIFO gives zeros.
    u32 read(void* samples, u32 byteCount, tStatus2& status);

    bool isBit17Set(tStatus2& status); // of its status; nothing here depends on it
};
}
