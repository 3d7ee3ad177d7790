// The lines of port 0, one by one inputs, outputs or lines of clocked digital.
#pragma once

#include "source/qvtarvp/dravik/dio/iImmedDigPrimitive.h"
#include "source/qvtarvp/dravik/dio/tLineLocks.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tDravikImmedDigPrimitive final : public iImmedDigPrimitive {
public:
    tDravikImmedDigPrimitive(nQVUJRLP100::nDravik::tDravik& chip, tStatus2& status)
        : chip(chip), locks(status)
    {
    }

    u32 read(u32 lines, u32* value, tStatus2& status) override;
    u32 write(u32 lines, u32 value, tStatus2& status) override;
    // The clocked modes take exactly these lines: others that had the mode leave it.
    void configureLines(u32 lines, u32 mode, tStatus2& status) override;
    u32 readLatchable(u32 lines, u32* value, tStatus2& status) override;
    void initializeLines(std::span<const tPowerupState> states, tStatus2& status) override;

private:
    bool isConfigured(u32 lines, u32 mode) const;
    void keepLevels(u32 released, tStatus2& status);
    void writeDirections(tStatus2& status);

    nQVUJRLP100::nDravik::tDravik& chip;
    tLineLocks locks;
    u32 outputLines = 0; // clocked ones too; the others are inputs
    u32 clockedInputs = 0, clockedOutputs = 0;
    u32 outputValue = 0;
};
}
