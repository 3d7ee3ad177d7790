// Samples go straight to the reader, who asks for them or waits for each sample clock.
#include "source/qvtarvx/ai/tAIDeviceExpert.h"
#include "source/qvtarvx/sampleTransfers.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;

constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIDeviceExpert"};

// Clears both kinds of immediate transfer together with the clock waits, which serve
// hardware-timed single point alone.
void tAIDeviceExpert::removeImmediateTransfers(tStatus2& status)
{
    immediateTransfer.remove(status);
    immediateDMATransfer.remove(status);
    removeClockWaits(status);
}

void tAIDeviceExpert::removeClockWaits(tStatus2& status)
{
    clockWaits.remove(status);
    // The expert itself is kept for the next single point task. It just loses its handle, which
    // would otherwise name a manager that has been removed.
    if (clockWaitExpert) clockWaitExpert->setRuntimeHandle(kNoRuntimeID);
}

// Builds one of two managers, with or without DMA. Both have the same type of settings, so
// everything after the choice fills in whichever was taken, and the other one is removed.
void tAIDeviceExpert::buildImmediateTransferConfiguration(tPlan& plan, tStatus2& status)
{
    removeInterruptTransfer(status);
    removeDMATransfer(status);
    const bool isDMA = plan.isBy(kTransferByDMA), isSinglePoint = plan.timing.isHardwareTimedSinglePoint;
    // An immediate transfer by DMA needs a sample clock. The error is noted here, and the method
    // leaves a little further down, before any settings are touched.
    if (isDMA && !plan.isClocked()) kSource.report(status, -200734, 1651, tReport().item(kDeviceItem, guid));
    auto& manager = isDMA ? immediateDMATransfer : immediateTransfer;
    (isDMA ? immediateTransfer : immediateDMATransfer).remove(status);
    if (status.code < 0) return;

    nQVUJR100::tAIImmediateTransferSettings& transfer = manager.settings;
    const double rate = plan.timing.sampleRate.valueOr(0.0); // 0.0: that of an external clock is unknown
    transfer.onDemand = !plan.isClocked();
    const tAITimingCaps& converters = *capabilities->ai->timing;
    // Just reads on demand from a board without a scan list are counted; for all others the
    // counters and limits are zero.
    const bool isCounted = transfer.onDemand && !converters.frontEnd->hasScanList;
    transfer.counterA = transfer.counterB = isCounted ? converters.converter->extraSamples : 0;
    transfer.limitA = transfer.limitB = isCounted ? capabilities->ai->divisors->minimumSamples : 0;
    // In seconds: a clock of 1000 scans per second gives 0.001. Zero stands for a task on demand
    // or for an unknown rate, and keeps the division from meeting a rate of 0.
    transfer.samplePeriod = tSSTimeAbsolute(plan.isClocked() && rate > 0.0 ? 1.0 / rate : 0.0);
    transfer.newestScanOnly = isSinglePoint;
    // Must come before configureSinglePoint, which may turn the check on again.
    transfer.lateCheck = 0;
    if (isSinglePoint)
        configureSinglePoint(transfer, status);
    else
        removeClockWaits(status);
    transfer.waitMode = chooseReadWait(isSinglePoint, status);

    // The transfer tells the timed loop of the end of a scan, the timing engine of its start.
    const bool tellsLoop = plan.timing.signalKind == nQVUJP100::kScanEndLoop;
    transfer.schedulerKey = tellsLoop ? plan.timing.signalValue : nQVUJR100::kNotSet;
    transfer.signalKind = tellsLoop ? nQVUJP100::kScanEndLoop : nQVUJP100::kNoTimedLoop;
    plan.clearsSignal = tellsLoop && isDMA;
    transfer.bytesPerScan = plan.bytesPerScan;
    // The flag is true when the key of the timed loop differs from the last one committed.
    // lastSignal follows only after success, so a failed commit is repeated with the flag still
    // set.
    manager.commit(status, transfer.schedulerKey != lastSignal);
    if (status.code >= 0) lastSignal = transfer.schedulerKey;

    // Wipes the request condition and thresholds that an earlier DMA or interrupt build may have
    // left in the FIFO's settings.
    fifo.settings.runtimeData = {};
    fifo.commit(status);
    subsystem.settings.runtimeData.transferMechanism =
        isDMA ? nQVUJP100::kImmediateDMATransfer : nQVUJP100::kImmediateTransfer;
    plan.stream = manager.getRuntimeID();
    // getStreamTerminals hands this out, since no DMA transfer is added now.
    terminal = makeTerminal({kKernelSide, plan.bytesPerScan, plan.stream, streamFlavor.get()});
}

