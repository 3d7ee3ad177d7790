// Samples go by DMA into a buffer, out of which the task reads them.
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvx/ai/tAIDeviceExpert.h"
#include "source/qvtarvx/sampleTransfers.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;
using nQVGRODX100::tDMAOption;

constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIDeviceExpert"};

// Does nothing after an error or when no DMA transfer has been added, so the other builds can call
// it unconditionally.
void tAIDeviceExpert::removeDMATransfer(tStatus2& status)
{
    if (status.code < 0 || !dmaTransfer.isAdded()) return;
    // The transfer goes first because its settings hold the channel and coordinator IDs of
    // dmaExpert, which are given up in the next step.
    dmaTransfer.remove(status);
    merged(status, [&](tStatus2& scratch) { dmaExpert->release(scratch); });
}

// The manager of the DMA transfer takes part in control operations of its own on USB only; on
// other buses callers get null and leave the work to dmaExpert.
const tSettingsManagerBase* tAIDeviceExpert::getUSBTransfer() const
{
    return capabilities->bus->kind == kBusUSB ? &dmaTransfer : nullptr;
}

void tAIDeviceExpert::buildDMATransferConfiguration(tPlan& plan, tStatus2& status)
{
    // The other two mechanisms are taken down first, so that the subsystem is left with one way of
    // moving samples.
    removeInterruptTransfer(status);
    removeImmediateTransfers(status);
    // The order of these three matters: this step sets the reference trigger code that describeDMA
    // passes on, and describeEndpoint can change the attribute12288 that is copied into the
    // transfer further down.
    chooseOnboardMemory(plan, status);
    describeDMA(plan, status);
    describeEndpoint(plan, status);
    if (status.code < 0) return;
    dmaExpert->build(status);
    // A default size is known only once dmaExpert has been built, so it is read back here. A size
    // set by the user has already gone the other way, in describeDMA.
    if (bufferSize.isDefaultValueInEffect())
        bufferSize.setCoercedValue(dmaExpert->getBufferSize(status), status);

    const tAISampleCaps& samples = *capabilities->ai->samples;
    nQVUJR100::tAI_DMATransferSettings& transfer = dmaTransfer.settings;
    transfer.deviceFIFOSupervisorIndex = fifo.getRuntimeID();
    transfer.dmaChannelSupervisorIndex = dmaExpert->getDMAChannelID(status);
    transfer.coordinatorSupervisorIndex = dmaExpert->getCoordinatorID(status);
    transfer.bytesPerSample = samples.sampleSize;
    // True for a finite task whose FIFO elements hold more than one sample, for example samples of
    // 2 bytes in elements of 4, unless the samples stay in onboard memory. It relies on
    // doneEvents, which chooseOnboardMemory has set.
    transfer.useAIReadable =
        plan.timing.isFinite && samples.elementSize > samples.sampleSize && !transfer.doneEvents;
    if (getUSBTransfer()) {
        transfer.runtimeData.attribute12288 = plan.transfer.attribute12288.value;
        const tPacketCaps* const packets = capabilities->bus->packets;
        // Endpoint 0 stands in when the board uses no endpoints or has no description of its
        // packets.
        const i32 endpoint = capabilities->usesEndpoints && packets ? packets->endpoints[0] : 0;
        transfer.endpointIdentifier = {guid, nPrimitiveName::KelvaneEndpointManager, endpoint};
    }
    dmaTransfer.commit(status, 1);

    // Comes after describeDMA, which has told dmaExpert the condition as it was wanted. This step
    // may still replace the condition in the plan by kInputNotEmpty.
    setRequestCondition(plan, status);
    subsystem.settings.runtimeData.transferMechanism = nQVUJP100::kDMATransfer;
    plan.stream = dmaExpert->getStreamPrimitiveID(status);
}

// The acquisition may stay in the board's own memory until its reference trigger has ended it.
void tAIDeviceExpert::chooseOnboardMemory(tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    const bool usesOnboardMemory = plan.transfer.requestCondition.value == kInputOnboardMemory;
    // Done events and streaming exclude each other: with onboard memory the first is on and the
    // second off, otherwise the reverse. Both are written on each build, so nothing stays behind
    // from an earlier choice.
    dmaTransfer.settings.doneEvents = usesOnboardMemory;
    dmaExpert->setOption(tDMAOption::streaming, !usesOnboardMemory, status);
    if (!usesOnboardMemory) return;

    const auto rejected = [](i32 id, i32 value) { return nQVKWAL100::tEnumPropertyReportable{id, value}; };
    tReport report;
    report.item(kDeviceItem, guid).newLine();
    // A plan with no pretrigger samples is taken as one without a reference trigger, and is
    // refused.
    if (plan.timing.pretriggerSamples == 0)
        return kSource.report(status, -200864, 2318,
                              report.property(kAIRequestCondition)
                                  .item(kRejectedItem, rejected(kAIRequestCondition, kInputOnboardMemory))
                                  .newLine()
                                  .property(kReferenceTriggerType)
                                  .item(kRejectedItem, rejected(kReferenceTriggerType, kNone)));
    const u32 fifoSize = capabilities->ai->samples->fifoSize;
    const u64 count = plan.timing.samplesPerChannel;
    // The division drops a partial scan: a FIFO of 4096 bytes with 6 bytes per scan holds 682
    // scans, so 682 samples per channel pass and 683 are refused. bytesPerScan must not be zero.
    if (count > fifoSize / plan.bytesPerScan)
        return kSource.report(status, -200865, 2364,
                              report.property(kSamplesPerChannel)
                                  .item(kRejectedItem, count)
                                  .newLine()
                                  .item(kScanSizeItem, plan.bytesPerScan)
                                  .newLine()
                                  .item(kMaximumScansItem, fifoSize / plan.bytesPerScan)
                                  .newLine()
                                  .property(kAIRequestCondition)
                                  .item(kRejectedItem, rejected(kAIRequestCondition, kInputOnboardMemory)));
    // describeDMA reads this code from the plan, which is why it has to run after this method.
    plan.timing.referenceTriggerCode = kOnboardMemoryTrigger;
}

