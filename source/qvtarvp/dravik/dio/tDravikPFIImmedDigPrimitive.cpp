/*
 * Serves the 16 PFI lines as static lines, split over two output registers and two direction
 * fields of eight lines each. A call writes only the halves that its mask touches. Levels come
 * from outputValue, but directions are read back from the chip object, since routes of other users
 * change them too.
 */
#include "source/qvtarvp/dravik/dio/tDravikPFIImmedDigPrimitive.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/dio/routeStaticOutputs.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

// Two ports of eight lines, one write each.
constexpr u32 kLowLines = 0xFF, kHighLines = 0xFF00;

u32 tDravikPFIImmedDigPrimitive::read(u32 lines, u32* value, tStatus2& status)
{
    *value = 0;
    tSyncScope reading(locks.reading, status);
    return reading && readLatchable(lines, value, status);
}

u32 tDravikPFIImmedDigPrimitive::readLatchable(u32 lines, u32* value, tStatus2& status)
{
    *value = 0;
    if (status.code < 0) return 0;
    *value = chip.refresh(pfiInput, status) & lines & kAllLines;
    return 1;
}

u32 tDravikPFIImmedDigPrimitive::write(u32 lines, u32 value, tStatus2& status)
{
    tSyncScope writing(locks.writing, status);
    if (!writing) return 0;
    outputValue = (outputValue & ~lines) | (value & lines);
    if (lines & kLowLines) chip.write(pfiOutput.lines0to7, outputValue, status);
    if (lines & kHighLines) chip.write(pfiOutput.lines8to15, outputValue >> 8, status);
    chip.flushPostedWrites(status);
    return 1;
}

void tDravikPFIImmedDigPrimitive::configureLines(u32 lines, u32 mode, tStatus2& status)
{
    if (status.code < 0) return;
    if (mode > 1) return reportCode(&status.code, -50150);
    tSyncScope writing(locks.writing, status);
    tSyncScope reading(locks.reading, status);
    if (!reading) return;

    // Held from reading the directions to writing them back; a direction that a chassis route
    // changes in between would otherwise be lost.
    tRegisterScope lock(chip, {kPFILock}, status);
    const u32 current = chip.get(pfiDirection);
    const u32 directions = mode == 1 ? current | lines : current & ~lines;
    // The lines get the static output as their source before they drive, so no pin shows another
    // signal in between.
    if (mode == 1) routeStaticOutputs(chip, lines, status);
    if (lines & kLowLines) chip.write(pfiDirection.bits(0, 7), directions, status);
    if (lines & kHighLines) chip.write(pfiDirection.bits(8, 15), directions >> 8, status);
    chip.flushPostedWrites(status);
}

void tDravikPFIImmedDigPrimitive::initializeLines(std::span<const tPowerupState> states, tStatus2& status)
{
    if (status.code < 0) return;
    u32 inputs = 0, levels = 0;
    for (u32 group = 0; group < 2; ++group) {
        const bool isGiven = group < states.size();
        inputs |= (isGiven ? states[group].tristateMask & 0xFF : 0xFF) << 8 * group;
        levels |= (isGiven ? states[group].outputValues & 0xFF : 0) << 8 * group;
    }

    // Inputs keep the level they have now, so a later switch to output does not make them jump.
    outputValue = (chip.refresh(pfiInput, status) & inputs) | (levels & ~inputs);
    chip.write(pfiOutput, outputValue, status, kForce);
    routeStaticOutputs(chip, ~inputs, status, kForce);
    chip.write(pfiDirection, ~inputs & kAllLines, status, kForce);
    chip.flushPostedWrites(status);
}
}
