/*
 * Programs the chip's analog input and output engines: resets them, loads their timers and
 * counters, chooses sources and triggers, and arms or stops the output. Several fields of a
 * register are gathered with set and reach the chip in one flush, whereas a write sends its
 * register itself. Timers, counts and triggers are changed inside a configuration scope, which
 * ends when the method returns. The output is programmed between resetAO and armAO, since the
 * reset clears the registers that the other methods fill.
 */
#include "source/qvtarvrlp/dravik/tDravikHelper.h"

#include "includes/qvhavr/runAtomic.h"
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tTimeoutTimer.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

namespace nQVUJRLP100 {
using namespace nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvrlp/dravik/tDravikHelper"};

// Forced, because otherwise a register whose soft copy is already zero would not be written,
// whatever the chip holds.
void clear(tDravik& chip, std::initializer_list<tRegister> registers, tStatus2& status)
{
    for (const tRegister& cleared : registers) chip.write(cleared, 0, status, kForce);
}

// Each bit in a write of its own.
void acknowledge(tDravik& chip, const tRegister& acknowledges, std::initializer_list<u32> bits,
                 tStatus2& status)
{
    for (const u32 bit : bits) chip.write(acknowledges.bit(bit), 1, status);
}
}

// ------------------------------------------------------------------------------------------ analog input

// The interrupt enables of the counters share a register with the engine's and stay.
void tDravikHelper::resetAI(tStatus2& status)
{
    chip.write(configurationCommand.resetAI, 1, status);
    tAIConfigurationScope scope(chip, status);
    // The enables go off before the pending events are acknowledged, so that none of them raises
    // an interrupt in between.
    chip.set(aiInterrupts.bits(0, 5), 0, status);
    chip.set(aiInterrupts.fifo, 0, status);
    chip.flush(aiInterrupts, status, kForce);
    acknowledge(chip, aiAcknowledge, {7, 8, 9, 10, 11, 12, 13}, status);
    chip.write(aiCommand, 0, status, kForce);
    chip.write(aiTrigger, 0, status);
    // Gathered first and flushed once, so the chip gets a single value with just bits 2 and 3
    // raised and no zero before it.
    chip.set(aiTiming, 0, status);
    chip.set(aiTiming.bit3, 1, status);
    chip.set(aiTiming.bit2, 1, status);
    chip.flush(aiTiming, status, kForce);
    clear(chip, {aiRecord, aiControl, aiOutputControl, aiOptions, aiScanClock, aiTriggerSources}, status);
}

void tDravikHelper::setAIOutputControl(u32 convertOutput, u32 bits8to9, u32 option, tStatus2& status)
{
    tAIConfigurationScope scope(chip, status);
    chip.set(aiOutputControl.convertOutput, convertOutput, status);
    chip.set(aiOutputControl.bits8to9, bits8to9, status);
    chip.flush(aiOutputControl, status);
    chip.write(aiOptions.bit10, option, status);
}

void tDravikHelper::rewindScanList(tStatus2& status)
{
    chip.write(aiCommand.rewind, 1, status);
}

void tDravikHelper::convertNowAtomic(tStatus2& status)
{
    runAtomic(chip.getBus(), status,
              [&](tStatus2& scratch) { chip.write(aiCommand.convertNow, 1, scratch); });
}

// The registers and fields in which the scan and convert timers differ, so that loadAITimer holds
// the loading sequence once for both.
struct tDravikHelper::tAITimer {
    tRegister delay, period;
    tField usesPeriod, reload, load;
};

// The timer loads from one of two registers, picked by usesPeriod. The first load takes the period
// if periodFirst is set, otherwise the delay; then the choice is reversed for later loads. With
// periodFirst false, usesPeriod is 0 for the load and 1 afterwards, so the delay comes first and
// the period follows. Both values are written as given, without the subtraction of one that the
// output methods make.
void tDravikHelper::loadAITimer(const tAITimer& timer, u32 delay, u32 period, bool periodFirst, u32 reload,
                                tStatus2& status)
{
    tAIConfigurationScope scope(chip, status);
    const bool keepsNothing = timer.delay.keeps == 0; // its soft copy does not tell what the chip holds
    chip.write(timer.delay, delay, status, keepsNothing);
    chip.write(timer.period, period, status);
    chip.write(timer.usesPeriod, periodFirst, status);
    // The choice has to be in the chip before the load command, and the command has to be there
    // before the choice is reversed, hence the two flushes.
    chip.flushPostedWrites(status);
    chip.write(timer.load, 1, status);
    chip.flushPostedWrites(status);
    // Needs no flush of its own: reload and usesPeriod are both in aiRecord, so the next write
    // sends them together.
    chip.set(timer.reload, reload, status);
    chip.write(timer.usesPeriod, !periodFirst, status, kForce);
}

