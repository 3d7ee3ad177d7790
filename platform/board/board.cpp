/*
 * Connects the parts of the simulated board to its bus and to the tests. A bus access passes the
 * overrides, then the bridge or the EEPROM where these apply, and finally reaches the register
 * switch in tBoardParts, which forwards it to the part concerned. Writes are remembered in written
 * before a part acts, because the parts fetch their settings from there. The test hooks set
 * outside signals, inject events and look up results. The end of the code holds the ring buffer
 * and the counter that the parts share.
 */
#include "platform/board/parts.h"

#include <cstdlib>

using namespace nBoard;

// Decoding: every register that does more than remember what was written.

u32 tBoardParts::read(u32 reg)
{
    // Reading can change the board: FIFO registers hand over a sample, and the last-scan bit
    // alternates. Registers not listed here read as 0, whatever was written to them.
    switch (reg) {
    case kStatusA: return interrupts.readA();
    case kStatusB: return interrupts.readB();
    case kStatusC: return interrupts.isPendingC();
    case kJointStatus1: return ai.readLastScanBit() << 15;
    case kJointStatus2: return board.faults.aoEngineBusy << 5;
    case kCounter0Status: return interrupts.counterB[0] << 15;
    case kCounter1Status: return interrupts.counterB[1] << 15;
    // A 16-bit read also uses up one whole sample, of which it returns the lower half.
    case kAIFIFO16: return ai.readFIFO() & 0xFFFF;
    case kAIFIFO32: return ai.readFIFO();
    case kDACBusy: return board.faults.dacBusy ? 0xF : 0;
    case kAOFIFOErrors: return interrupts.aoFIFOErrors;
    case kAOUpdates: return ao.updates;
    case kAOPassesLeft: return ao.passesLeft;
    case kAOSamplesLeft: return ao.samplesLeft;
    case kAOStatus: return ao.usesOtherPeriod << 6;
    case kCDIData: return correlated.input.fifo.pop();
    case kCDIOStatus: return correlated.readStatus();
    case kLinePins: return digital.lines;
    case kPFIPins: return digital.pfi;
    case kSerialBusy: return digital.readSerialBusy();
    // Returns the byte set by a test if there is one, otherwise the echo.
    case kSerialInput: return digital.serialInput.value_or(digital.serialEcho);
    case kChangedLines: return digital.changedLines;
    case kMissedLines: return digital.missedLines;
    case kPLLStatus: return clocks.isPLLLocked();
    case kEEPROMBusy: return eeprom.readBusy();
    default: return 0;
    }
}

