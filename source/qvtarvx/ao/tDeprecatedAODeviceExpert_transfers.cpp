// The ways of the samples: through a buffer into the board's FIFO, or one by one to the converters.
#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvp/ao/tBaseAO_FIFOPrimitive.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/ao/tDeprecatedAODeviceExpert.h"
#include "source/qvtarvx/sampleTransfers.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ao/tDeprecatedAODeviceExpert"};
constexpr u32 kBytesPerSample = 2; // in buffers and streams
constexpr u32 kGetSamplesProduced = nQVUJR100::tAOTimingControllerSettings::kGetPosition;
// The largest u64, used both for generation without end and for totals that would overflow.
constexpr u64 kNoEnd = 0xFFFFFFFFFFFFFFFF;
}

void tDeprecatedAODeviceExpert::commitChannels(tAOUpdateMode mode, u32 stream, tStatus2& status)
{
    // Each channel takes its two bytes at a fixed offset within a scan: three channels get 0, 2
    // and 4. The order of the channel list thus sets the layout, and the lists of FIFO channels
    // and DAC keys are filled in the same order.
    u32 byteOffset = 0;
    for (const auto& channel : channels) {
        channel->commitSettings(mode, status);
        channel->buildOutputExpression(stream, byteOffset, status);
        byteOffset += kBytesPerSample;
    }
}

// --- buffered

auto tDeprecatedAODeviceExpert::getFIFOShare(const tPlan& plan) const -> tFIFOShare
{
    const u32 depth = capabilities->ao->fifoDepth, count = plan.channelCount;
    // DMA rounds the shares up, interrupts round them down. With a depth of 8191 and 2 channels,
    // DMA gets 4096 and 2048, interrupts get 4095 and 2047. The half share is held at 1 or more,
    // since rounding down gives 0 when the depth is below twice the channel count.
    const bool roundsUp = taskWide.mechanism == kTransferByDMA;
    const auto share = [&](u32 parts) { return depth / parts + (roundsUp && depth % parts ? 1 : 0); };
    return {share(count), std::max(share(2 * count), u32{1})};
}

// Without regeneration a short waveform must not wait for more room than it takes.
void tDeprecatedAODeviceExpert::chooseRequestCondition(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0 || taskWide.isRequestConditionSet) return;
    const tFIFOShare share = getFIFOShare(plan);
    i32& condition = taskWide.requestCondition;
    condition = taskWide.mechanism == kTransferByDMA ? kOutputNotFull : kOutputHalfFullOrLess;
    if (isRegenerationAllowed) return;
    const u64 samples = plan.getBufferSamples();
    // Take a depth of 8192, 2 channels and interrupts: the shares are 4096 and 2048. 3000 samples
    // lie between them, so half full is chosen first. One request then covers 2 * 2048 = 4096
    // samples, more than there are, so the next test falls back to empty, where a request is 2
    // samples.
    if (samples < share.full) condition = share.half < samples ? kOutputHalfFullOrLess : kOutputEmpty;
    if (samples < getRequestSize(plan)) condition = kOutputEmpty; // there are several channels
}

u32 tDeprecatedAODeviceExpert::getRequestSize(const tPlan& plan) const
{
    // The samples of all channels together that one interrupt request stands for; other mechanisms
    // use 1. The result depends on the request condition in taskWide, so it can differ before and
    // after chooseRequestCondition.
    if (taskWide.mechanism != kTransferByInterrupt) return 1;
    const tFIFOShare share = getFIFOShare(plan);
    u32 samples = share.half;
    if (taskWide.requestCondition == kOutputEmpty) samples = 1;
    if (taskWide.requestCondition == kOutputNotFull) samples = share.full;
    return std::max(plan.channelCount * samples, u32{1});
}

u64 tDeprecatedAODeviceExpert::getTotalSamples(const tPlan& plan, tStatus2& status)
{
    // Tested before kContinuous: with onboard memory only, even a continuous generation counts
    // just the buffer's samples.
    if (taskWide.useOnlyOnboardMemory) return plan.getBufferSamples();
    if (plan.acquisitionType == kContinuous) return kNoEnd;
    const u64 count = timing->samplesPerChannel.getCoercedValue(status);
    // Dividing first avoids the very overflow it tests for: with 4 channels, counts above
    // 0x3FFFFFFFFFFFFFFF give kNoEnd, and the others are multiplied exactly.
    return count > kNoEnd / plan.channelCount ? kNoEnd : count * plan.channelCount;
}

