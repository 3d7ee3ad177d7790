/*
 * Works out the levels of port 0 and the PFI lines from directions, output registers and outside
 * levels, and turns changes into edges for the rest of the board. It also tells which selector
 * codes carry a signal out, and imitates a serial engine that echoes its byte.
 */
#include "platform/board/parts.h"

using namespace nBoard;

// Chooses bit by bit: mask 0011 with ones 0101 and zeros 1010 gives 1001.
static u32 select(u32 mask, u32 ones, u32 zeros)
{
    return (ones & mask) | (zeros & ~mask);
}

// A width of 1 byte gives the mask 0xFF and 0 gives none. Width 4 shifts by 32, which needs the
// 64-bit constant.
tDigital::tDigital(tBoardParts& all)
    : all(all), lineMask(all.model.fixedPorts ? 0 : static_cast<u32>((1ull << 8 * all.model.cdioWidth) - 1))
{
}

// Port 0

void tDigital::updateLines()
{
    const tWrittenRegisters& written = all.written;
    // Correlated output owns the lines set in kCDOLines, the static register the others; the
    // direction then decides whether either reaches the pin.
    const u32 driven = select(written.get(kCDOLines), all.correlated.drivenLines, written.get(kLineOutput));
    const u32 before = lines;
    lines = select(written.get(kLineDirection), driven, outsideLines) & lineMask;
    if (lines != before) detectChanges(before);
}

// Each change is a clock. A line that is not armed sets nothing: nobody would acknowledge it, and it would
// interrupt for ever.
void tDigital::detectChanges(u32 before)
{
    const u32 rising = lines & ~before & all.written.get(kRisingEdges);
    const u32 falling = before & ~lines & all.written.get(kFallingEdges);
    if (!(rising | falling)) return;
    const u32 changed = (rising | falling) & armedLines;
    // Must come before the new changes are merged, or each would count as missed. Missed means
    // that the line's earlier change is still flagged.
    missedLines |= changed & changedLines;
    changedLines |= changed;
    all.signals.pulseOwn(tSignals::kChange);
}

// PFI lines

static u32 getSelectorCode(u32 line)
{
    return line < 10 ? 1 + line : 11 + line;
}
static u32 getBackplaneSelectorCode(u32 line)
{
    return line < 7 ? 11 + line : 27;
}

u32 tDigital::getPFISource(u32 line) const
{
    return all.written.get(kPFISelect + 2 * (line / 3), 5 * (line % 3), 5);
}

void tDigital::updatePFI()
{
    constexpr u32 kStaticOutput = 16, kFixedOutputs = 0x3C0;
    const tWrittenRegisters& written = all.written;

    u32 direction = written.get(kPFIDirection);
    if (all.model.fixedPorts) direction &= written.get(kFixedPortEnable) ? kFixedOutputs : 0;
    u32 driven = 0;
    for (u32 line = 0; line < 16; ++line) {
        const u32 source = getPFISource(line);
        const bool level = source == kStaticOutput ? written.isSet(kPFIOutput, line)
                           : source == tSignals::kComparatorEvent
                               ? all.signals.getLevel(tSignals::kComparator)
                               : false; // the others only pulse
        driven |= static_cast<u32>(level) << line;
    }
    const u32 before = pfi;
    // All lines take their new level before the first edge goes out, so listeners see a consistent
    // port.
    pfi = select(direction, driven, outsidePFI) & 0xFFFF;
    for (u32 line = 0; line < 16; ++line) {
        if ((pfi ^ before) >> line & 1) all.signals.setLevel(getSelectorCode(line), pfi >> line & 1);
    }
}

// What leaves the board over a line can be selected from this line, too.
u32 tDigital::getCarriers(u32 signal) const
{
    u32 carriers = 0;
    const tWrittenRegisters& written = all.written;
    for (u32 line = 0; line < 16; ++line)
        if (written.isSet(kPFIDirection, line) && getPFISource(line) == signal)
            carriers |= 1u << getSelectorCode(line);
    for (u32 line = 0; line < 8; ++line)
        if (written.isSet(kKLAVDirection, 8 + line) &&
            written.get(line < 4 ? kKLAVSelectA : kKLAVSelectB, 4 * (line % 4), 4) == signal)
            carriers |= 1u << getBackplaneSelectorCode(line);
    return carriers;
}

// The byte engine of the signal conditioning

void tDigital::startSerial(u32 control)
{
    constexpr u32 kOnAndStart = 0xC0;
    if ((control & kOnAndStart) != kOnAndStart) return;
    serialEcho = static_cast<u8>(all.written.get(kSerialData));
    // Busy is counted in reads, not in time, so a polling loop ends even while simulated time
    // stands still.
    serialBusyReads = 3;
}

u32 tDigital::readSerialBusy()
{
    if (serialBusyReads == 0) return 0;
    --serialBusyReads;
    return 1;
}