void tDravikHelper::loadAIScanTimer(u32 delay, u32 period, bool periodFirst, u32 reload, tStatus2& status)
{
    constexpr tAITimer kScanTimer{aiScanDelay, aiScanPeriod, aiRecord.scanTimerUsesPeriod,
                                  aiRecord.scanTimerReload, aiCommand.loadScanTimer};
    loadAITimer(kScanTimer, delay, period, periodFirst, reload, status);
}

void tDravikHelper::loadAIConvertTimer(u32 delay, u32 period, bool periodFirst, u32 reload, tStatus2& status)
{
    constexpr tAITimer kConvertTimer{aiConvertDelay, aiConvertPeriod, aiRecord.convertTimerUsesPeriod,
                                     aiRecord.convertTimerReload, aiCommand.loadConvertTimer};
    loadAITimer(kConvertTimer, delay, period, periodFirst, reload, status);
}

void tDravikHelper::loadAIRepeatCounter(u32 repeats, tStatus2& status)
{
    tAIConfigurationScope scope(chip, status);
    chip.write(aiRepeats, repeats, status);
    // The count must have arrived before the command that loads it.
    chip.flushPostedWrites(status);
    chip.write(aiCommand.loadRepeatCounter, 1, status);
    chip.flushPostedWrites(status);
}

// ----------------------------------------------------------------------------------------- analog output

void tDravikHelper::resetAO(tStatus2& status)
{
    tAOConfigurationScope scope(chip, status);
    tRegisterScope lock(chip, {kAOTimingLock}, status);
    chip.write(configurationCommand.resetAO, 1, status);
    chip.write(aoCommand.stop, 1, status, kForce);
    clear(chip,
          {aoOptions, aoCommand, aoTrigger, aoTiming, aoBuffer, aoPause, aoControl, aoDMARequests,
           aoStartTrigger},
          status);
    chip.set(aoInterrupts.bits(0, 6), 0, status); // without those of counter 1
    chip.set(aoInterrupts.fifo, 0, status);
    chip.flush(aoInterrupts, status, kForce);
    // Has to come after the clearing above, which would take this bit away again.
    chip.write(aoOptions.bit4, 1, status, kForce);
    acknowledge(chip, aoAcknowledge, {3, 4, 7, 8, 9, 10, 11, 12, 13}, status);
    for (const tRegister& order : aoFIFOOrder) chip.write(order, 0, status, kForce);
    for (const tRegister& channel : aoChannel) chip.write(channel, 0, status, kForce);
    chip.set(aoFIFOInterrupts.bits(0, 3), 0, status);
    chip.flush(aoFIFOInterrupts, status, kForce);
    acknowledge(chip, aoFIFOAcknowledge, {0, 1, 2, 3}, status);
}

void tDravikHelper::setAODefaults(const tAODefaults& defaults, tStatus2& status)
{
    tAOConfigurationScope scope(chip, status);
    chip.write(aoPause.exportSelect, defaults.exportSelect, status);
    chip.set(aoOptions.bit6, defaults.option6, status);
    chip.set(aoOptions.bit5, defaults.option5, status);
    chip.set(aoOptions.bit12, defaults.option12, status);
    chip.set(aoOptions.fromFIFO, defaults.fromFIFO, status);
    chip.flush(aoOptions, status);
    chip.write(aoControl.bit0, 1, status);
}

void tDravikHelper::programAOUpdateSource(const tAOStart& start, tStatus2& status)
{
    // Up to the scope the fields are only gathered; the three flushes carry them to the chip.
    chip.set(aoTiming.startEnable, start.startEnable, status);
    chip.set(aoStartTrigger.source, start.startTriggerSelect, status);
    chip.set(aoStartTrigger.polarity, start.startTriggerFlag, status);
    chip.set(aoStartTrigger.bit5, start.startOptionA, status);
    chip.set(aoStartTrigger.bit6, start.startOptionB, status);
    chip.set(aoStartTrigger.bit14, start.startOptionC, status);
    chip.set(aoControl.bit11, start.triggerOptionD, status);
    tAOConfigurationScope scope(chip, status);
    chip.flush(aoTiming, status);
    chip.flush(aoStartTrigger, status);
    chip.flush(aoControl, status);
}