// Some buses move several samples at a time.
void tDeprecatedAODeviceExpert::checkGranularity(const tPlan& plan, tStatus2& status)
{
    constexpr i32 kChannelCount = 8577;
    const u64 granularity = capabilities->ao->sampleGranularity;
    // A granularity of 0 or 1 sets no limit, and leaving here also keeps 0 out of the remainder
    // below.
    if (plan.acquisitionType == kContinuous || granularity <= 1) return;
    const auto check = [&](i32 code, u32 line, auto& samples) {
        // The total over all channels must be a multiple: with a granularity of 2 and 3 channels,
        // 5 samples make 15 and are reported, while 6 make 18 and pass. The u64 factor keeps a
        // product of 32-bit values from wrapping.
        if (samples.getCoercedValue(status) * u64{plan.channelCount} % granularity == 0) return;
        kSource.report(status, code, line,
                       tReport().attribute(samples).value(kChannelCount, plan.channelCount));
    };
    check(-200692, 600, timing->samplesPerChannel);
    check(-200693, 601, bufferSize);
}

void tDeprecatedAODeviceExpert::buildBufferedTransfer(const tPlan& plan, tStatus2& status)
{
    struct tRequest {
        i32 condition, code;
        u32 samples; // for which the FIFO has room when it asks
    };
    const u32 depth = capabilities->ao->fifoDepth;
    // Each row pairs a condition with its code for the FIFO and the free room it implies: at a
    // depth of 8192, that is 1, 4096 and 8192 samples. Only the interrupt path uses the room.
    const tRequest requests[] = {
        {kOutputEmpty, 0, 1}, {kOutputHalfFullOrLess, 1, depth / 2}, {kOutputNotFull, 2, depth}};

    if (status.code < 0) return;
    const bool isByDMA = taskWide.mechanism == kTransferByDMA;
    removeUnbufferedTransfer(status);
    commitChannels(kUpdateFromFIFO,
                   isByDMA ? dmaExpert->getStreamPrimitiveID(status) : userModeStream.getRuntimeID(), status);
    // Must precede both the lookup and getRequestSize, which read the condition chosen here.
    chooseRequestCondition(plan, status);
    checkGranularity(plan, status);
    // Stays in force, with code -1, if the condition matches no row.
    tRequest request{taskWide.requestCondition, -1, 1};
    for (const tRequest& row : requests)
        if (row.condition == taskWide.requestCondition) request = row;

    nQVUJR100::tAO_FIFOSettings& settings = fifo.settings;
    settings.conditionMode = request.code;
    settings.writeSize = getRequestSize(plan);
    // chooseRequestCondition leaves a condition set by the user alone, so such a request can still
    // be larger than the waveform.
    if (!isRegenerationAllowed && plan.getBufferSamples() < settings.writeSize)
        kSource.report(status, -200294, 578);
    settings.fifoDepth = depth;
    settings.totalSamples = getTotalSamples(plan, status);
    settings.regeneration = taskWide.useOnlyOnboardMemory;
    settings.regenerationAllowed = isRegenerationAllowed;
    settings.channels.clear();
    for (const auto& channel : channels) settings.channels.push_back(channel->getIndex());
    // Either builder also fills in the transfer mode and the keys in fifo.settings, so the FIFO is
    // committed after it.
    if (isByDMA)
        buildDMATransfer(plan, status);
    else
        buildInterruptTransfer(plan, request.samples, status);
    fifo.commit(status, 1);
}

