/*
 * Simulates the analog input of the board: a scan list, a timing engine, a converter and a sample
 * FIFO. The engine goes from idle through armed to running, driven by command strobes, by signal
 * edges and by two counters, one that begins scans and one that paces the conversions inside a
 * scan. A conversion measures the signal of the current list entry, encodes it and stores it in
 * the FIFO; the entry that closes a scan leads to endScan(), which counts scans and ends the
 * record. Most settings are read from all.written at the moment of use, but the timebases are
 * fixed in start().
 */
#include "platform/board/parts.h"

#include <cmath>

using namespace nBoard;

constexpr u32 kImmediately = 31; // as start source, inverted

// The depths are one below a power of two. The constructor adds the one back before halving, which
// makes half full 2048 samples for 4095 and 1024 for 2047.
static u32 getFIFODepth(const tModel& model)
{
    return model.adcBits > 16 ? 2047 : 4095;
}

// The counters hold callbacks that capture this, so the object has to stay at its address.
tAnalogInput::tAnalogInput(tBoardParts& all)
    : all(all),
      scanCounter([this](u64 time) { onScanCounter(time); }),
      convertCounter([this](u64 time) { onConvertClock(time); }),
      fifo(getFIFODepth(all.model)),
      halfFull((getFIFODepth(all.model) + 1) / 2)
{
}

// Scan list

void tAnalogInput::addEntry(u32 word)
{
    // Bits 0 to 5 hold the channel, 6 to 8 the mode, 9 to 11 the gain, and bit 14 marks the last
    // entry of a scan. The word 0x4283 gives channel 3, mode 2, gain 1 and the last mark.
    tEntry entry{word >> 6 & 7, word & 0x3F, word >> 9 & 7, (word >> 14 & 1) != 0};
    // Boards with 80 channels keep the seventh bit of the number where their gains leave room.
    if (all.model.aiRangeSet == 2) {
        // Moves bit 1 of the gain to bit 6 of the channel: channel 5 with gain 3 becomes channel
        // 69 with gain 1. This has to come before the next line, which clears that bit.
        entry.channel |= (entry.gain & 2) << 5;
        entry.gain &= 5;
    } else if (all.model.aiRangeSet == 3) {
        // Bit 12 lies just above the gain field, so here the gain keeps its three bits.
        entry.channel |= (word >> 12 & 1) << 6;
    }
    list.push_back(entry);
}

void tAnalogInput::clearList()
{
    list.clear();
    // The position indexes the list, so it may not survive the entries it pointed to.
    position = repeats = 0;
}

// The calibration entry replaces the whole list while bit 31 is set. Otherwise the result points
// into the list and is valid only until the list changes; it is null when the list is empty.
const tAnalogInput::tEntry* tAnalogInput::getEntry() const
{
    if (all.written.isSet(kCalibrationSource, 31)) return &calibrationEntry;
    return list.empty() ? nullptr : &list[position];
}

// Timing engine

void tAnalogInput::command(u32 strobes)
{
    // Strobes of one write act in the order of these lines: a word with both stop and arm leaves
    // the engine armed. Arming needs both of its bits.
    constexpr u32 kConvert = 1 << 0, kRewind = 1 << 2, kArm = 1 << 6 | 1 << 10, kStop = 1 << 13;
    if (strobes & kStop) stop();
    if (strobes & kRewind) position = repeats = 0;
    if ((strobes & kArm) == kArm) arm();
    // Converts outside the timing engine, even when idle. It reports the end of a scan but does
    // not go through endScan(), so the scan is not counted.
    if (strobes & kConvert && convert(nSimulation::now())) all.interrupts.raiseA(tInterrupts::kScanEnded);
}

void tAnalogInput::trigger(u32 strobes)
{
    constexpr u32 kStart = 1 << 0, kScanNow = 1 << 2;
    const u64 time = nSimulation::now();
    // The strobe works only while no signal is chosen as start source. With both strobes in one
    // write the run starts first, so the scan already finds it running.
    if (strobes & kStart && all.written.get(kAIStartSource, 0, 5) == 0) start(time);
    if (strobes & kScanNow) beginScan(time);
}

tSource tAnalogInput::getSource(u32 reg, u32 lowBit, u32 polarityBit) const
{
    return {all.written.get(reg, lowBit, 5), all.written.isSet(reg, polarityBit)};
}

