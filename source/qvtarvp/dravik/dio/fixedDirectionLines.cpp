/*
 * Reads and writes digital lines whose direction is fixed: six inputs, and four outputs that sit
 * on PFI6 to PFI9. An output is not driven before it has a value. configureLines() therefore
 * leaves lines without one waiting, and the first write() to them sets the value and then drives
 * them. initializeLines() sets the starting point for this from the power-up states.
 */
#include "source/qvtarvp/dravik/dio/fixedDirectionLines.h"

#include "includes/qvhavr/tSyncScope.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/dio/routeStaticOutputs.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr u32 kInputs = 0x3F;
constexpr u32 kOutputs = 0xF, kFirstOutput = 6; // on PFI6
constexpr std::span kOutputSources = std::span(pfiSources).subspan(2, 2);
}

u32 tDravikFixedInputImmedDigPrimitive::readLatchable(u32 lines, u32* value, tStatus2& status)
{
    if (status.code < 0) return 0;
    *value = chip.refresh(pfiInput, status) & lines & kInputs;
    return 1;
}

tDravikFixedOutputImmedDigPrimitive::tDravikFixedOutputImmedDigPrimitive(tDravik& chip, tStatus2& status)
    : chip(chip)
{
    if (status.code >= 0) lock = syncOpen({}, &status.code);
}

tDravikFixedOutputImmedDigPrimitive::~tDravikFixedOutputImmedDigPrimitive()
{
    syncClose(lock, nullptr);
}

// Gives back the value last set, from memory and not from the pins.
u32 tDravikFixedOutputImmedDigPrimitive::readLatchable(u32 lines, u32* value, tStatus2& status)
{
    if (status.code < 0) return 0;
    *value = outputValue & lines;
    return 1;
}

u32 tDravikFixedOutputImmedDigPrimitive::write(u32 lines, u32 value, tStatus2& status)
{
    tSyncScope scope(lock, status);
    if (!scope) return 0;
    outputValue = (outputValue & ~lines) | (value & lines & kOutputs);
    chip.write(pfiOutput, outputValue << kFirstOutput, status);
    chip.flushPostedWrites(status);
    if (const u32 first = waitingLines & lines) driveLines(first, status);
    // After a failure the lines go on waiting, and the next write tries to drive them again.
    if (status.code < 0) return 0;
    waitingLines &= ~lines;
    linesWithoutValue &= ~lines;
    return 1;
}

void tDravikFixedOutputImmedDigPrimitive::configureLines(u32 lines, u32 mode, tStatus2& status)
{
    tSyncScope scope(lock, status);
    // Any other mode is ignored without an error.
    if (!scope || mode != kOutput) return;
    waitingLines |= lines & linesWithoutValue;
    if (const u32 ready = lines & kOutputs & ~linesWithoutValue) driveLines(ready, status);
}

void tDravikFixedOutputImmedDigPrimitive::driveLines(u32 lines, tStatus2& status)
{
    tRegisterScope registers(chip, {kPFILock, kStaticAILock}, status);
    routeStaticOutputs(chip, lines << kFirstOutput, status, false, kOutputSources);
    chip.write(staticAIControl[7], 1, status);
    chip.flushPostedWrites(status);
}

void tDravikFixedOutputImmedDigPrimitive::initializeLines(std::span<const tPowerupState> states,
                                                          tStatus2& status)
{
    if (status.code < 0) return;
    const u32 driven = states.empty() ? 0 : ~states[0].tristateMask & kOutputs;
    outputValue = states.empty() ? 0 : states[0].outputValues & driven;
    linesWithoutValue = driven ? 0 : kOutputs;
    waitingLines = 0;

    constexpr u32 kPFILines = kOutputs << kFirstOutput;
    chip.write(pfiOutput, outputValue << kFirstOutput, status, kForce);
    routeStaticOutputs(chip, kPFILines, status, kForce, kOutputSources);
    // Keeps the direction of the other PFI lines.
    chip.write(pfiDirection, chip.get(pfiDirection) | kPFILines, status);
    chip.write(staticAIControl[7], driven != 0, status, kForce);
    chip.flushPostedWrites(status);
}
}