// Pass and sample counts go to the chip less one: 3 passes of 1000 samples are written as 2 and
// 999. passCount and firstPassSamples must therefore be at least 1, for 0 would wrap to
// 0xFFFFFFFF.
void tDravikHelper::programAOCounts(bool continuous, u32 firstPassSamples, u32 laterPassSamples,
                                    u32 passCount, tStatus2& status)
{
    tAOConfigurationScope scope(chip, status);
    chip.write(aoTiming.continuous, continuous, status);
    chip.write(aoBuffer.bit2, 0, status);
    chip.write(aoPasses, passCount - 1, status);
    chip.write(aoCommand.loadPasses, 1, status);
    chip.write(aoBuffer.bit11, 0, status);
    chip.write(aoSamples, firstPassSamples - 1, status);
    chip.write(aoCommand.loadSamples, 1, status);
    // Written after the load command and not loaded, so the counter keeps the first count while
    // the register holds the later one: 1000 and then 500 samples leave 999 in the counter and 499
    // in the register. In continuous mode, or with zero, the first count stays in the register.
    if (!continuous && laterPassSamples) chip.write(aoSamples, laterPassSamples - 1, status);
}

// The start delay is loaded now; the period takes its place for the updates.
void tDravikHelper::programAOUpdateInterval(const tAOUpdateInterval& interval, tStatus2& status)
{
    chip.set(aoTrigger.bit11, interval.periodFlag, status);
    chip.set(aoTiming.updateSource, interval.updateSelectA, status);
    chip.set(aoTiming.updatePolarity, interval.updateSelectAFlag, status);
    chip.set(aoTiming.timebase, interval.updateSelectB, status);
    chip.set(aoTiming.timebasePolarity, interval.updateSelectBFlag, status);
    // Register 0 is chosen and flushed before the load command, as the delay is put into
    // aoPeriod[0].
    chip.set(aoBuffer.periodRegister, 0, status);
    chip.set(aoBuffer.bits4to6, 0, status);
    tAOConfigurationScope scope(chip, status);
    chip.flush(aoTrigger, status);
    chip.flush(aoTiming, status);
    chip.flush(aoBuffer, status);
    // With a delay of 20 and a period of 200, 19 is loaded, then 199 replaces it in aoPeriod[0]
    // and aoPeriod[1] gets 19. Neither may be 0, which would wrap.
    chip.write(aoPeriod[0], interval.initialDelay - 1, status);
    chip.write(aoCommand.loadPeriod, 1, status);
    chip.write(aoPeriod[0], interval.period - 1, status);
    chip.write(aoPeriod[1], interval.initialDelay - 1, status);
}

void tDravikHelper::programAOFIFOMode(u32 usesFIFO, u32 lastChannel, tStatus2& status)
{
    tAOConfigurationScope scope(chip, status);
    chip.write(aoTiming.bit5, usesFIFO, status);
    chip.write(aoPause.lastChannel, lastChannel, status);
}

void tDravikHelper::programAOTriggerOptions(u32 optionE, u32 optionF, u32 optionG, tStatus2& status)
{
    chip.set(aoControl.bit3, optionE, status);
    chip.set(aoControl.bit4, optionF, status);
    chip.set(aoControl.bit5, optionG, status);
    tAOConfigurationScope scope(chip, status);
    chip.flush(aoControl, status);
}

void tDravikHelper::programAOFIFOCondition(u32 condition, u32 regenerate, tStatus2& status)
{
    chip.set(aoBuffer.fifoCondition, condition, status);
    chip.set(aoBuffer.regenerate, regenerate, status);
    tAOConfigurationScope scope(chip, status);
    chip.flush(aoBuffer, status);
}

void tDravikHelper::armAO(bool waitForIdle, bool pulse, tStatus2& status)
{
    // Pulse and wait need both arguments; if either is false, arming follows directly.
    if (waitForIdle && pulse) {
        chip.write(aoControl.armPulse, 1, status);
        chip.write(aoControl.armPulse, 0, status);
        tTimeoutTimer timer;
        timer.restart(1, kMilliseconds, &status.code);
        // Polls until the chip no longer reports arming, for about 1 ms at most. On expiry -50400
        // is reported and the method returns without arming the counters.
        while (chip.read(aoArmStatus.arming, status))
            if (timer.hasExpired(&status.code)) return kSource.report(status, -50400, 599);
    }
    // The three bits go out in one flush, so period, samples and passes are armed together; kForce
    // sends them even if the soft copy already has them.
    runAtomic(chip.getBus(), status, [&](tStatus2& scratch) {
        chip.set(aoCommand.armPeriod, 1, scratch);
        chip.set(aoCommand.armSamples, 1, scratch);
        chip.set(aoCommand.armPasses, 1, scratch);
        chip.flush(aoCommand, scratch, kForce);
    });
}

void tDravikHelper::stopAOAtomic(tStatus2& status)
{
    // The configuration scope is opened inside the atomic run, so that it also closes there and
    // uses the same scratch status.
    runAtomic(chip.getBus(), status, [&](tStatus2& scratch) {
        tAOConfigurationScope scope(chip, scratch);
        chip.write(aoCommand.stop, 1, scratch, kForce);
    });
}
}
