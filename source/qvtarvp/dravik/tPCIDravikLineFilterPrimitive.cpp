/*
 * Collects filter settings in two arrays, one for each kind of line, and brings them to the chip
 * in one pass. setLineFilter changes memory alone; nothing reaches the chip until program walks
 * both arrays under the PFI lock and hands each entry to programLine, which may replace the entry
 * with what the chip holds.
 */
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

void tPCIDravikLineFilterPrimitive::program(tStatus2& status)
{
    if (status.code < 0) return;
    tRegisterScope lock(chip, {kPFILock}, status);
    if (status.code < 0) return;
    for (u32 line = 0; line < lines.pfiLineCount; ++line)
        programLine(getFieldID(pfiFilter.id, 1 + line), pfiFilterSettings[line], status);
    for (u32 line = 0; line < lines.klavLineCount; ++line)
        programLine(getFieldID(klavFilter.id, 1 + line), klavFilterSettings[line], status);
    chip.flushPostedWrites(status);
}

// By number, so that the register map refuses a setting that is none. It is the fault of one task: the next
// one finds what the chip holds.
void tPCIDravikLineFilterPrimitive::programLine(u32 filter, u32& setting, tStatus2& status)
{
    constexpr i32 kRefused = -50005;
    merged(status, [&](tStatus2& scratch) {
        chip.writeFieldById(filter, setting, scratch);
        // setting refers to the array entry itself, so the refused value is gone before the next
        // program. Other errors leave the entry as it is.
        if (scratch.code == kRefused)
            setting = dropped([&](tStatus2& reading) { return chip.getFieldById(filter, reading); });
    });
}
}
