/*
 * Simulates the analog output of the board: the converters with their references, a timing engine
 * and the sample FIFO. Samples enter through write(), and an update takes one set of them, a
 * sample for each channel in use, and spreads it over the converter codes. Updates come from a
 * counter, from signal edges or from a command strobe; during a run they also count down samples
 * and passes until the generation ends. Voltages are not stored: getOutput() works them out from
 * the codes and the written registers when asked.
 */
#include "platform/board/parts.h"

using namespace nBoard;

// Matches getChannels(), whose 4-bit field plus one gives at most 16, so a set fits the array in
// takeSamples().
constexpr u32 kLargestSet = 16; // channels that one update can serve

tAnalogOutput::tAnalogOutput(tBoardParts& all)
    : all(all),
      updateCounter([this](u64 time) { onUpdateCounter(time); }),
      fifo(all.model.aoFIFODepth ? all.model.aoFIFODepth : kLargestSet)
{
    if (all.model.ao == tModel::kPWM) codes.fill(0x8000); // 0 V
}

// Converters

// The PWM takes a sample in two parts, of 9 and 7 bits; the fine part comes last.
void tAnalogOutput::setPWM(u32 channel)
{
    if (all.model.ao != tModel::kPWM) return;
    const u32 coarse = all.written.get(kPWMCoarse + 2 * channel) - 256;
    const u32 fine = all.written.get(kPWMFine + 2 * channel) - 768;
    // The coarse part counts in steps of 128; the fine part is scaled by 1000/1564 and rounded up.
    // Register values 512 and 868 give 256 * 128 + 64 = 32832. The coarse register has to be
    // written first, since only a write of the fine one leads here.
    codes[channel] = static_cast<u16>(coarse * 128 + (fine * 1000 + 1563) / 1564);
}

double tAnalogOutput::getReference(u32 channel, u32 code, u32 depth) const
{
    switch (code) {
    case 0: return 10;
    case 1: return 5;
    case 2:
    case 3: {
        const auto& signal = all.clocks.apfi[code - 2];
        return signal ? signal(nSimulation::now()) : 0;
    }
    default: // the other outputs, in ascending order
        code -= 4;
        // An output cannot refer to itself and is left out of the numbering: for channel 1 the
        // codes 4, 5 and 6 mean outputs 0, 2 and 3.
        return getOutput(code < channel ? code : code + 1, depth + 1);
    }
}

double tAnalogOutput::getOutput(u32 channel, u32 depth) const
{
    // Outputs can serve as references for each other, even in a circle. The depth limit ends that
    // recursion with 0 V.
    if (channel >= all.model.aoChannels || depth > all.model.aoChannels) return 0;
    const u32 code = codes[channel];
    if (all.model.ao == tModel::kPWM) return (code - 32768.0) / 32768 * 5.12;
    if (all.model.ao == tModel::kAmperes) return code / 65535.0 * 0.0204;

    const u32 configuration = kDACConfiguration + 4 * channel;
    const u32 offsetCode = all.written.get(configuration, 0, 3);
    // Code 0 means no offset here, whereas for the reference below it means 10 V.
    const double offset = offsetCode ? getReference(channel, offsetCode, depth) : 0;
    double reference = getReference(channel, all.written.get(configuration, 3, 3), depth);
    // On boards with fixed ports the last of these registers switches the digital outputs.
    if (!all.model.fixedPorts && all.written.isSet(kStaticAIControl4 + channel, 0)) reference /= 5;
    // The code is signed: 0x4000 with a 10 V reference and a dacFullScale of 1 gives 5 V.
    return static_cast<i16>(code) / 32768.0 * all.board.faults.dacFullScale * reference + offset;
}

// Timing engine