// Tells dmaExpert all it needs before build. Sizes and counts are in scans, each of
// plan.bytesPerScan bytes, not in single samples.
void tAIDeviceExpert::describeDMA(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    const tScanTiming& scans = plan.timing;
    dmaExpert->setDeviceGUID(guid, status);
    dmaExpert->setSampleAggregateSizeInBytes(plan.bytesPerScan, status);
    dmaExpert->setIsContinuous(!scans.isFinite, status);
    dmaExpert->setSampleAggregatesPerSecond(scans.sampleRate.get(status), status);
    dmaExpert->setPretriggerSampleAggregates(scans.pretriggerSamples, status);
    dmaExpert->setTotalSampleAggregates(scans.samplesPerChannel, status);
    dmaExpert->setOption(tDMAOption::requestCondition, plan.transfer.requestCondition.value, status);
    dmaExpert->setOption(tDMAOption::attribute10894, plan.transfer.attribute10894.value, status);
    dmaExpert->setOption(tDMAOption::referenceTrigger, scans.referenceTriggerCode, status);

    const u32 size = bufferSize.getCoercedValue(status);
    // The transfer interval is described together with the buffer size in force, be it a default
    // or the user's.
    describeInterval(*dmaExpert, {kInputTransferInterval, scans.transferInterval, size}, kSource, 2498,
                     status);
    // Only a size set by the user is imposed. Without one dmaExpert picks its own during build,
    // and buildDMATransferConfiguration reads it back.
    if (bufferSize.isAttributeValueSet()) dmaExpert->setBufferSize(size, status);
    dmaExpert->setIsBufferReuseAllowed(overwriteMode.getCoercedValue(status) == kOverwrite, status);
    dmaExpert->setOption(tDMAOption::transferMode, 3, status);

    const u32 elementSize = capabilities->ai->samples->elementSize;
    dmaExpert->setConfigParamBlock(describeSamples(elementSize, plan.bytesPerScan, status), status);
}

// What the hardware wants to know besides, where the bus moves packets.
void tAIDeviceExpert::describeEndpoint(tPlan& plan, tStatus2& status)
{
    constexpr u32 kLastVariant = 2;
    const tBusCaps& bus = *capabilities->bus;
    const bool isUSB = bus.kind == kBusUSB, hasPretrigger = plan.timing.pretriggerSamples != 0;
    const auto tell = [&](std::initializer_list<u32> values) {
        // All values go out under the same option, so nothing but their order tells them apart. A
        // USB board without pretrigger samples, with samples of 2 bytes, variant 1 and packets
        // sends attribute12288, 0, 255, 2, 1 and word6.
        for (const u32 value : values) dmaExpert->setOption(tDMAOption::endpoint, value, status);
    };
    if (!isUSB && bus.kind != kBusKind9) return;
    u32& attribute12288 = plan.transfer.attribute12288.value;
    // The board's own value overrides the one in the plan, and is written back there because the
    // USB transfer takes it from the plan later.
    if (isUSB && hasPretrigger) attribute12288 = capabilities->ai->transfers->attribute6284;
    if (isUSB) tell({attribute12288, hasPretrigger});
    tell({255, capabilities->ai->samples->sampleSize});
    if (bus.variant <= kLastVariant) tell({bus.variant});
    if (!isUSB) tell({11, 1});
    if (isUSB && bus.packets) tell({bus.packets->word6});
}

// When the FIFO asks for a transfer.
void tAIDeviceExpert::setRequestCondition(tPlan& plan, tStatus2& status)
{
    enum tCode : i32 { kNotEmpty = 0, kHalfFull = 1, kAtEnd = 3, kThreshold = 4 };
    if (status.code < 0) return;
    const u32 capability = capabilities->ai->transfers->requestCondition;
    i32& condition = plan.transfer.requestCondition.value;
    // Any condition not matched below ends as kNotEmpty.
    i32 code = kNotEmpty;
    if (condition == kInputOnboardMemory) code = kAtEnd;
    if (condition == kInputCustomThreshold) code = kThreshold;
    // Half full needs a board that is capable of it. Without that the code stays kNotEmpty, and
    // the next step corrects the plan to say so.
    if (capability && (condition == kInputHalfFull || condition == kInputHalfFullOrMore)) code = kHalfFull;
    if (code == kNotEmpty) condition = kInputNotEmpty;

    // The FIFO counts in words of 4 bytes.
    const u32 sampleSize = capabilities->ai->samples->sampleSize;
    u32& threshold = plan.transfer.requestThreshold.value;
    // Rounds up to whole words, in 64 bits so that the product cannot wrap. 5 samples of 2 bytes
    // are 10 bytes, which take (10 + 3) / 4 = 3 words, and the threshold is then reported as 3 * 4
    // / 2 = 6 samples.
    const u64 level = (u64{threshold} * sampleSize + 3) / 4;
    // Rounding up can pass the range of 32 bits: 0xFFFFFFFF samples of 1 byte become 0x100000000,
    // hence the cap.
    threshold = static_cast<u32>(std::min<u64>(level * 4 / sampleSize, 0xFFFFFFFF));

    fifo.settings.runtimeData = {
        .conditionSelect = code, .requestLevel = static_cast<u32>(level), .conditionCapability = capability};
    fifo.commit(status);
}
}
