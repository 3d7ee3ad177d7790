/*
 * Copies analog-input scans from the device FIFO into the caller's buffer during the read call,
 * waiting in the way that was chosen at commit. The state climbs from released through reserved,
 * prepared and committed to armed, and lowerTo takes it back down through the matching steps. A
 * commit copies the options into plan, which the reads follow, while run holds the progress,
 * including the samples of an unfinished group that the next read picks up. The timing
 * controller's callbacks count last conversions and tell the end of the run; disarm and abortWait
 * break off a read that is waiting.
 */
#include "source/qvtarvp/ai/tBaseAIImmediateTransferPrimitive.h"

#include "includes/qvpellox/tDeviceGUIDStatusDescriptionISRSafe.h"
#include "platform/qvvoskp/softwareActions.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
using nQVUJR100::nQVPELLOX_1_0::tDeviceGUIDStatusDescriptionISRSafe;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAIImmediateTransferPrimitive"};
}

// With an elementSize of 4 and a sampleSize of 2, extraReads is 4 / 2 - 1 = 1. Equal sizes give 0,
// and readAvailable then makes no extra attempt. The sampleSize must not be zero.
tBaseAIImmediateTransferPrimitive::tBaseAIImmediateTransferPrimitive(const tAITransferPartners& partners,
                                                                     tBaseAI_WFNSCPrimitive& wfnscPrimitive,
                                                                     const tAICaps& caps)
    : tAITransferPartners(partners),
      wfnscPrimitive(wfnscPrimitive),
      bytesPerSample(caps.samples->sampleSize),
      extraReads(caps.samples->elementSize / caps.samples->sampleSize - 1),
      scansInConverter(caps.timing->converter->extraSamples)
{
}

tBaseAIImmediateTransferPrimitive::~tBaseAIImmediateTransferPrimitive()
{
    // Going all the way down takes this object off the timing controller's list, so that no
    // interrupt reaches a transfer that is gone.
    lowerTo(kTransferReleased);
}

void tBaseAIImmediateTransferPrimitive::lowerTo(tTransferState wanted)
{
    using tSelf = tBaseAIImmediateTransferPrimitive;
    lowerTransfer<tSelf>(*this, state, wanted,
                         {&tSelf::disarm, &tSelf::uncommit, &tSelf::unprepareCommit, &tSelf::onRelease});
}

void tBaseAIImmediateTransferPrimitive::onReserve(tStatus2& status)
{
    if (status.code >= 0) state = kTransferReserved;
}

void tBaseAIImmediateTransferPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    // A repeated commit first undoes the earlier one, and with it the observer that is about to be
    // added again.
    lowerTo(kTransferReserved);
    forgetLastRun(); // it may have been another task's, with longer scans
    timingController.addLastConvertObserver(this, status);
    copySettings();
    buildGroups(status);
    createWaiter(status);
    state = kTransferPrepared;
    // A failed commit ends in the reserved state, without waiter or observer. The undoing works on
    // a status of its own, so the error that caused it is kept.
    if (status.code < 0) dropped([&](tStatus2& scratch) { unprepareCommit(scratch); });
}

void tBaseAIImmediateTransferPrimitive::commitTransfer(tStatus2& status)
{
    if (status.code >= 0) state = kTransferCommitted;
}

void tBaseAIImmediateTransferPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    forgetLastRun();
    if (waiter) waiter->prepare(); // the end of the last run has woken it
    run.end.begin();
    firstReadPending = true;
    // This comes last because read goes by the state: by now the old counts, the leftover bytes
    // and a stale signal are gone.
    state = kTransferArmed;
}

void tBaseAIImmediateTransferPrimitive::forgetLastRun()
{
    abortRequested = false;
    run.scansRead = run.readCount = run.lastConvertCount = 0;
    run.group = run.samplesMissing = 0; // it may have ended within a scan
    run.leftover.clear();
}

void tBaseAIImmediateTransferPrimitive::start(tStatus2& status)
{
    kSource.unsupported(status, 1082);
}

void tBaseAIImmediateTransferPrimitive::stop(tStatus2& status)
{
    if (status.code < 0) return;
    if (plan.options.startsScans || plan.endsOnce) tellDone(status);
}

void tBaseAIImmediateTransferPrimitive::disarm(tStatus2&)
{
    // The state changes before the wake-up, so that a read which wakes finds the run over and
    // begins no further scan.
    state = kTransferCommitted;
    abortWait();
}

void tBaseAIImmediateTransferPrimitive::uncommit(tStatus2&)
{
    state = kTransferPrepared;
}

void tBaseAIImmediateTransferPrimitive::unprepareCommit(tStatus2&)
{
    waiter.reset();
    timingController.removeLastConvertObserver(this);
    state = kTransferReserved;
}

void tBaseAIImmediateTransferPrimitive::onRelease(tStatus2&)
{
    state = kTransferReleased;
}

void tBaseAIImmediateTransferPrimitive::abortWait()
{
    // The flag is raised before the signal. A blocked reader then finds it set on waking and
    // leaves readGroup instead of looking for more samples.
    abortRequested = true;
    if (waiter) waiter->wake();
}