void tAnalogOutput::command(u32 strobes)
{
    constexpr u32 kUpdateNow = 1 << 0, kLoadPasses = 1 << 5, kLoadSamples = 1 << 7, kLoadPeriod = 1 << 9;
    constexpr u32 kArm = 1 << 6 | 1 << 8 | 1 << 10, kStop = 1 << 13;
    // Stop comes before the loads because it also resets which of the two periods is in use, and
    // the period load depends on that. The stop made while arming leaves the loaded counts as they
    // are.
    if (strobes & kStop) stop();
    if (strobes & kLoadPasses) passesLeft = all.written.get(kAOPasses);
    if (strobes & kLoadSamples) samplesLeft = all.written.get(kAOSamples);
    if (strobes & kLoadPeriod)
        firstTicks = all.written.getCount(usesOtherPeriod ? kAOOtherPeriod : kAOPeriod);
    if ((strobes & kArm) == kArm) {
        stop();
        state = kArmed;
        raisesEndToo = false;
    }
    if (strobes & kUpdateNow) update();
}

void tAnalogOutput::trigger(u32 strobes)
{
    constexpr u32 kStart = 1 << 0, kSwitchPeriod = 1 << 7, kRaiseEndToo = 1 << 14;
    // Only a request: the switch happens when the update counter next elapses. start() drops a
    // request that is still pending.
    if (strobes & kSwitchPeriod) switchesPeriod = true;
    if (strobes & kRaiseEndToo) raisesEndToo = true;
    if (strobes & kStart && all.written.get(kAOStartSource, 0, 5) == 0) start(nSimulation::now());
}

void tAnalogOutput::onEdge(u32 signal, bool rising)
{
    const tWrittenRegisters& written = all.written;
    if (state == kArmed) {
        const tSource source{written.get(kAOStartSource, 0, 5), written.isSet(kAOStartSource, 13)};
        if (!source.isEdge(signal, rising)) return;
        // Raised only for a start by a signal; the strobe in trigger() starts without it.
        all.interrupts.raiseB(tInterrupts::kStarted);
        return start(tAlarm::getEventTime());
    }
    if (state != kRunning) return;
    updateCounter.countEdge(signal, rising);
    const tSource clock{written.get(kAOMode, 11, 5), written.isSet(kAOMode, 4)};
    if (clock.isEdge(signal, rising)) update();
}

bool tAnalogOutput::listensTo(u32 signal) const
{
    if (state == kArmed) return all.written.get(kAOStartSource, 0, 5) == signal;
    return state == kRunning && (all.written.get(kAOMode, 11, 5) == signal || timebase.signal.code == signal);
}

void tAnalogOutput::start(u64 time)
{
    if (state != kArmed) return;
    const tWrittenRegisters& written = all.written;
    state = kRunning;
    updates = 0;
    switchesPeriod = false;
    timebase = decodeTimebase(written.get(kAOMode, 6, 5), written.isSet(kAOMode, 3));
    const bool hasOwnClock = written.get(kAOMode, 11, 5) == 0;
    // The first update waits for the ticks loaded by command(), later ones for the period
    // registers.
    if (hasOwnClock) updateCounter.start(timebase, time, firstTicks);
    all.signals.pulseOwn(tSignals::kAOStart);
    all.clocks.updateFrequencyOutput(); // the clock of the run may come from there
}

void tAnalogOutput::stop()
{
    state = kIdle; // all counts stay: the position is read afterwards
    updateCounter.stop();
    usesOtherPeriod = all.written.isSet(kAOMode2, 7);
}

void tAnalogOutput::onUpdateCounter(u64 time)
{
    if (std::exchange(switchesPeriod, false)) usesOtherPeriod = !usesOtherPeriod;
    // Restarted before update(), which may end the generation and has to find the counter running
    // in order to stop it.
    updateCounter.start(timebase, time, all.written.getPeriod(usesOtherPeriod ? kAOOtherPeriod : kAOPeriod));
    update();
}

bool tAnalogOutput::isPaused() const
{
    const tWrittenRegisters& written = all.written;
    if (written.isSet(kAOPause, 1)) return true;
    const u32 signal = written.get(kAOPauseAndOrder, 10, 5);
    // The gate needs its enable bit and a signal other than 0, and it pauses while the level
    // equals bit 3.
    return written.isSet(kAOPauseAndOrder, 15) && signal &&
           all.signals.getLevel(signal) == written.isSet(kAOPauseAndOrder, 3);
}

