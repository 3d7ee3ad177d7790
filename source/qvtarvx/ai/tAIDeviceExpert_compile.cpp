// A verification: from what the user asked for to how the samples travel.
#include "includes/qvhavr/toInteger.h"
#include "source/qvtarvx/ai/tAIDeviceExpert.h"
#include "source/qvtarvx/sampleTransfers.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIDeviceExpert"};
}

// Works in two passes over the timing: a rough estimate lets the scan list be built, and the
// finished list then allows the exact verification. The transfer is settled next, and only after
// that are settings committed.
void tAIDeviceExpert::compile(tStatus2& status)
{
    if (!isReady(status)) return;
    allocating(status.code, [&] {
        const u32 channelCount = static_cast<u32>(digitizer->getChannels().size());
        // The scan list needs a timing type and a rate, while the exact timing needs the request
        // from that list. The estimate breaks this circle.
        const tSampleRateEstimate estimate = timing->estimateSampleRate(channelCount, status);
        tAIScan scan =
            digitizer->buildScanList({.triggerSources = timing->getAnalogTriggerSourceAttributes(status),
                                      .sampleTimingType = estimate.sampleTimingType,
                                      .sampleRate = estimate.sampleRate},
                                     status);
        // The plan holds a reference to `scan.transfer`, so what the verification fills in lands
        // in the scan itself, and `scan` has to live as long as the plan.
        tPlan plan{scan.transfer, timing->verifySampleTiming(scan.request, status),
                   scan.request.channelCount};
        if (status.code >= 0) verifyDataTransfer(plan, status);
        if (status.code < 0) return;

        // Has to follow `verifyDataTransfer`, which settles attribute 6284 and lets the transfer
        // builders change `clearsSignal`.
        timing->commitSettings(plan.transfer.attribute6284.value != 0, plan.clearsSignal, status);
        subsystem.settings.startAllowed = timing->needsStartControlOperation(status);
        subsystem.commit(status);
        setConversionOffsets(plan.timing, status);
        if (accessories) accessories->clear(status);
        const tAISampleCaps& samples = *capabilities->ai->samples;
        // Integer division, so the remainder is lost: a FIFO size of 4096 with a sample size of 2
        // and 3 channels gives 2048, then 682 for each channel.
        onboardBufferSize.setCoercedValue(samples.fifoSize / samples.sampleSize / plan.channelCount, status);
        if (shuntRoute) digitizer->routeShuntTerminals(*shuntRoute, status);
    });
}

// From the start of the scan to the conversion of each channel.
void tAIDeviceExpert::setConversionOffsets(const tScanTiming& scanTiming, tStatus2& status)
{
    // With a delay of 10 µs and a convert rate of 100 kHz the channels get 10, 20 and 30 µs. If
    // the rate is unknown, the first channel still gets the delay and the later ones get an
    // unknown offset. The channels must already stand in scan order.
    f64k offset = scanTiming.convertDelay;
    for (const auto& channel : digitizer->getChannels()) {
        channel->setConversionTimeOffset(offset, status);
        offset = offset.isKnown() && scanTiming.convertRate.isKnown()
                     ? f64k(offset.valueOr(0.0) + 1.0 / scanTiming.convertRate.valueOr(0.0))
                     : f64k();
    }
}

void tAIDeviceExpert::verifyDataTransfer(tPlan& plan, tStatus2& status)
{
    tAITransferSettings& transfer = plan.transfer;
    startAnew(status, overwriteMode);
    restoreRequestCondition(transfer, status);
    // Only a provisional zero. The buffer checks read this value and should object to nothing but
    // a user's choice; the real default depends on whether there is a buffer and is filled in
    // after that is known.
    if (!transfer.attribute6284.isSet) transfer.attribute6284.value = 0;
    // Has to precede the checks and `chooseBuffer`, which all decide by the mechanism.
    if (!transfer.mechanism.isSet) transfer.mechanism.value = getDefaultTransferMechanism(plan);
    checkRequestCondition(plan, status);
    checkPacketBus(plan, status);
    const bool isBuffered = chooseBuffer(plan, status);
    configureReadWaitMode(plan, isBuffered, status);
    if (status.code < 0) return;

    if (!transfer.attribute6284.isSet)
        transfer.attribute6284.value = getDefaultAttribute6284(plan, isBuffered);
    // The raw sample size depends on the buffering and the mechanism, so the sum can only be
    // formed now that both are fixed. The transfer builders get it in the plan.
    for (const auto& channel : digitizer->getChannels())
        plan.bytesPerScan += channel->updateRawSampleSize(isBuffered, transfer.mechanism.value, status);
    if (!isBuffered) {
        buildImmediateTransferConfiguration(plan, status);
    } else {
        if (overwriteMode.isDefaultValueInEffect()) {
            // Example: a finite task with 100 pretrigger samples overwrites, because it has to run
            // on until the trigger comes, unless the request condition is `kInputOnboardMemory`. A
            // continuous task overwrites by default in any case.
            const bool isKept =
                plan.timing.isFinite && (plan.timing.pretriggerSamples == 0 ||
                                         transfer.requestCondition.value == kInputOnboardMemory);
            overwriteMode.setCoercedValue(isKept ? kDoNotOverwrite : kOverwrite, status);
        }
        // A buffered transfer is laid out for the highest rate possible when the actual one is
        // unknown, as it may be with an external clock.
        if (!plan.timing.sampleRate.isKnown()) plan.timing.sampleRate = plan.timing.maximumSampleRate;
        // Every other mechanism that gets here with a buffer takes the DMA path, `kTransferAsDMA`
        // included.
        if (plan.isBy(kTransferByInterrupt))
            buildInterruptTransferConfiguration(plan, status);
        else
            buildDMATransferConfiguration(plan, status);
    }

    // Comes last because the scaling refers to `plan.stream`, which is still `kNoRuntimeID` before
    // one of the builders has run.
    u32 byteOffset = 0;
    for (const auto& channel : digitizer->getChannels()) {
        channel->setTaskWideDataTransferValues(transfer, status);
        channel->buildInputScaling(plan.stream, byteOffset, status);
    }
}

