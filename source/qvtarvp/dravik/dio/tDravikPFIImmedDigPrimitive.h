// The 16 PFI lines as static inputs and outputs.
#pragma once

#include "source/qvtarvp/dravik/dio/iImmedDigPrimitive.h"
#include "source/qvtarvp/dravik/dio/tLineLocks.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tDravikPFIImmedDigPrimitive final : public iImmedDigPrimitive {
public:
    tDravikPFIImmedDigPrimitive(nQVUJRLP100::nDravik::tDravik& chip, tStatus2& status)
        : chip(chip), locks(status)
    {
    }

    u32 read(u32 lines, u32* value, tStatus2& status) override;
    u32 write(u32 lines, u32 value, tStatus2& status) override;
    // Any other mode reports -50150 and changes nothing.
    void configureLines(u32 lines, u32 mode, tStatus2& status) override; // 0 inputs, 1 outputs
    // Takes no lock, unlike read(), which holds the reading lock around it.
    u32 readLatchable(u32 lines, u32* value, tStatus2& status) override;
    void initializeLines(std::span<const tPowerupState> states, tStatus2& status) override; // two groups

private:
    static constexpr u32 kAllLines = 0xFFFF;

    nQVUJRLP100::nDravik::tDravik& chip;
    tLineLocks locks;
    // Levels for all 16 lines, so that a write to some keeps the others. Lines that start as
    // inputs hold the level read at initialization.
    u32 outputValue = 0;
};
}