// Hardware-timed single point: a loop waits for each sample clock and reads its scan.
void tAIDeviceExpert::configureSinglePoint(nQVUJR100::tAIImmediateTransferSettings& transfer,
                                           tStatus2& status)
{
    constexpr u32 kLeastLimit = 10;
    const i32 waitMode = getTimingValue<i32>(kClockWaitMode, status);
    const u32 lateIsWarning = getTimingValue<u32>(kLateIsWarning, status);
    auto* const limit =
        castToAttributeChecked<tAttribute<u32>>(timing->getAttribute(kInitialSamples, status), status);
    // limit comes from a lookup and a cast that both report into status, so it is not touched
    // before this test.
    if (status.code < 0) return;
    // The limit is raised to at least 10: a user's 3 becomes 10, while 25 stays 25. The coerced
    // value is then used for the reads and for the clock waits alike.
    limit->setCoercedValue(std::max(limit->getUserDesiredValue(), kLeastLimit), status);

    // Only a read wait mode set by the user can conflict with the clock's. A default is filled in
    // afterwards by chooseReadWait.
    const bool readsByInterrupt =
        readWaitMode.isAttributeValueSet() && readWaitMode.getCoercedValue(status) == kWaitForInterrupt;
    if (readsByInterrupt && waitMode != kWaitForInterrupt)
        return kSource.report(status, -200989, 1826,
                              tReport()
                                  .enumConflict(kClockWaitMode, waitMode)
                                  .enumConflict(readWaitMode.id, kWaitForInterrupt));

    transfer.lateCheck = checksLateReads.getCoercedValue(status) != 0;
    transfer.lateLimit = limit->getCoercedValue(status);
    transfer.lateIsWarning = lateIsWarning;
    clockWaits.settings.polling = waitMode == kPoll;
    clockWaits.settings.checkAfterCount = transfer.lateLimit;
    clockWaits.settings.lateIsWarning = static_cast<i32>(lateIsWarning);
    clockWaits.settings.skipWaitSetup = isAlternateDevice;
    clockWaits.commit(status);
    // Made once and reused by later builds, which merely give it the new handle. The handle is set
    // after the commit of clockWaits.
    if (!clockWaitExpert) clockWaitExpert = std::make_unique<tWaitForNextSampleClockExpert>(task);
    clockWaitExpert->setRuntimeHandle(clockWaits.getRuntimeID());
}

// How a read waits for its scan, as the transfer's settings say it.
u32 tAIDeviceExpert::chooseReadWait(bool isSinglePoint, tStatus2& status)
{
    enum tCode : u32 { kPolls = 1, kBlocks = 2, kYields = 3 };
    // The default depends on the kind of task: interrupt for single point, polling for the rest.
    // It is stored as a coerced value, so a reader of the attribute sees what is in force.
    if (readWaitMode.isDefaultValueInEffect())
        readWaitMode.setCoercedValue(isSinglePoint ? kWaitForInterrupt : kPoll, status);
    switch (readWaitMode.getCoercedValue(status)) {
    case kWaitForInterrupt: return kBlocks;
    case kPoll: return kPolls;
    case kYield: return kYields;
    }
    // An unknown mode is an error, yet the caller still needs a code to put into the settings.
    kSource.report(status, -50003, 1921);
    return kPolls;
}
}