void tAnalogInput::onEdge(u32 signal, bool rising)
{
    if (state == kIdle) return;
    const u64 time = tAlarm::getEventTime();
    if (state == kArmed) {
        // The edge that starts the run is used up by that: the return keeps it from also counting
        // as a tick, a scan or a conversion.
        if (getSource(kAIStartSource, 0, 15).isEdge(signal, rising)) start(time);
        return;
    }
    scanCounter.countEdge(signal, rising);
    convertCounter.countEdge(signal, rising);
    // Scan before conversion, so one edge that serves as both clocks begins a scan and converts
    // its first entry.
    if (getSource(kAIScanSource, 0, 15).isEdge(signal, rising)) beginScan(time);
    if (getSource(kAIMode, 11, 5).isEdge(signal, rising)) onConvertClock(time);

    // The reference trigger is ignored until enough scans have been taken before it. Once it is
    // accepted, the scan count starts again from 0, and endScan() then measures the scans after
    // the trigger.
    const bool mayStop = awaitsReference && scansDone >= all.written.getCount(kAIPretriggerCount);
    if (mayStop && getSource(kAIStartSource, 7, 14).isEdge(signal, rising)) {
        awaitsReference = false;
        scansDone = 0;
        all.signals.pulseOwn(tSignals::kReference);
    }
}

// To edges, that is: a pause looks at levels.
bool tAnalogInput::listensTo(u32 signal) const
{
    if (state == kArmed) return getSource(kAIStartSource, 0, 15).code == signal;
    // The convert counter needs no test of its own, since its timebase is either that of the scan
    // counter or the internal one.
    return state == kRunning &&
           (getSource(kAIScanSource, 0, 15).code == signal || getSource(kAIMode, 11, 5).code == signal ||
            scanTimebase.signal.code == signal ||
            (awaitsReference && getSource(kAIStartSource, 7, 14).code == signal));
}

bool tAnalogInput::startsWhenArmed() const
{
    const tSource source = getSource(kAIStartSource, 0, 15);
    return source.code == kImmediately && source.inverted;
}

bool tAnalogInput::isCompared() const
{
    return all.written.isSet(kComparatorMode, 3) && all.written.get(kComparatorSource, 0, 2) == 0;
}

void tAnalogInput::arm()
{
    // Ends a run still in progress, so that its counters cannot fire into the new one.
    stop();
    position = repeats = 0;
    recordEnded = false;
    state = kArmed;
    if (isCompared()) all.clocks.settleComparator(); // idle inputs hide their signal from it
    if (startsWhenArmed()) start(nSimulation::now());
}

void tAnalogInput::start(u64 time)
{
    if (state != kArmed) return;
    const tWrittenRegisters& written = all.written;
    state = kRunning;
    scansDone = 0;
    awaitsReference = written.isSet(kAIMode2, 13);
    scanTimebase = decodeTimebase(written.get(kAIMode, 6, 5), written.isSet(kAIMode, 4));
    // With bit 11 set, conversions are timed by the internal 20 MHz clock even if an outside
    // signal times the scans.
    convertTimebase = written.isSet(kAIPauseAndFIFO, 11) ? decodeTimebase(0, false) : scanTimebase;

    const bool hasOwnClock =
        written.get(kAIScanSource, 0, 5) == 0 && written.get(kAIStartSource, 0, 5) != kImmediately;
    // The first scan has a delay of its own; onScanCounter() goes on with the regular period.
    // Without this counter, scans come from edges or from the strobe in trigger().
    if (hasOwnClock) scanCounter.start(scanTimebase, time, written.getCount(kAIFirstScan));
    all.signals.pulseOwn(tSignals::kAIStart);
    all.clocks.updateFrequencyOutput(); // the clock of the run may come from there
}

void tAnalogInput::stop()
{
    state = kIdle;
    isScanning = false;
    scanCounter.stop();
    convertCounter.stop();
}

void tAnalogInput::onScanCounter(u64 time)
{
    // Restarts from the time at which the counter was due, so periods do not drift. This comes
    // before beginScan(), which can end the record and stop the counter; restarted afterwards, it
    // would run on in a stopped engine.
    scanCounter.start(scanTimebase, time, all.written.getPeriod(kAIScanPeriod));
    beginScan(time);
}