void tDeprecatedAODeviceExpert::buildInterruptTransfer(const tPlan& plan, u32 requestedSamples,
                                                       tStatus2& status)
{
    removeDMATransfer(status);
    if (status.code < 0) return;
    const u32 onboardOnly = taskWide.useOnlyOnboardMemory;
    nQVGRORL100::tBufferOutputStreamUserModeSettings& stream = userModeStream.settings;
    stream.setKernelPrimitiveID(kernelModeStream.getRuntimeID());
    stream.setMainBufferSizeInSampleAggregates(plan.bufferSize);
    stream.setSampleAggregateSizeInBytes(plan.channelCount * kBytesPerSample);
    stream.setIsRegenerationFromMainBufferAllowed(isRegenerationAllowed);
    stream.setAccessorDeployment(1);
    stream.setUseOnlyOnboardMemory(onboardOnly);
    // With onboard memory only, neither this path nor describeDMA links the stream to the timing
    // engine's position.
    if (!onboardOnly) {
        stream.setSampleAggregatesProducedPrimitiveID(timing->getEngine().getRuntimeID());
        stream.setSampleAggregatesProducedControlCode(kGetSamplesProduced);
    }
    stream.setDeviceFIFOTransferRequestConditionInBytes(requestedSamples * kBytesPerSample);
    kernelModeStream.settings.setAccessorDeployment(1);
    // Read once, before acceptChanges, because both streams are committed with the same answer.
    const u32 linksChanged = stream.requiresModifiedLinks();
    userModeStream.commit(status, linksChanged);
    stream.acceptChanges();
    kernelModeStream.commit(status, linksChanged);
    kernelModeStream.settings.acceptChanges();
    terminal = makeTerminal({.side = kUserSide,
                             .bytesPerScan = plan.channelCount * kBytesPerSample,
                             .stream = userModeStream.getRuntimeID(),
                             .flavor = bufferFlavor.get()});

    fifo.settings.transferMode = nQVUJP100::kAOByInterrupt;
    fifo.settings.sourceKey = fifo.settings.secondKey = kernelModeStream.getRuntimeID();
}

void tDeprecatedAODeviceExpert::buildDMATransfer(const tPlan& plan, tStatus2& status)
{
    removeInterruptTransfer(status);
    setTransferInterval(plan, status);
    describeDMA(plan, status);
    if (status.code < 0) return;
    usesDMA = true; // also when only some of the settings get into the task
    dmaExpert->build(status);

    fifo.settings.transferMode = nQVUJP100::kAOByDMA;
    fifo.settings.secondKey = dmaExpert->getKernelStreamID(status);
    fifo.settings.sourceKey = dmaExpert->getCoordinatorID(status);
    fifo.settings.dmaChannelKey = dmaExpert->getDMAChannelID(status);
}

// DMA moves whole words of 4 bytes, and whole intervals of the buffer.
void tDeprecatedAODeviceExpert::setTransferInterval(const tPlan& plan, tStatus2& status)
{
    constexpr u32 kWordSize = 4;
    if (status.code < 0) return;
    const i32 attributeID = timing->transferInterval.id;
    const u32 interval = timing->transferInterval.getCoercedValue(status);
    const u32 sampleSize = capabilities->ao->resolutionBits > 16 ? 4 : 2;
    // With 16-bit samples, one channel and an interval of 1 give 2 bytes and are rejected; an
    // interval of 2, or a second channel, gives 4 and passes. The u64 factor keeps the product
    // from being cut to 32 bits.
    if (u64{plan.channelCount} * sampleSize * interval % kWordSize != 0)
        return kSource.report(status, -200917, 701,
                              tReport().property(attributeID, kConflictItem).item(kRejectedItem, interval));
    describeInterval(*dmaExpert, {attributeID, interval, plan.bufferSize}, kSource, 703, status);
}

void tDeprecatedAODeviceExpert::describeDMA(const tPlan& plan, tStatus2& status)
{
    constexpr u32 kRequestMode = 0x10003, kRequestWhenEmpty = 0x1000D, kRequestWhenNotFull = 0x1000C;
    const u32 aggregateSize = plan.channelCount * kBytesPerSample;
    const u32 onboardOnly = taskWide.useOnlyOnboardMemory;
    const bool asksWhenEmpty = taskWide.requestCondition == kOutputEmpty;

    nQVGRODR100::tDMAConfigParamBlock block =
        describeSamples(capabilities->ao->sampleGranularity * kBytesPerSample, aggregateSize, status);
    block.setEnumerated(kRequestMode, asksWhenEmpty ? kRequestWhenEmpty : kRequestWhenNotFull, status);

    using nQVGRODX100::tDMAOption;
    dmaExpert->setDeviceGUID(guid, status);
    dmaExpert->setConfigParamBlock(block, status);
    dmaExpert->setSampleAggregateSizeInBytes(aggregateSize, status);
    dmaExpert->setIsBufferReuseAllowed(isRegenerationAllowed, status);
    dmaExpert->setUseOnlyOnboardMemory(onboardOnly, status);
    // With onboard memory only, the buffer crosses once: the total is its own size and the
    // transfer is not continuous, whatever the acquisition type.
    dmaExpert->setTotalSampleAggregates(
        onboardOnly ? plan.bufferSize : timing->samplesPerChannel.getCoercedValue(status), status);
    dmaExpert->setIsContinuous(!onboardOnly && plan.acquisitionType == kContinuous, status);
    dmaExpert->setSampleAggregatesPerSecond(timing->sampleRate.getCoercedValue(status), status);
    dmaExpert->setBufferSize(plan.bufferSize, status);
    if (onboardOnly) return;
    dmaExpert->setOption(tDMAOption::producedID, timing->getEngine().getRuntimeID(), status);
    dmaExpert->setOption(tDMAOption::producedCode, kGetSamplesProduced, status);
}

