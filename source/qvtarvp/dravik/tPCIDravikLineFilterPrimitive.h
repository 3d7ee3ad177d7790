// The digital filters of the PFI lines and of the trigger bus (KLAV). Settings of all tasks gather here; each
// program brings them to the chip.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

#include <array>

struct tLineGroupCaps;

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
enum tFilteredLineKind : u32 { kFilteredPFI = 0, kFilteredKLAV = 1 };

class tPCIDravikLineFilterPrimitive {
public:
    // The lines are those that have filters.
    tPCIDravikLineFilterPrimitive(nQVUJRLP100::nDravik::tDravik& chip, const tLineGroupCaps& lines)
        : chip(chip), lines(lines)
    {
    }

    // Settings are 0 (off) to 3 (large). A line that does not exist is refused with -50150; other kinds of
    // lines have no filter, and nothing happens.
    void setLineFilter(u32 line, u32 setting, u32 kind, tStatus2& status);
    void program(tStatus2& status);

private:
    void programLine(u32 filter, u32& setting, tStatus2& status);

    nQVUJRLP100::nDravik::tDravik& chip;
    const tLineGroupCaps& lines;
    std::array<u32, 16> pfiFilterSettings = {};
    std::array<u32, 8> klavFilterSettings = {};
};
}