void tAnalogInput::beginScan(u64 time)
{
    // A conversion due at the same instant goes first. If it closes the old scan, the new one is
    // no overrun. It may also end the record, hence the test of the state below.
    if (state == kRunning && isScanning && convertCounter.isDue(time))
        onConvertClock(time); // ends at this very moment
    if (state != kRunning) return;
    if (isScanning) return all.interrupts.raiseA(tInterrupts::kOverrun);

    const tSource pause = getSource(kAIPauseAndFIFO, 0, 5);
    // Code 0 means no pause signal. Without inversion a low level pauses. The level is looked at
    // only here, so a scan that has begun is completed.
    if (pause.code && all.signals.getLevel(pause.code) == pause.inverted) return;

    all.interrupts.raiseA(tInterrupts::kScanStarted);
    // With an empty list the scan is reported as started, but nothing is converted and it is never
    // counted.
    isScanning = getEntry() != nullptr;
    const bool hasOwnClock = all.written.get(kAIMode, 11, 5) == 0;
    if (isScanning && hasOwnClock)
        convertCounter.start(convertTimebase, time, all.written.getCount(kAIFirstConvert));
    all.signals.pulseOwn(tSignals::kScan);
}

void tAnalogInput::onConvertClock(u64 time)
{
    if (!isScanning) return;
    if (convert(time)) return endScan();
    const bool hasOwnClock = all.written.get(kAIMode, 11, 5) == 0;
    if (hasOwnClock) convertCounter.start(convertTimebase, time, all.written.getPeriod(kAIConvertPeriod));
}

void tAnalogInput::endScan()
{
    isScanning = false;
    convertCounter.stop();
    all.interrupts.raiseA(tInterrupts::kScanEnded);

    const bool isEndless = all.written.isSet(kAIMode, 1);
    if (isEndless) return;
    ++scansDone;
    // While the reference trigger is awaited the record cannot end, however many scans are done.
    if (!awaitsReference && scansDone >= all.written.getCount(kAIScanCount)) endRecord();
}

void tAnalogInput::endRecord()
{
    const bool isSingle = all.written.isSet(kAIMode, 0);
    stop();
    all.interrupts.raiseA(tInterrupts::kRecordEnded);
    recordEnded = true;
    if (isSingle) return;
    // Armed again directly and not through arm(), which would rewind the list and clear
    // recordEnded.
    state = kArmed;
    if (startsWhenArmed()) start(nSimulation::now());
    all.clocks.updateFrequencyOutput(); // the next start may come from there
}

// Of the two transfers that look at this bit after the last scan, one waits for 0 and one for 1.
u32 tAnalogInput::readLastScanBit()
{
    // Stays 0 until the record has ended, then alternates with each read: 1, 0, 1. Either transfer
    // thus finds its value within two reads.
    lastScanBit = recordEnded && !lastScanBit;
    return lastScanBit;
}

// Converter

bool tAnalogInput::convert(u64 time)
{
    const tEntry* entry = getEntry();
    if (!entry) return false;
    // Such an entry takes up its conversion time and its repeats but stores nothing.
    if (entry->mode != kNoSample) {
        const double signal = measure(*entry, time), range = getRange(*entry);
        if (isCompared()) all.clocks.compare(signal, range);
        store(encode(signal, range));
    }
    const u32 count = all.written.isSet(kAIMode2, 12) ? all.written.getCount(kAIRepeats) : 1;
    // An entry is converted count times before the list moves on: with 4, three calls return false
    // here and the fourth goes further.
    if (++repeats < count) return false;
    repeats = 0;
    const bool isLast = entry->isLast;
    // The position wraps at the end of the list and not at a last mark, so one list can hold
    // several scans in a row. The calibration entry is not part of the list and leaves the
    // position alone.
    if (entry != &calibrationEntry && ++position == list.size()) position = 0;

    const bool endsAfterOneEntry = all.written.get(kAIScanSource, 7, 5) == 0;
    return isLast || endsAfterOneEntry;
}

double tAnalogInput::getRange(const tEntry& entry) const
{
    // clang-format off
    constexpr double kRanges[][8] = { // volts by range set and gain code
        {0,  5, 0, 0, 1, 0.2, 0,   0},
        {10, 5, 0, 0, 1, 0.2, 0,   0},
        {0, 10, 5, 2, 1, 0.5, 0.2, 0.1},
    };
    // clang-format on
    const double range = kRanges[all.model.aiRangeSet - 1][entry.gain];
    // Codes without a range of their own, marked 0 in the table, measure with 10 V.
    return range > 0 ? range : 10;
}

u32 tAnalogInput::encode(double signal, double range) const
{
    const auto& faults = all.board.faults;
    const double share = signal / range;
    const double measured =
        share * (1 + faults.adcGainError) + faults.adcOffset + faults.adcCubic * share * share * share;
    const double end = 1u << (all.model.adcBits - 1);
    // With 16 bits and no faults, 5 V in the 10 V range gives 0.5 * 32768 = 16384, while 10 V
    // would give 32768 and is clamped to 32767. Negative results are sign-extended to 32 bits.
    return static_cast<u32>(static_cast<i32>(std::clamp(std::round(measured * end), -end, end - 1)));
}

