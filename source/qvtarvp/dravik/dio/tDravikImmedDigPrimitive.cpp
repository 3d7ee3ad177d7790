/*
 * Reads, writes and configures the lines of port 0 from masks kept in memory: which lines drive,
 * which are clocked, and the last output value. Reads and writes take one lock each, and a change
 * of configuration takes both. The masks change first and are then written whole to the registers,
 * so they have to match the chip at all times; initializeLines() brings the two together and must
 * come first.
 */
#include "source/qvtarvp/dravik/dio/tDravikImmedDigPrimitive.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

u32 tDravikImmedDigPrimitive::read(u32 lines, u32* value, tStatus2& status)
{
    *value = 0;
    tSyncScope reading(locks.reading, status);
    return reading && readLatchable(lines, value, status);
}

u32 tDravikImmedDigPrimitive::readLatchable(u32 lines, u32* value, tStatus2& status)
{
    *value = 0;
    if (status.code < 0) return 0;
    *value = chip.refresh(portInput, status) & lines;
    return 1;
}

u32 tDravikImmedDigPrimitive::write(u32 lines, u32 value, tStatus2& status)
{
    tSyncScope writing(locks.writing, status);
    if (!writing) return 0;
    outputValue = (outputValue & ~lines) | (value & lines);
    chip.write(portOutput, outputValue, status);
    chip.flushPostedWrites(status);
    return 1;
}

void tDravikImmedDigPrimitive::configureLines(u32 lines, u32 mode, tStatus2& status)
{
    if (status.code < 0 || isConfigured(lines, mode)) return;
    // Writing before reading, the order that tLineLocks sets; two callers with opposite orders
    // could block each other.
    tSyncScope writing(locks.writing, status);
    tSyncScope reading(locks.reading, status);
    if (!reading) return;

    const bool drives = mode == kOutput || mode == kClockedOutput;
    if (mode == kClockedOutput) keepLevels(clockedOutputs & ~lines, status);
    outputLines = drives ? outputLines | lines : outputLines & ~lines;
    clockedInputs = mode == kClockedInput ? lines : clockedInputs & ~lines;
    clockedOutputs = mode == kClockedOutput ? lines : clockedOutputs & ~lines;

    // Lines stop driving before they change their mode, and drive only after.
    if (!drives) writeDirections(status);
    chip.write(cdoLines, clockedOutputs, status);
    chip.write(cdiLines, clockedInputs, status);
    if (drives) writeDirections(status);
    chip.flushPostedWrites(status);
}

bool tDravikImmedDigPrimitive::isConfigured(u32 lines, u32 mode) const
{
    switch (mode) {
    case kInput: return !(lines & (outputLines | clockedInputs));
    case kOutput: return !(lines & (~outputLines | clockedOutputs));
    case kClockedInput: return lines == clockedInputs;
    case kClockedOutput: return lines == clockedOutputs;
    default: return true; // no such mode
    }
}

// Lines that leave clocked output go on as static ones, at the level that they have.
void tDravikImmedDigPrimitive::keepLevels(u32 released, tStatus2& status)
{
    if (!released) return;
    outputValue = (outputValue & ~released) | (chip.refresh(portInput, status) & released);
    chip.write(portOutput, outputValue, status);
    chip.flushPostedWrites(status);
}

// Routes change single directions too.
void tDravikImmedDigPrimitive::writeDirections(tStatus2& status)
{
    tRegisterScope lock(chip, {kPortLock}, status);
    chip.write(portDirection, outputLines, status);
}

void tDravikImmedDigPrimitive::initializeLines(std::span<const tPowerupState> states, tStatus2& status)
{
    constexpr tPowerupState kAllInputs{1, ~u32{0}, 0};
    if (status.code < 0) return;
    const auto& [present, inputs, levels] = states.empty() ? kAllInputs : states[0];

    // Inputs take their present level over, so that a later switch to output does not change it.
    outputValue = (chip.refresh(portInput, status) & inputs) | (levels & ~inputs);
    outputLines = ~inputs;
    clockedInputs = clockedOutputs = 0;
    // Levels go out before directions, so a line that becomes an output drives its intended level
    // from the start.
    chip.write(portOutput, outputValue, status, kForce);
    chip.write(cdoLines, 0, status, kForce);
    chip.write(cdiLines, 0, status, kForce);
    chip.write(portDirection, outputLines, status, kForce);
    chip.flushPostedWrites(status);
}
}
