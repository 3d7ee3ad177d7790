// Writes static levels to lines that belong to clocked digital output: as one sample through its FIFO.
#pragma once

#include "source/qvtarvp/dravik/iImmedDigWriteRedirector.h"

namespace nQVUJP100 {
class tBaseCDO_FIFOPrimitive;

class tDravikImmedDigWriteRedirector final : public iImmedDigWriteRedirector {
public:
    explicit tDravikImmedDigWriteRedirector(tBaseCDO_FIFOPrimitive& fifo) : fifo(fifo) {}

    // Without a target: -50004. A write answers the bytes of the sample.
    u32 read(u32 lines, u32* value, tStatus2& status) override;
    u32 write(u32 lines, u32 value, tStatus2& status) override;
    void configureLines(u32 lines, u32 mode, tStatus2& status) override;
    void setTarget(nQVFIP100::iImmedDigPrim* newTarget) override { target = newTarget; }

private:
    bool hasTarget(tStatus2& status) const;

    nQVFIP100::iImmedDigPrim* target = nullptr;
    tBaseCDO_FIFOPrimitive& fifo;
};
}