void tBaseAIImmediateTransferPrimitive::setTimeout(u32 value, u32 unit, tStatus2& status)
{
    if (status.code >= 0) tWaitTimeout().set(value, unit, &status.code);
}

void tBaseAIImmediateTransferPrimitive::copySettings()
{
    const tAITimingRecord& timing = timingController.getTiming();
    plan.options = options;
    plan.endsOnce = !timing.retriggered;
    plan.isLimited =
        timing.timingMode == kSampleClocked && timing.acquisitionMode == kFiniteAcquisition && plan.endsOnce;
    // With 1000 posttrigger samples and 2 scans staying in the converter, a finite run is read to
    // its end after 998 scans.
    plan.scansInRun = timing.posttriggerSamples - scansInConverter;
}

void tBaseAIImmediateTransferPrimitive::createWaiter(tStatus2& status)
{
    const tGUID& device = bus.getDeviceGUID();
    allocating(status.code, [&] {
        switch (waitMode) {
        case kDoNotWait: waiter = std::make_unique<tNoneWaiter>(); break;
        case kPoll: waiter = std::make_unique<tNopWaiter>(); break;
        case kYield: waiter = std::make_unique<tYieldWaiter>(); break;
        case kBlock:
            waiter = std::make_unique<tBlockingWaiter>(device, timingController, timeout, status);
            break;
        default: waiter.reset(); // reads are refused
        }
    });
}

// Splits a scan into the parts that readGroup delivers whole. Three entries that count one sample
// each, the last of them marked lastOfGroup, make {1, 1, 1} if each entry ends a scan and {3} if
// the group or the whole list does. Another scan-end source leaves the list empty, and read then
// answers -50150.
void tBaseAIImmediateTransferPrimitive::buildGroups(tStatus2& status)
{
    const auto add = [&](u32 samples, u32 line) {
        kSource.allocating(status, line, [&] {
            plan.groups.push_back(samples);
            run.leftover.reserve(std::size_t{samples} * bytesPerSample);
        });
    };
    const tAITimingRecord& timing = timingController.getTiming();
    plan.groups.clear();
    if (timing.timingMode == kSingleSample) return add(1, 779);

    u32 samples = 0;
    for (const tAIScanEntry& entry : scanningFrontEnd.getScanList()) {
        samples += countSamples(entry, timing);
        switch (timingController.getTriggers().scanEnd.source) {
        case kEachEntry: add(samples, 760); break;
        case kLastOfGroup:
        case kWholeList:
            if (!entry.lastOfGroup) continue;
            add(samples, 794);
            break;
        default: return;
        }
        samples = 0;
    }
}

void tBaseAIImmediateTransferPrimitive::onSecondaryInterrupt(tBaseAITimingControllerPrimitive&,
                                                             tStatus2& status)
{
    if (plan.endsOnce) tellDone(status);
}

void tBaseAIImmediateTransferPrimitive::tellDone(tStatus2& status)
{
    if (!run.end.tell(0) || !doneSink) return;
    merged(status,
           [&](tStatus2& scratch) { doneSink->write(nQVDOSK110::tSoftwareActionForIsDoneEvent(), scratch); });
}

void tBaseAIImmediateTransferPrimitive::report(tStatus2& status, i32 code, u32 line) const
{
    kSource.report(status, code, line, tDeviceGUIDStatusDescriptionISRSafe(bus.getDeviceGUID()));
}

// Goes on scan by scan until it has enough, the run is over, an error occurs or a scan stays
// incomplete. Only a complete scan moves bytesRead on; the bytes of an unfinished one are kept in
// run.leftover for the next read.
u32 tBaseAIImmediateTransferPrimitive::read(void* buffer, u32 scans, tStatus2& status, u32& bytesRead,
                                            u32 timeoutValue, u32 timeoutUnit)
{
    bytesRead = 0;
    if (status.code < 0) return 0;
    // Reaching the end within a read only shortens the answer: with 998 scans in the run and 990
    // read, asking for 20 gives 8. A read that begins after the end gets the error.
    if (hasReadAll()) {
        report(status, -200278, 1921);
        return 0;
    }
    if (!waiter || plan.groups.empty()) {
        status.code = -50150;
        return 0;
    }
    timeout.set(timeoutValue, timeoutUnit, &status.code);
    timeout.start(&status.code);

    u32 scansDone = 0;
    while (state == kTransferArmed && scansDone < scans && !hasReadAll() && status.code >= 0) {
        if (!readScan(static_cast<u8*>(buffer) + bytesRead, bytesRead, status)) break;
        ++scansDone;
        if (++run.scansRead == plan.scansInRun) run.lastConvertCount = 0;
    }
    return scansDone;
}