// An earlier transfer may have put its own condition in place of the user's.
void tAIDeviceExpert::restoreRequestCondition(tAITransferSettings& transfer, tStatus2& status) const
{
    // Fills in the value but leaves `isSet` alone, so that `checkRequestCondition` can still tell
    // a default from a choice. If several channels carry a user's condition, the last one in the
    // list wins.
    if (!transfer.requestCondition.isSet) transfer.requestCondition.value = kInputNotEmpty;
    for (const auto& channel : digitizer->getChannels()) {
        auto* const condition =
            castToAttribute<tAttribute<i32>>(channel->queryChannelAttributePtr(kAIRequestCondition, status));
        if (condition && condition->isSetByUser())
            transfer.requestCondition.value = condition->getUserDesiredValue();
    }
}

// The order of the tests matters. On-demand timing or a buffer size of 0 set by the user means
// immediate transfer on any bus; hardware-timed single point is decided next, and only then does
// the bus choose between its buffered mechanisms.
i32 tAIDeviceExpert::getDefaultTransferMechanism(const tPlan& plan) const
{
    const tBusCaps& bus = *capabilities->bus;
    const bool isUnbuffered = bufferSize.isAttributeValueSet() && bufferSize.getUserDesiredValue() == 0;
    if (!plan.isClocked() || isUnbuffered) return kTransferImmediate;
    if (plan.timing.isHardwareTimedSinglePoint)
        return capabilities->ai->transfers->singlePointDMA ? kTransferByDMA : kTransferImmediate;
    if (bus.packets) return kTransferAsDMA;
    return bus.hasOutputDMA ? kTransferByDMA : kTransferByInterrupt;
}

// Yields 0 or 1. With a buffer the bus alone decides; without one the board's transfer
// capabilities do, separately for immediate transfer and DMA. Any other unbuffered mechanism gives
// 0.
u32 tAIDeviceExpert::getDefaultAttribute6284(const tPlan& plan, bool isBuffered) const
{
    const tAITransferCaps& transfers = *capabilities->ai->transfers;
    if (isBuffered) return capabilities->bus->buffersAttribute6284 != 0;
    if (plan.isBy(kTransferImmediate)) return transfers.attribute6284 != 0;
    return plan.isBy(kTransferByDMA) && transfers.attribute6284ByDMA;
}

void tAIDeviceExpert::checkRequestCondition(const tPlan& plan, tStatus2& status) const
{
    const tAITransferSettings& transfer = plan.transfer;
    // A custom condition needs a threshold, and a threshold needs a condition that was set
    // explicitly. Either of them is accepted with `kTransferByDMA` only. Boards without the
    // request-condition capability skip these tests.
    const bool hasThreshold = transfer.requestThreshold.isSet,
               needsThreshold = transfer.requestCondition.value == kInputCustomThreshold;
    if (capabilities->ai->transfers->requestCondition) {
        if (hasThreshold && !transfer.requestCondition.isSet)
            kSource.report(status, -200944, 1165, tReport().property(kAIRequestCondition, kMissingItem));
        if (needsThreshold && !hasThreshold)
            kSource.report(status, -200943, 1171, tReport().property(kAIRequestThreshold, kMissingItem));
        if ((hasThreshold || needsThreshold) && !plan.isBy(kTransferByDMA))
            kSource.report(status, -200945, 1178, tReport().property(kAITransferMechanism));
    }
    // Attributes 10894 and 12288 are accepted on USB only; elsewhere setting one is an error,
    // whatever its value.
    if (capabilities->bus->kind == kBusUSB) return;
    if (transfer.attribute10894.isSet) kSource.report(status, -201262, 1190, tReport().property(10894));
    if (transfer.attribute12288.isSet) kSource.report(status, -201262, 1201, tReport().property(12288));
}