void tAnalogOutput::update()
{
    // A pause drops the update altogether: no sample is taken and nothing is counted, though the
    // counter keeps running.
    if (isPaused()) return;
    all.interrupts.raiseB(tInterrupts::kUpdate);
    takeSamples();
    if (state == kRunning) countUpdate();
    if (all.board.recordsOutputs) {
        all.board.outputs.push_back(
            {nSimulation::now(), {getOutput(0), getOutput(1), getOutput(2), getOutput(3)}});
    }
    all.signals.pulseOwn(tSignals::kUpdate);
}

void tAnalogOutput::countUpdate()
{
    ++updates;
    // Both counts include a final step at 0. With 3 samples and 1 pass loaded, and 3 in the
    // register for the reload, the fourth update begins the second pass and the eighth ends the
    // generation: (3 + 1) * (1 + 1).
    if (samplesLeft > 0) {
        --samplesLeft;
        return;
    }
    const bool isEndless = all.written.isSet(kAOMode, 1);
    if (passesLeft == 0 && !isEndless) {
        stop();
        all.interrupts.raiseB(tInterrupts::kGenerationEnded);
        if (raisesEndToo) all.interrupts.raiseB(tInterrupts::kEndToo);
        return;
    }
    --passesLeft;
    samplesLeft = all.written.get(kAOSamples);
}

// FIFO

u32 tAnalogOutput::getChannels() const
{
    return all.written.get(kAOPauseAndOrder, 6, 4) + 1;
}

u32 tAnalogOutput::getDepth() const // without a FIFO there is room for one sample a channel
{
    return all.model.aoFIFODepth ? all.model.aoFIFODepth : getChannels();
}

u32 tAnalogOutput::getRoom() const
{
    // Without a FIFO the depth follows the channel count, which can be lowered while more samples
    // are waiting. The minimum keeps the unsigned difference from wrapping.
    return getDepth() - std::min(getDepth(), fifo.getSize());
}

void tAnalogOutput::takeSamples()
{
    const u32 channels = getChannels();
    // A set is taken whole or not at all, so too few samples leave all outputs at their old
    // values.
    if (fifo.getSize() < channels) return all.interrupts.raiseB(tInterrupts::kRanDry);

    const bool goesRound = all.written.isSet(kAOMode2, 13);
    std::array<u16, kLargestSet> set{};
    for (u32 i = 0; i < channels; ++i) {
        set[i] = static_cast<u16>(fifo.pop());
        // Puts the sample back at the end for the next pass. The pop just before has made room for
        // it.
        if (goesRound) fifo.push(set[i]);
    }
    updateRefill();
    for (u32 channel = 0; channel < all.model.aoChannels; ++channel) {
        const u32 place = all.written.get(kAOOrder + 4 * channel, 0, 4);
        // The order register names the place in the set: with places 1 and 0, channels 0 and 1
        // swap their samples. A channel whose place lies beyond the set keeps its code.
        if (place < channels) codes[channel] = set[place];
    }
}

void tAnalogOutput::write(u32 sample)
{
    if (getRoom() == 0) {
        // A real FIFO that is full refuses the sample.
        if (all.model.aoFIFODepth) return;
        fifo.clear(); // a newer set replaces the old one
    }
    fifo.push(sample & 0xFFFF);
    updateRefill();
}

void tAnalogOutput::clearFIFO()
{
    fifo.clear();
    updateRefill();
}

void tAnalogOutput::updateRefill()
{
    // Turns true below half full and stays so until no room is left, for the last choice in
    // wantsData(). As it depends on the history, this follows each change of the fill level.
    if (!isHalfFull()) fills = true;
    if (getRoom() == 0) fills = false;
}

bool tAnalogOutput::wantsData() const
{
    switch (all.written.get(kAOMode2, 14, 2)) {
    case 0: return fifo.isEmpty();
    case 1: return !isHalfFull();
    case 2: return getRoom() > 0;
    default: return fills;
    }
}

u32 tAnalogOutput::getFIFOStatus() const
{
    return wantsData() << 1 | fifo.isEmpty() << 12 | isHalfFull() << 13 | (getRoom() == 0) << 14;
}
