/*
 * Fills the timing record inside the settings that the manager holds and hands them over on
 * commit. The setters store their values straight into that record, so nothing takes effect before
 * commit. They leave the record alone when the status already carries an error. initialize has to
 * come first because it sets up the manager, and prepareCommit belongs between setTimingMode and
 * commit.
 */
#include "source/qvtarvx/ai/tAITimingSettingsStrategy.h"

#include "includes/qvhavr/toInteger.h"
#include "platform/qvvunp/process.h"

namespace nQVUJX100 {
void tAITimingSettingsStrategy::initialize(const tSettingsPlace& place, const char* supervisorClass,
                                           tStatus2& status)
{
    setUpSettings(place, {{manager, "AITimingController", supervisorClass}}, status);
}

void tAITimingSettingsStrategy::setTimingMode(const tTimingMode& mode, tStatus2& status)
{
    if (status.code < 0) return;
    constexpr u32 kIsSet = 0x80000000, kMilliseconds = 0x3FFFFFFF;
    timing.softwareTimed = !mode.isSampleClocked;
    timing.timingMode = mode.isSampleClocked ? nQVUJP100::kSampleClocked : nQVUJP100::kSoftwareTimed;
    timing.groupSize = mode.groupSize;
    timing.grouped = mode.groupSize > 1;
    timing.timedLoopSignal = static_cast<i32>(mode.signalKind);
    // The low 30 bits hold whole milliseconds and bit 31 marks the timeout as set: 2.5 s gives
    // 2500, stored as 0x800009C4.
    timing.timedLoopTimeout = (floorToU32(mode.timeoutSeconds * 1000.0) & kMilliseconds) | kIsSet;
    timing.pacesConversions = 1;
    manager.settings.schedulerActionSupervisorIndex = mode.signalValue;
}

void tAITimingSettingsStrategy::setConvertTiming(u32 divisor, u32 delayTicks, tStatus2& status)
{
    if (status.code < 0) return;
    timing.conversionDivisor = divisor;
    timing.conversionDelay = delayTicks;
}

void tAITimingSettingsStrategy::setConvertPeriodMicroseconds(u32 period, tStatus2& status)
{
    if (status.code >= 0) timing.conversionPeriod = period;
}

void tAITimingSettingsStrategy::setSampleClockDivisor(u32 divisor, tStatus2& status)
{
    if (status.code >= 0) timing.sampleClockDivisor = divisor;
}

void tAITimingSettingsStrategy::setAcquisition(const tAcquisition& acquisition, tStatus2& status)
{
    if (status.code < 0) return;
    timing.startDelay = acquisition.startDelay;
    timing.acquisitionMode =
        acquisition.isFinite ? nQVUJP100::kFiniteAcquisition : nQVUJP100::kContinuousAcquisition;
    // A continuous acquisition ends here, so the sample counts and the retrigger field keep what
    // they held before.
    if (!acquisition.isFinite) return;
    timing.retriggered = 0;
    timing.posttriggerSamples = static_cast<u32>(acquisition.posttriggerSamples);
    timing.pretriggerSamples = static_cast<u32>(acquisition.pretriggerSamples);
}

void tAITimingSettingsStrategy::setField16(u32 value, tStatus2& status)
{
    if (status.code >= 0) timing.word15 = value;
}

void tAITimingSettingsStrategy::prepareCommit(bool stampProcess, bool clearSignal, tStatus2& status)
{
    if (status.code < 0) return;
    if (stampProcess) timing.processID = tProcessUtility::getCurrentProcessId();
    // Overwrites the two signal fields that setTimingMode filled. A later setTimingMode would
    // bring the signal back, so this has to run after it.
    if (clearSignal) {
        manager.settings.schedulerActionSupervisorIndex = nQVUJR100::kNotSet;
        timing.timedLoopSignal = nQVUJP100::kNoTimedLoop;
    }
}

void tAITimingSettingsStrategy::commit(tStatus2& status)
{
    manager.commit(status, 1);
}
}