// Buses that move packets cannot follow single samples.
void tAIDeviceExpert::checkPacketBus(const tPlan& plan, tStatus2& status)
{
    const tBusKind bus = capabilities->bus->kind;
    if (status.code < 0 || (bus != kBusUSB && bus != kBusKind9)) return;
    const bool isUnbuffered = bufferSize.isAttributeValueSet() && bufferSize.getUserDesiredValue() == 0;
    const i32 mechanism = plan.transfer.mechanism.value;
    tConflictReport report;
    report.enumeration(kSampleTimingType, plan.timing.sampleTimingType);
    // At most one conflict is reported. A clocked task needs a buffer and a mechanism other than
    // immediate, while an on-demand task that refuses a buffer must use immediate transfer. An
    // on-demand task that leaves the size open is caught later, in `chooseBuffer`.
    if (plan.isClocked() && isUnbuffered)
        kSource.report(status, -201025, 1221, report.attribute(bufferSize));
    else if (plan.isClocked() && mechanism == kTransferImmediate)
        kSource.report(status, -201026, 1230, report.enumeration(kAITransferMechanism, mechanism));
    else if (!plan.isClocked() && isUnbuffered && mechanism != kTransferImmediate)
        kSource.report(status, -200218, 1240, report.enumeration(kAITransferMechanism, mechanism));
}

// --- the buffer

// The user may ask for one or refuse it; else every task with a sample clock has one, as long as it does not
// want its samples at once.
bool tAIDeviceExpert::chooseBuffer(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return false;
    // A size set by the user is never replaced, only checked against the rest of the plan. Even
    // when that check fails, the answer follows the user's wish and the error stands in the
    // status.
    if (bufferSize.isAttributeValueSet()) {
        const bool isWanted = bufferSize.getCoercedValue(status) != 0;
        if (isWanted)
            checkOwnBuffer(plan, status);
        else
            checkUnbuffered(plan, status);
        return isWanted;
    }

    tConflictReport report;
    if (plan.isClocked() && !plan.isBy(kTransferImmediate) && !plan.timing.isHardwareTimedSinglePoint) {
        setDefaultBufferSize(plan.timing, status);
        // At this point the attribute is nonzero only if it was set before the defaults, so this
        // refuses a request and not a default.
        if (plan.transfer.attribute6284.value && !capabilities->bus->buffersAttribute6284)
            kSource.report(status, -200260, 1281,
                           report.value(6284, plan.transfer.attribute6284.value)
                               .enumeration(kAITransferMechanism, plan.transfer.mechanism.value)
                               .enumeration(kSampleTimingType, plan.timing.sampleTimingType)
                               .value(bufferSize.id, tWString(u"-")));
        return true;
    }
    // Recorded as 0 so that anyone who reads the size later sees that there is no buffer.
    bufferSize.setCoercedValue(0, status);
    if (!plan.isClocked() && !plan.isBy(kTransferImmediate))
        kSource.report(status, -200218, 1297,
                       report.enumeration(kSampleTimingType, plan.timing.sampleTimingType)
                           .enumeration(kAITransferMechanism, plan.transfer.mechanism.value));
    checkUnbuffered(plan, status);
    return false;
}

// Stops at the first conflict. A buffer goes only with a sample clock, a mechanism other than
// immediate and a task that is not hardware-timed single point.
void tAIDeviceExpert::checkOwnBuffer(const tPlan& plan, tStatus2& status)
{
    tConflictReport report;
    report.attribute(bufferSize);
    if (plan.transfer.attribute6284.value && !capabilities->bus->buffersAttribute6284)
        return kSource.report(status, -200215, 1310, report.value(6284, plan.transfer.attribute6284.value));
    if (!plan.isClocked())
        return kSource.report(status, -200217, 1317,
                              report.enumeration(kSampleTimingType, plan.timing.sampleTimingType));
    if (plan.isBy(kTransferImmediate))
        return kSource.report(status, -200847, 1324,
                              report.enumeration(kAITransferMechanism, kTransferImmediate));
    if (plan.timing.isHardwareTimedSinglePoint)
        kSource.report(status, -200690, 1331,
                       report.enumeration(kAcquisitionType, kHardwareTimedSinglePoint));
}

