/*
 * Carries edges between the parts of the board and makes those that arise from time. An edge goes
 * to analog input, analog output and correlated digital through onEdge(), and a signal of the
 * board's own also over the lines that carry it. Clocks, frequency output and comparator run on
 * alarms that set themselves again. The update methods compare the written registers with the
 * present state and start or cancel what depends on them.
 */
#include "platform/board/parts.h"

using namespace nBoard;

// Signals

void tSignals::setLevel(u32 code, bool level)
{
    if (getLevel(code) == level) return;
    // The bit flips before the edges go out, so a listener that asks for the level gets the new
    // one.
    levels ^= 1u << code;
    all.ai.onEdge(code, level);
    all.ao.onEdge(code, level);
    all.correlated.onEdge(code, level);
}

void tSignals::pulse(u32 code)
{
    // Both edges fall on the same simulated time, and levels stays as it was.
    for (const bool rising : {true, false}) {
        all.ai.onEdge(code, rising);
        all.ao.onEdge(code, rising);
        all.correlated.onEdge(code, rising);
    }
}

void tSignals::pulseOwn(tNumber number)
{
    // For example, correlated output clocked by change detection: drive() alters a line,
    // detectChanges() pulses kChange again inside the first pulse, and without this bit the
    // recursion might not end.
    if (pulsing >> number & 1) return; // a line leads it back to what it comes from
    pulsing |= 1u << number;
    for (const bool rising : {true, false}) all.correlated.onEdge(kOwn + number, rising);
    const u32 carriers = all.digital.getCarriers(number);
    for (u32 code = 0; code < 32; ++code)
        if (carriers >> code & 1) pulse(code);
    pulsing &= ~(1u << number);
}

bool tSignals::isHeard(tNumber number) const
{
    if (all.correlated.listensTo(kOwn + number)) return true;
    const u32 carriers = all.digital.getCarriers(number);
    for (u32 code = 0; code < 32; ++code)
        if (carriers >> code & 1 &&
            (all.ai.listensTo(code) || all.ao.listensTo(code) || all.correlated.listensTo(code)))
            return true;
    return false;
}

void tSignals::clock(u32 code, u64 period, u32 count)
{
    tClock& clock = clocks.at(code);
    // Replaces a clock still running on this code. With a count of 0 tick() returns at once, so it
    // stays stopped.
    clock.alarm.cancel();
    clock.period = period;
    clock.time = nSimulation::now();
    clock.left = count;
    tick(code);
}

void tSignals::tick(u32 code)
{
    tClock& clock = clocks[code];
    if (clock.left == 0) return;
    // Counts from the planned time of the last edge, so periods add up without drift.
    clock.time += clock.period;
    clock.alarm.set(clock.time, [this, code] {
        --clocks[code].left;
        // The next edge is set before this one goes out: if a listener calls clock() for the same
        // code, its new clock stays as it set it.
        tick(code);
        pulse(code);
    });
}

// Frequency output

void tClocks::updateFrequencyOutput()
{
    const bool isHeard = all.written.isSet(kFrequencyOutput, 15) && all.signals.isHeard(tSignals::kFrequency);
    if (!isHeard) return frequencyAlarm.cancel();
    // Keeps the phase of an output that runs already.
    if (frequencyAlarm.isSet()) return;
    frequencyTime = nSimulation::now();
    tickFrequencyOutput();
}

void tClocks::tickFrequencyOutput()
{
    const u32 divisor = all.written.get(kFrequencyOutput, 0, 4);
    const u64 tick = all.written.isSet(kFrequencyOutput, 14) ? 10000 : 100;
    // A divisor of 0 counts as 16: with bit 14 set that is 160000 ns, while divisor 5 without bit
    // 14 gives 500 ns.
    frequencyTime += tick * (divisor ? divisor : 16);
    frequencyAlarm.set(frequencyTime, [this] {
        tickFrequencyOutput();
        all.signals.pulseOwn(tSignals::kFrequency);
        updateFrequencyOutput(); // a run may have ended with this edge
    });
}

// PLL

void tClocks::updatePLL()
{
    const bool runs = all.written.get(kPLLEnable, 5, 2) == 3 && all.written.isSet(kPLLRun, 12);
    // Only the change to running starts the lock time; writing the same bits again does not.
    if (runs && !pllRuns) pllStart = nSimulation::now();
    pllRuns = runs;
}

bool tClocks::isPLLLocked() const
{
    constexpr u64 kLockTime = 100'000;
    return pllRuns && !all.board.faults.pllNeverLocks && nSimulation::now() >= pllStart + kLockTime;
}

// Analog trigger

namespace {
enum tComparatorInput : u32 { kConvertedEntry, kAPFI0, kAPFI1, kOff };
}

void tClocks::updateComparator()
{
    const bool isArmed =
        all.written.isSet(kComparatorMode, 3) && all.written.get(kComparatorSource, 0, 2) != kOff;
    if (isArmed) {
        // While polling goes on, a register write must not settle again, as that would swallow an
        // edge.
        if (!comparatorAlarm.isSet()) settleComparator();
        return;
    }
    comparatorAlarm.cancel();
    all.signals.setLevel(tSignals::kComparator, false);
    all.digital.updatePFI();
}

// A level that is there already makes no edge.
void tClocks::settleComparator()
{
    isComparatorSettling = true;
    pollComparator();
    isComparatorSettling = false;
}

// Watches the lines that are never converted, and between scans the first entry: the multiplexer rests there,
// and this signal may be what starts the engine or ends its pause.
void tClocks::pollComparator()
{
    constexpr u64 kInterval = 10'000;
    const u64 time = nSimulation::now();
    comparatorAlarm.set(time + kInterval, [this] { pollComparator(); });

    const u32 source = all.written.get(kComparatorSource, 0, 2);
    if (source != kConvertedEntry) {
        const auto& signal = apfi[source - kAPFI0];
        compare(signal ? signal(time) : 0, 10);
    } else if (all.ai.state != tAnalogInput::kIdle && !all.ai.isScanning) {
        const auto* entry = all.ai.getEntry();
        if (entry) compare(all.ai.measure(*entry, time), all.ai.getRange(*entry));
    }
}

void tClocks::compare(double signal, double range)
{
    const tWrittenRegisters& written = all.written;
    // Code 0 is the negative end of the range and 512 is zero; on a range of 10, code 768 gives 5
    // V.
    const auto getThreshold = [&](u32 reg) { return (written.get(reg, 0, 10) / 512.0 - 1) * range; };
    const bool isAbove = signal > getThreshold(kComparatorHigh);
    const bool isBelow = signal < getThreshold(kComparatorLow);

    // Only hysteresis and the modes not listed use the old level. In mode 4 with thresholds 0 and
    // 5 V, the level rises above 5 V and falls below 0 V; settling in between gives low.
    bool level = all.signals.getLevel(tSignals::kComparator) && !isComparatorSettling;
    switch (written.get(kComparatorMode, 0, 3)) {
    case 0: level = isBelow; break;
    case 1: level = isAbove; break;
    case 2: level = !isAbove && !isBelow; break;
    case 4: level = isAbove || (level && !isBelow); break; // hysteresis
    case 6: level = isBelow || (level && !isAbove); break;
    }
    if (level == all.signals.getLevel(tSignals::kComparator)) return;
    if (isComparatorSettling)
        all.signals.levels ^= 1u << tSignals::kComparator;
    else
        all.signals.setLevel(tSignals::kComparator, level);
    all.digital.updatePFI();
}
