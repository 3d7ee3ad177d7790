/*
 * Samples port 0 into one FIFO and drives it from another, each side at the edges of its own
 * clock. command() starts, stops and clears the sides, onEdge() moves one sample per matching
 * edge, and the status word with the interrupt derived from it reports fill levels and errors.
 */
#include "platform/board/parts.h"

using namespace nBoard;

constexpr u32 kHalfFull = 1024;

// The bits act in the order of the lines, not of their values: stop, clear, start. One word with
// 0x4, 0x20 and 0x8 thus leaves the input running with an empty FIFO, and where both are set,
// enabling an interrupt wins over disabling it.
void tCorrelated::command(u32 value)
{
    const auto has = [value](u32 command) { return (value & command) != 0; };
    const auto clear = [](tSide& side) {
        side.fifo.clear(); // errors too: after the end of a run ticks may have left one that nobody saw
        side.overrun = side.bufferError = false;
    };
    // clang-format off
    if (has(0x4))     input.runs = false;
    if (has(0x20))    clear(input);
    if (has(0x8))     input.runs = true;
    if (has(0x8000))  input.overrun = input.bufferError = false;
    if (has(0x2000))  input.dataInterrupt = false;
    if (has(0x1000))  input.dataInterrupt = true;
    if (has(0x200))   input.errorInterrupt = false;
    if (has(0x100))   input.errorInterrupt = true;

    if (has(0x1))     output.runs = false;
    if (has(0x10))    clear(output);
    if (has(0x2))     output.runs = true;
    if (has(0x4000))  output.overrun = output.bufferError = false;
    if (has(0x800))   output.dataInterrupt = false;
    if (has(0x400))   output.dataInterrupt = true;
    if (has(0x80))    output.errorInterrupt = false;
    if (has(0x40))    output.errorInterrupt = true;
    if (has(0x20000)) emptyInterrupt = false;
    if (has(0x10000)) emptyInterrupt = true;
    // Puts out one sample without a clock, even on a stopped side. The test for an empty FIFO
    // keeps this from raising a buffer error.
    if (has(0x80000) && !output.fifo.isEmpty()) drive();
    // clang-format on
}

u32 tCorrelated::readStatus() const
{
    const u32 waiting = input.fifo.getSize(), queued = output.fifo.getSize();
    const bool hasData = all.written.isSet(kCDIMode, 11) ? waiting >= kHalfFull : waiting > 0;
    const bool wantsData = all.written.isSet(kCDOMode, 11) ? queued < kHalfFull : !output.fifo.isFull();
    // Output takes the bits from 0, input those from 16: with both FIFOs empty and no errors this
    // reads 0x10005.
    return output.fifo.isEmpty() << 0 | output.fifo.isFull() << 1 | wantsData << 2 | output.overrun << 3 |
           output.bufferError << 4 | input.fifo.isEmpty() << 16 | hasData << 18 | input.overrun << 19 |
           input.bufferError << 20;
}

bool tCorrelated::isInterruptPending() const
{
    // The positions must match those in readStatus(). The interrupt lasts as long as an enabled
    // condition does.
    u32 enabled = 0; // status bits
    if (emptyInterrupt) enabled |= 1 << 0;
    if (output.dataInterrupt) enabled |= 1 << 2;
    if (output.errorInterrupt) enabled |= 1 << 3 | 1 << 4;
    if (input.dataInterrupt) enabled |= 1 << 18;
    if (input.errorInterrupt) enabled |= 1 << 19 | 1 << 20;
    return enabled && (readStatus() & enabled);
}

static tSource getClock(const tWrittenRegisters& written, u32 mode)
{
    return {written.get(mode, 0, 6), written.isSet(mode, 10)};
}

void tCorrelated::onEdge(u32 selector, bool rising)
{
    // Input goes first: on a shared clock it takes the lines as they were before drive() changes
    // them.
    if (input.runs && getClock(all.written, kCDIMode).isEdge(selector, rising)) sample();
    if (output.runs && getClock(all.written, kCDOMode).isEdge(selector, rising)) drive();
}

bool tCorrelated::listensTo(u32 selector) const
{
    return (input.runs && getClock(all.written, kCDIMode).code == selector) ||
           (output.runs && getClock(all.written, kCDOMode).code == selector);
}

void tCorrelated::sample()
{
    // A sample that finds the FIFO full is lost, but the run goes on.
    if (!input.fifo.push(all.digital.lines)) input.bufferError = true;
}

void tCorrelated::drive()
{
    if (output.fifo.isEmpty()) {
        output.bufferError = true;
        return;
    }
    drivenLines = output.fifo.pop();
    // The pop has just made room, so 1, 2, 3 becomes 2, 3, 1.
    if (all.written.isSet(kCDOMode, 8)) output.fifo.push(drivenLines); // repeats its content
    all.digital.updateLines();
    if (all.board.recordsOutputs) all.board.lineOutputs.push_back({nSimulation::now(), all.digital.lines});
}