void tAIDeviceExpert::checkUnbuffered(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    const tAITransferSettings& transfer = plan.transfer;
    // Both attributes apply to buffered transfers only. `checkRequestCondition` has already
    // refused them on other buses, so this matters for USB.
    if (transfer.attribute10894.isSet) kSource.report(status, -200455, 1344, tReport().property(10894));
    if (transfer.attribute12288.isSet) kSource.report(status, -200455, 1352, tReport().property(12288));
    if (plan.isBy(kTransferByInterrupt))
        return kSource.report(
            status, -200845, 1361,
            tConflictReport().enumeration(kAITransferMechanism, kTransferByInterrupt).attribute(bufferSize));
    // DMA without a buffer is a capability of its own, apart from the `singlePointDMA` that picks
    // the default mechanism.
    if (plan.isBy(kTransferByDMA) && !capabilities->ai->transfers->immediateDMA)
        return kSource.report(status, -200734, 1372, tReport().item(kDeviceItem, guid));
    if (plan.timing.pretriggerSamples != 0) // the scans before the trigger have to be kept somewhere
        kSource.report(
            status, -200077, 1540,
            tConflictReport()
                .enumeration(kReferenceTriggerType, getTimingValue<i32>(kReferenceTriggerType, status))
                .enumeration(kAITransferMechanism, transfer.mechanism.value));
}

void tAIDeviceExpert::setDefaultBufferSize(const tScanTiming& scanTiming, tStatus2& status)
{
    constexpr u64 kLeast = 34, kMost = 0xFFFFFFFF, kWithoutRate = 10000;
    // Finite tasks of 10 and 1000 samples get 34 and 1000 scans. A continuous task of 1000 samples
    // with an unknown rate gets 10000, one of 50000 keeps 50000. The clamp comes before the cast,
    // so a huge count ends at the largest u32 instead of wrapping around.
    u64 size = scanTiming.samplesPerChannel;
    if (!scanTiming.isFinite) {
        const f64k& rate = scanTiming.sampleRate;
        size = std::max(size, rate.isKnown()
                                  ? nQVFENQ200::getDefaultContinuousBufferSize(rate.valueOr(0.0), status)
                                  : kWithoutRate);
    }
    bufferSize.setCoercedValue(static_cast<u32>(std::clamp(size, kLeast, kMost)), status);
}

// How a read waits for samples to come into the buffer. Readers without one wait for the board itself.
void tAIDeviceExpert::configureReadWaitMode(const tPlan& plan, bool isBuffered, tStatus2& status)
{
    if (status.code < 0) return;
    const i32 mechanism = plan.transfer.mechanism.value, timingType = plan.timing.sampleTimingType;
    const bool isSet = readWaitMode.isAttributeValueSet();
    if (!isSet && isBuffered) readWaitMode.setCoercedValue(kSleep, status);
    const i32 mode = readWaitMode.getCoercedValue(status);
    if (!isBuffered) {
        // Only an explicit wish to sleep is refused. No default is set for unbuffered reads here,
        // so a mode that nobody chose raises no error.
        if (isSet && mode == kSleep)
            kSource.report(
                status, -200924, 2846,
                tReport()
                    .item(kRejectedItem, nQVKWAL100::tEnumPropertyReportable{readWaitMode.id, mode})
                    .item(kAllowedModesItem, std::vector<i32>{kWaitForInterrupt, kPoll, kYield})
                    .enumeration(kSampleTimingType, timingType)
                    .enumeration(kAITransferMechanism, mechanism)
                    .attribute(bufferSize));
        return;
    }
    // The reverse of the unbuffered case: waiting for an interrupt is refused here, while sleeping
    // is the default.
    if (mode == kWaitForInterrupt)
        return kSource.report(status, -200691, 2776,
                              tConflictReport()
                                  .attribute(readWaitMode)
                                  .enumeration(kSampleTimingType, timingType)
                                  .enumeration(kAITransferMechanism, mechanism)
                                  .attribute(bufferSize));

    const nQVGROL100::tBehavior behavior = getWaitBehavior(mode);
    // Seconds become whole milliseconds, rounded down: 0.0025 s gives 2.
    const u32 sleepTime = floorToU32WithTolerance(readSleepTime.getCoercedValue(status) * 1000.0);
    // The settings must go to whoever serves the reader: the user-mode stream for interrupts, the
    // DMA expert for every other buffered mechanism.
    if (mechanism == kTransferByInterrupt) {
        userModeStream.settings.setBehavior(behavior);
        userModeStream.settings.setSleepTime(sleepTime);
    } else {
        dmaExpert->setWaitBehavior(behavior, status);
        dmaExpert->setSleepTime(sleepTime, status);
    }
}
}
