#include "source/qvtarvp/dravik/dio/tDravikVORMImmedDigPrimitive.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

tDravikVORMImmedDigPrimitive::tDravikVORMImmedDigPrimitive(tDravik& chip) : chip(chip)
{
    // The constructor has no status to report to, so errors of these first writes are dropped.
    dropped([&](tStatus2& scratch) {
        chip.write(serialOutput, 1, scratch, kForce);
        chip.write(signalConditioning.line1, 0, scratch, kForce);
        chip.write(signalConditioning.line2, 0, scratch, kForce);
    });
}

u32 tDravikVORMImmedDigPrimitive::read(u32 lines, u32* value, tStatus2& status)
{
    *value = 0;
    if (status.code < 0) return 0;
    const u32 line4 = lines & 1 << 4 ? chip.read(serialInput.line4, status) : 0;
    const u32 levels =
        line4 << 4 | chip.get(signalConditioning.line2) << 2 | chip.get(signalConditioning.line1) << 1;
    *value = levels & lines;
    return 1;
}

u32 tDravikVORMImmedDigPrimitive::write(u32 lines, u32 value, tStatus2& status)
{
    if (status.code < 0) return 0;
    if (lines & 1) chip.write(serialOutput, value & 1, status);
    if (lines & 2) chip.write(signalConditioning.line1, value >> 1 & 1, status);
    if (lines & 4) chip.write(signalConditioning.line2, value >> 2 & 1, status);
    return 1;
}
}