// Signals in front of the converter

double tAnalogInput::getInput(u32 channel, u64 time) const
{
    return inputs[channel] ? inputs[channel](time) : 0;
}

double tAnalogInput::getPWM(double amplitude) const
{
    const u32 low = all.written.get(kCalibrationPWM) >> 16, high = all.written.get(kCalibrationPWM) & 0xFFFF;
    // The mean level of the pulses, centred on 0: 1 tick low and 3 high with an amplitude of 20
    // give 20 * (0.75 - 0.5) = 5. Without any ticks the division has to be avoided.
    return low + high == 0 ? 0 : amplitude * (high / static_cast<double>(low + high) - 0.5);
}

double tAnalogInput::measure(const tEntry& entry, u64 time) const
{
    enum tMode : u32 { kInternal = 0, kDifferential = 1, kToSense = 2, kToGround = 3, kSensor = 5 };
    constexpr double kVoltsPerAmpere = 1 / 0.005;
    const bool isBasic = all.model.aiRangeSet == 1;
    const double reference = isBasic ? 3.75 : 5, fullPWM = isBasic ? 10 : 20;
    const auto readBack = [&](u32 output) {
        const double level = all.ao.getOutput(output);
        // Current outputs are read back as a voltage: 0.02 A appears as 4 V.
        return all.model.ao == tModel::kAmperes ? level * kVoltsPerAmpere : level;
    };

    switch (entry.mode) {
    case kDifferential: return getInput(entry.channel, time) - getInput(entry.channel + 8, time);
    case kToSense: return getInput(entry.channel, time) - (sense ? sense(time) : 0);
    case kToGround: return getInput(entry.channel, time);
    case kSensor: return entry.channel == 4 ? -(0.5 + temperature / 100) : 0;
    case kCalibration: return measureCalibrationSource(time);
    case kInternal: break;
    default: return 0;
    }
    switch (entry.channel) {
    case 2: return readBack(0);
    case 3: return readBack(1);
    case 5: return reference;
    case 10: return reference - getPWM(fullPWM);
    case 11: return -getPWM(fullPWM);
    case 12: return getPWM(1);
    case 13: return getPWM(all.model.aiRangeSet == 3 ? 4 : 2);
    case 14: return getPWM(fullPWM);
    case 18: return readBack(2);
    case 19: return readBack(3);
    default: return 0; // ground against ground
    }
}

double tAnalogInput::measureCalibrationSource(u64 time) const
{
    const tWrittenRegisters& written = all.written;
    const double pwm = getPWM(all.model.aiRangeSet == 1 ? 10 : 20);
    // Packs three separate fields into one number, a hexadecimal digit each, so that one switch
    // can compare them: 0x126 stands for 1, 2 and 6.
    const u32 route = written.get(kCalibrationSource, 3, 4) << 8 |
                      written.get(kCalibrationSource, 13, 2) << 4 | written.get(kCalibrationSource, 7, 3);
    switch (route) {
    case 0x126: return getInput(0, time) - pwm;
    case 0x136: return getInput(8, time) - pwm;
    case 0x101: return -pwm;
    default: return 0;
    }
}

// FIFO

void tAnalogInput::store(u32 sample)
{
    // A full FIFO keeps what it has; the new sample is lost.
    if (!fifo.push(sample)) all.interrupts.raiseA(tInterrupts::kOverflow);
    updateDraining();
    if (all.dma.chainRuns) all.dma.moveIntoChain();
}

u32 tAnalogInput::readFIFO()
{
    const u32 sample = fifo.pop();
    updateDraining();
    return sample;
}

void tAnalogInput::clearFIFO()
{
    fifo.clear();
    updateDraining();
}

u32 tAnalogInput::getFIFOStatus() const
{
    return fifo.isEmpty() << 12 | (fifo.getSize() >= halfFull) << 13 | fifo.isFull() << 14;
}

void tAnalogInput::updateDraining()
{
    // Becomes true at half full and stays so until the FIFO is empty, which is the last choice in
    // wantsService(). It depends on the history, so this has to run after each change of the fill
    // level.
    if (fifo.getSize() >= halfFull) drains = true;
    if (fifo.isEmpty()) drains = false;
}

bool tAnalogInput::wantsService() const
{
    switch (all.written.get(kAIPauseAndFIFO, 6, 2)) {
    case 0: return !fifo.isEmpty();
    case 1: return fifo.getSize() >= halfFull;
    case 2: return fifo.isFull();
    default: return drains;
    }
}
