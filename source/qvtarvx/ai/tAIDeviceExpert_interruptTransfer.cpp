// Samples are moved at interrupt time into a buffer, out of which the task reads them.
#include "source/qvtarvx/ai/tAIDeviceExpert.h"
#include "source/qvtarvx/sampleTransfers.h"

#include <algorithm>

namespace nQVUJX100 {
using namespace nQVBEVA100;

namespace {
// When the FIFO interrupts: `select` and `threshold` are codes of the FIFO's settings.
struct tInterruptCondition {
    // The value of the request condition attribute, by which a row is found.
    i32 condition;
    i32 select, threshold;
};
// These two have names because setInterruptThreshold also picks them by itself, without a wish of
// the user.
constexpr tInterruptCondition kNotEmpty{kInputNotEmpty, 0, 0}, kHalfFull{kInputHalfFull, 1, 1};
// Two rows share select 1, so half full or more gets the same threshold of half a FIFO as half
// full does, and differs in the threshold code alone.
constexpr tInterruptCondition kConditions[] = {
    kNotEmpty, kHalfFull, {10236, 2, 2}, {kInputHalfFullOrMore, 1, 0}, {kInputOnboardMemory, 3, 0},
};
}

void tAIDeviceExpert::removeInterruptTransfer(tStatus2& status)
{
    interruptTransfer.remove(status);
    userModeStream.remove(status);
    kernelModeStream.remove(status);
}

// Samples pass from the FIFO by interruptTransfer into the kernel stream, and from there to the
// user stream, whose terminal the task reads. The IDs stored along the way link these pieces.
void tAIDeviceExpert::buildInterruptTransferConfiguration(tPlan& plan, tStatus2& status)
{
    removeDMATransfer(status);
    removeImmediateTransfers(status);
    setInterruptThreshold(plan, status);
    subsystem.settings.runtimeData.transferMechanism = nQVUJP100::kInterruptTransfer;

    describeStream(plan, status);
    // Asked before acceptChanges and kept, because the commit of interruptTransfer needs the same
    // answer after the changes have been accepted.
    const u32 linksChanged = userModeStream.settings.requiresModifiedLinks();
    userModeStream.commit(status, linksChanged);
    userModeStream.settings.acceptChanges();
    kernelModeStream.settings.setAccessorDeployment(1);
    kernelModeStream.commit(status);
    kernelModeStream.settings.acceptChanges();
    interruptTransfer.settings.bufferSupervisorKey = kernelModeStream.getRuntimeID();
    interruptTransfer.settings.fifoSupervisorKey = fifo.getRuntimeID();
    interruptTransfer.commit(status, linksChanged);
    if (status.code < 0) return;

    // The cast is unchecked: bufferFlavor must hold an iBufferInputStreamFlavor whenever this
    // build runs.
    static_cast<nQVFENQ200::iBufferInputStreamFlavor&>(*bufferFlavor)
        .setReferenceTriggerCode(plan.timing.referenceTriggerCode, status);
    plan.stream = userModeStream.getRuntimeID();
    terminal = makeTerminal({kUserSide, plan.bytesPerScan, plan.stream, bufferFlavor.get()});
}

// Samples come one by one, or at every half of the FIFO when there are many. Half a FIFO of a slow task would
// keep its reader waiting for minutes.
void tAIDeviceExpert::setInterruptThreshold(tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    const tAISampleCaps& samples = *capabilities->ai->samples;
    // Sizes are in bytes and the half is rounded up: a FIFO of 10 bytes with samples of 2 gives (2
    // + 10) / 2 / 2 = 3 of its 5 samples.
    const u32 halfFIFO = (samples.sampleSize + samples.fifoSize) / 2 / samples.sampleSize; // in samples
    const u64 channelCount = digitizer->getChannels().size(), interval = plan.timing.transferInterval;

    tSharedValue<i32>& wanted = plan.transfer.requestCondition;
    tInterruptCondition condition = kNotEmpty;
    // A condition set by the user is looked up and taken as it is, however slow the task. One that
    // is not in the table leaves kNotEmpty.
    if (wanted.isSet) {
        for (const tInterruptCondition& row : kConditions)
            if (row.condition == wanted.value) condition = row;
    } else {
        const tScanTiming& scans = plan.timing;
        const u64 runSize = scans.isFinite ? scans.samplesPerChannel * channelCount : kEndlessRun;
        const bool comesByHalves =
            takesHalfFIFOs(bufferSize.getCoercedValue(status) * channelCount, runSize, halfFIFO);
        constexpr double kSlow = 1000.0;
        const double scanRate = plan.timing.sampleRate.valueOr(0.0); // 0.0: unknown, and may be fast
        // Without a transfer interval the rate over all channels counts: 4 channels at 200 scans
        // per second make 800 samples and are slow, at 300 they make 1200 and are not. With an
        // interval the scan rate alone counts, and exactly 1000 is still slow.
        const bool isSlow = interval ? scanRate <= kSlow : scanRate > 0.0 && scanRate * channelCount < kSlow;
        if (comesByHalves && !isSlow) condition = kHalfFull;
        // Shows the choice in the plan but leaves isSet alone, so it is not mistaken for a wish of
        // the user.
        wanted.value = condition.condition;
    }

    const u32 samplesPerElement = samples.elementSize / samples.sampleSize;
    u32 threshold = samplesPerElement;
    if (condition.select == kHalfFull.select) {
        threshold = halfFIFO;
        // The interrupt must not wait for more than one transfer interval: with 8 channels and an
        // interval of 10 scans it comes after 80 samples, even if half the FIFO is 1024.
        if (interval) threshold = static_cast<u32>(std::min<u64>(threshold, channelCount * interval));
    }
    // The threshold has to be a whole number of elements: with 2 samples per element, 81 becomes
    // 80.
    threshold -= threshold % samplesPerElement;
    fifo.settings.runtimeData = {.conditionSelect = condition.select,
                                 .thresholdSelect = condition.threshold,
                                 .interruptThreshold = threshold};
    fifo.commit(status);
}

void tAIDeviceExpert::describeStream(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    const tScanTiming& scans = plan.timing;
    auto& stream = userModeStream.settings;
    stream.setKernelPrimitiveID(kernelModeStream.getRuntimeID());
    stream.setMainBufferSizeInSampleAggregates(bufferSize.getCoercedValue(status));
    stream.setMirrorBufferSizeInSampleAggregates(0);
    stream.setSampleAggregateSizeInBytes(plan.bytesPerScan);
    stream.setAccessorDeployment(1);
    stream.setIsContinuous(!scans.isFinite);
    stream.setIsOverwritingInMainBufferAllowed(overwriteMode.getCoercedValue(status) == kOverwrite);
    // For a continuous task both this count and the total below are given as 0, whatever the plan
    // holds.
    stream.setPreReferenceTriggerSampleAggregates(scans.isFinite ? static_cast<u32>(scans.pretriggerSamples)
                                                                 : 0);
    stream.setTotalSampleAggregatesToAcquire(scans.isFinite ? scans.samplesPerChannel : 0);
    stream.setSampleAggregatesPerSecond(scans.sampleRate.get(status));
}
}
