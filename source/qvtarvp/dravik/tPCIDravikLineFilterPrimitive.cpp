#include "source/qvtarvp/dravik/tPCIDravikLineFilterPrimitive.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

void tPCIDravikLineFilterPrimitive::setLineFilter(u32 line, u32 setting, u32 kind, tStatus2& status)
{
    if (status.code < 0 || kind > kFilteredKLAV) return;
    const std::span<u32> settings =
        kind == kFilteredPFI ? std::span<u32>(pfiFilterSettings) : std::span<u32>(klavFilterSettings);
    if (line >= settings.size()) return reportCode(&status.code, -50150);
    settings[line] = setting;
}

// By number, so that the register map refuses a setting that is none.
void tPCIDravikLineFilterPrimitive::program(tStatus2& status)
{
    tRegisterScope lock(chip, {kPFILock}, status);
    for (u32 line = 0; line < lines.pfiLineCount; ++line)
        chip.writeFieldById(getFieldID(pfiFilter.id, 1 + line), pfiFilterSettings[line], status);
    for (u32 line = 0; line < lines.klavLineCount; ++line)
        chip.writeFieldById(getFieldID(klavFilter.id, 1 + line), klavFilterSettings[line], status);
    chip.flushPostedWrites(status);
}
}