// --- unbuffered: the writer's thread fills the converters

void tDeprecatedAODeviceExpert::buildUnbufferedTransfer(const tPlan& plan, tStatus2& status)
{
    refuseMemoryMapping(plan, status);
    removeDMATransfer(status);
    removeInterruptTransfer(status);
    fifo.remove(status);
    if (status.code < 0) return;

    const u32 engine = timing->getEngine().getRuntimeID();
    const bool waits = plan.isClockedWithoutBuffer();
    // A clock wait left from an earlier verification is dropped or reused, and a reused one is
    // given the engine's current id as well.
    if (!waits) clockWaits.reset();
    if (waits && !clockWaits) clockWaits = std::make_unique<tWaitForNextSampleClockExpert>(task);
    if (clockWaits) clockWaits->setRuntimeHandle(engine);

    const bool isHardwareTimed = plan.timing.isHardwareTimed;
    commitChannels(isHardwareTimed ? kUpdateWithClock : kUpdateAtOnce, dacTransfer.getRuntimeID(), status);
    nQVUJR100::tAO_DACTransferSettings& settings = dacTransfer.settings;
    settings.notifyDone = !isAlternateDevice && !isHardwareTimed;
    settings.updateTimingPerSet = plan.timing.updatesTogether;
    settings.useTiming = waits;
    settings.timingSupervisorKey = engine;
    settings.dacSupervisorKeys.clear();
    for (const auto& channel : channels) settings.dacSupervisorKeys.push_back(channel->getDACRuntimeID());
    dacTransfer.commit(status, 1);
    terminal = makeTerminal({.side = kKernelSide,
                             .bytesPerScan = plan.channelCount * kBytesPerSample,
                             .stream = dacTransfer.getRuntimeID(),
                             .flavor = streamFlavor.get(),
                             .isMasked = true});
}

// Writes to mapped memory know no clock.
void tDeprecatedAODeviceExpert::refuseMemoryMapping(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    // A mapping the user asked for is refused only in the two cases below. Otherwise it is coerced
    // to 0 without an error.
    const bool isWanted =
        taskWide.isMemoryMappingSet && channels.front()->isMemoryMapped.getCoercedValue(status) != 0;
    if (isWanted && plan.timing.updatesTogether) return kSource.report(status, -200830, 790);
    if (isWanted && plan.isClockedWithoutBuffer()) return kSource.report(status, -200995, 791);
    clearMemoryMapping(status);
}

// --- what the task no longer needs

void tDeprecatedAODeviceExpert::removeDMATransfer(tStatus2& status)
{
    // Returning on a failed status leaves usesDMA true, so a later call with a good status still
    // releases the transfer. The flag also prevents a release where no build was begun, and a
    // second release.
    if (status.code < 0 || !usesDMA) return;
    dmaExpert->release(status);
    usesDMA = false;
}

void tDeprecatedAODeviceExpert::removeInterruptTransfer(tStatus2& status)
{
    // No flag guards these calls: they also run when neither stream has been committed, for
    // instance in a first verification that picks DMA.
    userModeStream.remove(status);
    kernelModeStream.remove(status);
}

void tDeprecatedAODeviceExpert::removeUnbufferedTransfer(tStatus2& status)
{
    if (status.code < 0) return;
    dacTransfer.remove(status);
    clockWaits.reset();
}
}