void tBoardParts::write(u32 reg, u32 value)
{
    // Has to come first: setPWM(), for one, reads the value just written from here.
    written[reg] = value;
    switch (reg) {
    case kReset:
        // Stops the engine and drops its pending events. The remembered settings and the FIFO
        // contents stay.
        if (value & 1) {
            ai.stop();
            interrupts.eventsA = 0;
        }
        if (value & 2) {
            ao.stop();
            interrupts.eventsB = 0;
        }
        return;

    case kAcknowledgeA: return interrupts.acknowledgeA(value);
    case kAcknowledgeB: return interrupts.acknowledgeB(value);
    case kEnableA: return interrupts.enableA(value);
    case kEnableB: return interrupts.enableB(value);
    // Writing a 1 clears that error bit; bits written as 0 keep theirs.
    case kAOFIFOErrorClear: interrupts.aoFIFOErrors &= ~value; return;

    case kAICommand: return ai.command(value);
    case kAITrigger: return ai.trigger(value);
    case kAIFIFOClear:
        if (value & 1) ai.clearFIFO();
        return;
    case kAIListEntry: return ai.addEntry(value);
    case kAIListClear:
        if (value & 1) ai.clearList();
        return;
    case kCalibrationSource: ai.calibrationEntry.gain = value >> 18 & 7; return;

    case kAOCommand: return ao.command(value);
    case kAOTrigger: return ao.trigger(value);
    case kAOMode2:
        // A run in progress keeps its period. The new choice is not lost, since
        // tAnalogOutput::stop() reads it from written.
        if (ao.state != ao.kRunning) ao.usesOtherPeriod = value >> 7 & 1;
        return;
    case kAOFIFOData: return ao.write(value);
    case kAOFIFOClear:
        if (value & 1) ao.clearFIFO();
        return;
    case kDACData:
    case kDACData + 4:
    case kDACData + 8:
    // Sets the converter directly, past the FIFO and the timing engine. The registers lie 4 apart,
    // so an offset of 8 is channel 2.
    case kDACData + 12: ao.codes[(reg - kDACData) / 4] = static_cast<u16>(value); return;
    case kPWMFine: return ao.setPWM(0);
    case kPWMFine + 2: return ao.setPWM(1);

    case kCDOData: correlated.output.fifo.push(value); return;
    case kCDIOCommand: return correlated.command(value);

    case kLineDirection:
    case kLineOutput:
    case kCDOLines: return digital.updateLines();
    case kPFIDirection:
    case kPFIOutput:
    case kPFISelect:
    case kPFISelect + 2:
    case kPFISelect + 4:
    case kPFISelect + 6:
    case kPFISelect + 8:
    case kPFISelect + 10:
    case kFixedPortEnable: return digital.updatePFI();
    case kSerialControl: return digital.startSerial(value);
    // Ones add lines and zeros change nothing; removing lines needs the register below.
    case kArmLines: digital.armedLines |= value; return;
    case kDisarmLines: digital.armedLines &= ~value; return;
    case kClearChanged: digital.changedLines = 0; return;
    case kClearMissed: digital.missedLines = 0; return;

    case kPLLEnable:
    case kPLLRun: return clocks.updatePLL();
    case kComparatorSource:
    case kComparatorMode: return clocks.updateComparator();

    case kAnalogDMA: return dma.moveIntoChain();
    }
}

// The bridge: three registers that read back, constants of the set-up, and the DMA channels.
constexpr u32 kChannelsAt = 0x500, kChannelSize = 0x100, kChannelCount = 16;

u32 tBoardParts::readBridge(u32 offset)
{
    switch (offset) {
    case 0xC0: return bridge[0];
    case 0xC4: return bridge[1];
    case 0xF4: return bridge[2];
    case 0x314: return 0xFED00000; // where the chip's window lies
    case 0x460: return 0x40103141;
    }
    // Offset 0x614 is channel 1, register 0x14. Below kChannelsAt the unsigned subtraction wraps,
    // so the result counts only together with the comparison in the next line.
    const u32 channel = (offset - kChannelsAt) / kChannelSize;
    return offset >= kChannelsAt && channel < kChannelCount ? dma.readBridge(channel, offset % kChannelSize)
                                                            : 0;
}

void tBoardParts::writeBridge(u32 offset, u32 value)
{
    switch (offset) {
    case 0xC0: bridge[0] = value; return;
    case 0xC4:
        bridge[1] = value;
        eeprom.bridgeSelects = (value & 0xFF) == 0x8A;
        return;
    case 0xF4: bridge[2] = value; return;
    }
    const u32 channel = (offset - kChannelsAt) / kChannelSize;
    if (offset >= kChannelsAt && channel < kChannelCount) {
        dma.writeBridge(channel, offset % kChannelSize, value);
    }
}

// The board as its bus sees it

static u32 cut(u32 value, u32 bits)
{
    // Shifting a 32-bit value by 32 is undefined in C++, so full width takes the other branch.
    return bits < 32 ? value & ((1u << bits) - 1) : value;
}

tSimulatedBoard::tSimulatedBoard(const tModel& model, std::shared_ptr<tEEPROMBytes> eeprom)
    : parts_(std::make_unique<tBoardParts>(*this, model, std::move(eeprom)))
{
}

// Defined here because unique_ptr needs the complete type tBoardParts to delete it.
tSimulatedBoard::~tSimulatedBoard() = default;