bool tBaseAIImmediateTransferPrimitive::readScan(u8* buffer, u32& bytesRead, tStatus2& status)
{
    const tReadOptions& options = plan.options;
    // A limit of 100 covers the counts 0 to 99. The count rises with each scan, not with each call
    // of read: one read of ten scans uses up ten.
    const bool isAmongFirst = run.readCount++ < options.lateReadLimit;
    if (options.startsScans) startScan(status);
    u32 bytes = 0;
    bool isComplete = readGroup(buffer, bytes, status);
    const auto hasMore = [&] {
        return isComplete && !deviceFIFO.isFIFOEmpty(status) && status.code >= 0 && !abortRequested;
    };

    bool isLate = false;
    // With the end check alone, dropping scans is for the first reads only.
    if (options.newestScanOnly && (isAmongFirst || options.checksLateness || options.skipEndCheck)) {
        // With three scans waiting, bytesRead grows by the third alone, but total counts the
        // dropped ones too. Once total passes fifoSize, more has been read than the FIFO can hold,
        // so new scans have come in while old ones were being dropped.
        for (u32 total = bytes; hasMore(); total += bytes) { // each scan takes the place of the one before it
            isLate = true;
            isComplete = readGroup(buffer, bytes, status);
            if (options.checksLateness && total + bytes > deviceFIFO.getSampleCaps().fifoSize)
                kSource.report(status, -200714, 1826);
        }
    } else if (options.checksLateness) {
        isLate = hasMore();
    }
    if (options.checksLateness && !isAmongFirst && isLate) reportLateRead(options.lateIsWarning, status);
    if (isComplete) bytesRead += bytes;
    return isComplete;
}

// A scan of its own for each read: what an unfinished one has left, here and in the FIFO, is thrown away.
void tBaseAIImmediateTransferPrimitive::startScan(tStatus2& status)
{
    if (run.samplesMissing) endOldScan(status);
    deviceFIFO.prepareArm(status);
    timingController.start(status);
}

// The engine may still be busy with it, and then takes no other. Arming goes back to the first entry.
void tBaseAIImmediateTransferPrimitive::endOldScan(tStatus2& status)
{
    timingController.disarm(status);
    timingController.prepareArm(status);
    timingController.arm(status);
    waiter->prepare();
    run.group = run.samplesMissing = 0;
    run.leftover.clear();
}

// Reads what is missing of the current group, behind what an earlier read has got of it. True when nothing is
// missing any more.
bool tBaseAIImmediateTransferPrimitive::readGroup(u8* buffer, u32& bytesRead, tStatus2& status)
{
    // Nothing missing means that the last group was finished, so the next one begins; with two
    // groups the index goes 0, 1, 0. Otherwise this read completes the group that an earlier one
    // left.
    if (!run.samplesMissing) {
        run.samplesMissing = plan.groups[run.group];
        run.group = (run.group + 1) % plan.groups.size();
    }
    std::ranges::copy(run.leftover, buffer);
    bytesRead = static_cast<u32>(run.leftover.size());
    run.leftover.clear();

    bool mayWait = true; // not after a blocking wait: then the samples are on their way
    for (;;) {
        bytesRead += readAvailable(buffer + bytesRead, status);
        checkForLoss(status);
        if (status.code < 0 || abortRequested) break;
        if (!run.samplesMissing) {
            if (mayWait) waiter->prepare(); // else the wait took the scan's signal
            break;
        }
        // The timeout is looked at only after the FIFO has been tried, so that samples which are
        // already there are delivered even when the time is up.
        if (timeout.hasExpired(&status.code)) {
            report(status, -200474, mayWait ? 1546 : 1598);
            break;
        }
        // One signal stands for a whole scan. Waiting for a second one could last until the next
        // scan ends, so the loop polls for the remaining samples until the timeout.
        if (!mayWait) continue;
        if (!waiter->wait(status)) break;
        mayWait = waiter->isNonBlocking();
    }
    if (run.samplesMissing) run.leftover.assign(buffer, buffer + bytesRead); // there is room since the commit
    if (!plan.options.skipEndCheck) checkForRest(status);
    return !run.samplesMissing;
}

u32 tBaseAIImmediateTransferPrimitive::readAvailable(u8* place, tStatus2& status)
{
    u32 bytes = 0;
    const auto readOne = [&] {
        if (deviceFIFO.isFIFOEmpty(status) || !deviceFIFO.readSample(place + bytes, status)) return false;
        --run.samplesMissing;
        bytes += bytesPerSample;
        return true;
    };
    while (run.samplesMissing && readOne()) {}
    // The loop has given up with samples missing. If a last conversion has been counted and no
    // more than extraReads samples are missing, the FIFO is tried once more. Success uses up the
    // count, while a failure leaves it for the next call.
    const bool isRestComing =
        run.samplesMissing && run.samplesMissing <= extraReads && run.lastConvertCount != 0;
    if (isRestComing && readOne()) run.lastConvertCount = 0;
    return bytes;
}

void tBaseAIImmediateTransferPrimitive::checkForLoss(tStatus2& status)
{
    if (adc.isOverrun(status)) return report(status, -200019, 1475);
    if (deviceFIFO.isOverflow(status)) report(status, -200010, 1478);
}

void tBaseAIImmediateTransferPrimitive::checkForRest(tStatus2& status)
{
    if (status.code < 0) return;
    wfnscPrimitive.dataPending = !deviceFIFO.isFIFOEmpty(status);
    if (wfnscPrimitive.dataPending) kSource.report(status, 80002, 1613);
}
}