u32 tSimulatedBoard::read(tBusSpace space, u32 offset, u32 width)
{
    // Overrides go first, so an overridden register is not touched and, for example, no sample
    // leaves a FIFO. Space, offset and width all have to match: an override for 16 bits does not
    // answer a 32-bit read.
    for (const auto& each : parts_->overrides) {
        if (each.space == space && each.offset == offset && each.bits == width)
            return cut(each.answer(), width);
    }
    if (space == tBusSpace::bridge) return cut(parts_->readBridge(offset), width);
    if (space != tBusSpace::chip) return 0;
    // While the EEPROM is shown it takes the place of the chip's registers, for writes as well.
    if (parts_->eeprom.isShown()) return cut(parts_->eeprom.read(offset, width), width);
    return offset < kChipSize ? cut(parts_->read(chipRegister(offset, width)), width) : 0;
}

void tSimulatedBoard::write(tBusSpace space, u32 offset, u32 width, u32 value)
{
    value = cut(value, width);
    // Logged after the cut and before decoding, so the log also holds writes that have no effect.
    if (logsWrites) writes.push_back({nSimulation::now(), space, offset, width, value});

    if (space == tBusSpace::bridge) return parts_->writeBridge(offset, value);
    if (space == tBusSpace::configuration) {
        if (offset == 0x30) parts_->eeprom.accessEnabled = value != 0;
        return;
    }
    if (parts_->eeprom.isShown()) return parts_->eeprom.write(offset, width, value);
    if (offset >= kChipSize) return;
    parts_->write(chipRegister(offset, width), value);
    // Done after each write to the chip instead of picking out the registers that matter to this
    // output.
    parts_->clocks.updateFrequencyOutput();
}

bool tSimulatedBoard::isInterruptAsserted()
{
    return parts_->interrupts.isAsserted();
}

// Test hooks

std::optional<u32> tSimulatedBoard::lastWrite(u32 offset, tBusSpace space) const
{
    // Searches from the newest entry back. It finds only what was written while logsWrites was on,
    // and the width plays no part.
    for (auto write = writes.rbegin(); write != writes.rend(); ++write) {
        if (write->space == space && write->offset == offset) return write->value;
    }
    return {};
}

void tSimulatedBoard::overrideRead(u32 offset, u32 bits, std::function<u32()> answer, tBusSpace space)
{
    // Removing the old entry first leaves at most one for each space, offset and width. An empty
    // function therefore just takes the override away.
    std::erase_if(parts_->overrides, [&](const auto& each) {
        return each.space == space && each.offset == offset && each.bits == bits;
    });
    if (answer) parts_->overrides.push_back({space, offset, bits, std::move(answer)});
}

static tSimulatedBoard::tSignal constant(double level)
{
    return [level](u64) { return level; };
}

void tSimulatedBoard::setInput(u32 channel, tSignal volts)
{
    parts_->ai.inputs.at(channel) = std::move(volts);
}

void tSimulatedBoard::setInput(u32 channel, double volts)
{
    setInput(channel, constant(volts));
}

void tSimulatedBoard::setSense(tSignal volts)
{
    parts_->ai.sense = std::move(volts);
}

void tSimulatedBoard::setSense(double volts)
{
    setSense(constant(volts));
}

void tSimulatedBoard::setAPFI(u32 line, tSignal volts)
{
    parts_->clocks.apfi.at(line) = std::move(volts);
}

void tSimulatedBoard::setAPFI(u32 line, double volts)
{
    setAPFI(line, constant(volts));
}

void tSimulatedBoard::setTemperature(double celsius)
{
    parts_->ai.temperature = celsius;
}

void tSimulatedBoard::setLines(u32 mask, u32 levels)
{
    u32& outside = parts_->digital.outsideLines;
    // Only masked lines change: from 1100 with mask 0110 and levels 0010 comes 1010. The update
    // afterwards carries the change to the lines.
    outside = (outside & ~mask) | (levels & mask);
    parts_->digital.updateLines();
}

void tSimulatedBoard::setPFI(u32 mask, u32 levels)
{
    u32& outside = parts_->digital.outsidePFI;
    outside = (outside & ~mask) | (levels & mask);
    parts_->digital.updatePFI();
}

void tSimulatedBoard::setSerialInput(u8 byte)
{
    parts_->digital.serialInput = byte;
}

void tSimulatedBoard::pulse(u32 code)
{
    parts_->signals.pulse(code);
}

void tSimulatedBoard::clockSignal(u32 code, u64 period, u32 count)
{
    parts_->signals.clock(code, period, count);
}

void tSimulatedBoard::inject(tEvent event)
{
    tInterrupts& interrupts = parts_->interrupts;
    tCorrelated& correlated = parts_->correlated;
    switch (event) {
    case kAIOverflow: return interrupts.raiseA(tInterrupts::kOverflow);
    case kAIOverrun: return interrupts.raiseA(tInterrupts::kOverrun);
    case kAOFIFOError0:
    case kAOFIFOError1:
    case kAOFIFOError2:
    // Relies on the four error events being declared one after another in this order.
    case kAOFIFOError3: interrupts.aoFIFOErrors |= 1u << (event - kAOFIFOError0); return;
    case kCDIOverrun: correlated.input.overrun = true; return;
    case kCDIBufferError: correlated.input.bufferError = true; return;
    case kCDOOverrun: correlated.output.overrun = true; return;
    case kCDOBufferError: correlated.output.bufferError = true; return;
    // The A events of the two counters go to different groups: counter 0 to that of the analog
    // input, counter 1 to that of the output.
    case kCounter0A: return interrupts.raiseA(tInterrupts::kCounterA);
    case kCounter1A: return interrupts.raiseB(tInterrupts::kCounterA);
    case kCounter0B: interrupts.counterB[0] = true; return;
    case kCounter1B: interrupts.counterB[1] = true; return;
    }
}

double tSimulatedBoard::getOutput(u32 channel) const
{
    return parts_->ao.getOutput(channel);
}

u32 tSimulatedBoard::getLines() const
{
    return parts_->digital.lines;
}

u32 tSimulatedBoard::getPFI() const
{
    return parts_->digital.pfi;
}

// Shared mechanisms

bool tFIFO::push(u32 sample)
{
    if (isFull()) return false;
    const auto depth = static_cast<u32>(samples_.size());
    const u32 end = first_ + size_;
    // The storage is a ring. With a depth of 4, first_ 3 and size_ 2, the end is 5 and the sample
    // goes to index 1. One subtraction is enough, as the end stays below twice the depth.
    samples_[end < depth ? end : end - depth] = sample;
    ++size_;
    return true;
}

u32 tFIFO::pop()
{
    // Returns 0 for an empty FIFO, which a caller cannot tell from a sample of 0.
    if (isEmpty()) return 0;
    const u32 sample = samples_[first_];
    if (++first_ == samples_.size()) first_ = 0;
    --size_;
    return sample;
}

tTimebase nBoard::decodeTimebase(u32 code, bool inverted)
{
    switch (code) {
    case 0:
    case 28: return {50, {}};    // 20 MHz
    case 19: return {10000, {}}; // 100 kHz
    // Period 0 marks a timebase without a rate of its own: tCounter then counts edges of the
    // signal.
    default: return {0, {code, inverted}};
    }
}

void tCounter::start(const tTimebase& timebase, u64 time, u64 ticks)
{
    stop();
    timebase_ = timebase;
    if (timebase.period == 0 && ticks > 0) {
        edgesLeft_ = ticks;
        return;
    }
    // 200 ticks of the 20 MHz clock are due 200 * 50 = 10000 ns after the given time. Zero ticks
    // of an outside signal also end up here and are due at that time itself, since no edge could
    // count them down.
    due_ = time + ticks * timebase.period;
    alarm_.set(due_, [this] { elapse(); });
}

void tCounter::stop()
{
    alarm_.cancel();
    edgesLeft_ = 0;
}

void tCounter::countEdge(u32 signal, bool rising)
{
    // The order of the tests matters: the count goes down only for a matching edge of a counter
    // that is waiting.
    if (edgesLeft_ == 0 || !timebase_.signal.isEdge(signal, rising) || --edgesLeft_ > 0) return;
    due_ = tAlarm::getEventTime();
    elapse();
}

void tCounter::elapse()
{
    // Hands over the due time, from which the handlers start their next period.
    elapsed_(due_);
}
