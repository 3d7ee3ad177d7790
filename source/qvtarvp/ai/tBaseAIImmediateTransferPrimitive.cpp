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
    using tSelf = tBaseAIImmediateTransferPrimitive;
    unwindTransfer<tSelf>(*this, state,
                          {&tSelf::disarm, &tSelf::uncommit, &tSelf::unprepareCommit, &tSelf::onRelease});
}

void tBaseAIImmediateTransferPrimitive::onReserve(tStatus2& status)
{
    if (status.code >= 0) state = kTransferReserved;
}

void tBaseAIImmediateTransferPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    timingController.addLastConvertObserver(this, status);
    buildGroups(status);
    createWaiter(status);
    state = kTransferPrepared;
    if (status.code < 0) dropped([&](tStatus2& scratch) { unprepareCommit(scratch); });
}

void tBaseAIImmediateTransferPrimitive::commitTransfer(tStatus2& status)
{
    if (status.code >= 0) state = kTransferCommitted;
}

void tBaseAIImmediateTransferPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    abortRequested = finished = false;
    ended.reset();
    scansRead = readCount = lastConvertCount = 0;
    group = samplesMissing = 0; // the last run may have ended within a scan
    firstReadPending = true;
    state = kTransferArmed;
}

void tBaseAIImmediateTransferPrimitive::start(tStatus2& status)
{
    kSource.unsupported(status, 1082);
}

void tBaseAIImmediateTransferPrimitive::stop(tStatus2& status)
{
    if (status.code < 0) return;
    if (options.startsScans || !timingController.getTiming().retriggered) tellDone(status);
}

void tBaseAIImmediateTransferPrimitive::disarm(tStatus2&)
{
    state = kTransferCommitted;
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
    abortRequested = true;
    if (waiter) waiter->wake();
}

void tBaseAIImmediateTransferPrimitive::setWaitMode(u32 mode)
{
    if (mode != waitMode) waiter.reset();
    waitMode = mode;
}

void tBaseAIImmediateTransferPrimitive::setTimeout(u32 value, u32 unit, tStatus2& status)
{
    if (status.code >= 0) timeout.set(value, unit, &status.code);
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

void tBaseAIImmediateTransferPrimitive::buildGroups(tStatus2& status)
{
    const auto add = [&](u32 samples, u32 line) {
        kSource.allocating(status, line, [&] { groups.push_back(samples); });
    };
    const tAITimingRecord& timing = timingController.getTiming();
    groups.clear();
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
    if (!timingController.getTiming().retriggered) tellDone(status);
}

void tBaseAIImmediateTransferPrimitive::tellDone(tStatus2& status)
{
    if (!doneSink || !ended.tellNow()) return;
    merged(status,
           [&](tStatus2& scratch) { doneSink->write(nQVDOSK110::tSoftwareActionForIsDoneEvent(), scratch); });
}

void tBaseAIImmediateTransferPrimitive::report(tStatus2& status, i32 code, u32 line) const
{
    kSource.report(status, code, line, tDeviceGUIDStatusDescriptionISRSafe(bus.getDeviceGUID()));
}

u32 tBaseAIImmediateTransferPrimitive::read(void* buffer, u32 scans, tStatus2& status, u32& bytesRead,
                                            u32 timeoutValue, u32 timeoutUnit)
{
    bytesRead = 0;
    if (status.code < 0) return 0;
    if (finished) {
        report(status, -200278, 1921);
        return 0;
    }
    if (!waiter || groups.empty()) {
        status.code = -50150;
        return 0;
    }
    timeout.set(timeoutValue, timeoutUnit, &status.code);
    timeout.start(&status.code);

    const tAITimingRecord& timing = timingController.getTiming();
    const bool stopsAtEnd = timing.timingMode == kSampleClocked &&
                            timing.acquisitionMode == kFiniteAcquisition && !timing.retriggered;
    const u32 scansInRun = timing.posttriggerSamples - scansInConverter;
    u32 scansDone = 0;
    while (scansDone < scans && !finished && status.code >= 0) {
        if (!readScan(static_cast<u8*>(buffer) + bytesRead, bytesRead, status)) break;
        ++scansDone;
        if (++scansRead != scansInRun) continue;
        lastConvertCount = 0;
        finished = stopsAtEnd;
    }
    return scansDone;
}

bool tBaseAIImmediateTransferPrimitive::readScan(u8* buffer, u32& bytesRead, tStatus2& status)
{
    if (options.startsScans) timingController.start(status);
    u32 bytes = 0;
    bool isComplete = readGroup(buffer, bytes, status);
    const auto hasMore = [&] {
        return isComplete && !deviceFIFO.isFIFOEmpty(status) && status.code >= 0 && !abortRequested;
    };

    bool isLate = false;
    if (options.newestScanOnly) { // each scan takes the place of the one before it
        for (u32 total = bytes; hasMore(); total += bytes) {
            isLate = true;
            isComplete = readGroup(buffer, bytes, status);
            if (options.checksLateness && total + bytes > deviceFIFO.getSampleCaps().fifoSize)
                kSource.report(status, -200714, 1826);
        }
    } else if (options.checksLateness) {
        isLate = hasMore();
    }
    if (options.checksLateness && ++readCount > options.lateReadLimit && isLate)
        reportLateRead(options.lateIsWarning, status);
    // With the end check, dropping scans is for the first reads only.
    if (options.newestScanOnly && !options.checksLateness && !skipEndCheck)
        options.newestScanOnly = ++readCount < options.lateReadLimit;
    bytesRead += bytes;
    return isComplete;
}

// Reads what is missing of the current group. True when nothing is.
bool tBaseAIImmediateTransferPrimitive::readGroup(u8* buffer, u32& bytesRead, tStatus2& status)
{
    if (!samplesMissing) {
        samplesMissing = groups[group];
        group = (group + 1) % groups.size();
    }
    bytesRead = 0;
    bool mayWait = true; // not after a blocking wait: then the samples are on their way
    for (;;) {
        bytesRead += readAvailable(buffer + bytesRead, status);
        checkForLoss(status);
        if (status.code < 0 || abortRequested) break;
        if (!samplesMissing) {
            if (mayWait) waiter->prepare(); // else the wait took the scan's signal
            break;
        }
        if (timeout.hasExpired(&status.code)) {
            report(status, -200474, mayWait ? 1546 : 1598);
            break;
        }
        if (!mayWait) continue;
        if (!waiter->wait(status)) break;
        mayWait = waiter->isNonBlocking();
    }
    if (!skipEndCheck) checkForRest(status);
    return !samplesMissing;
}

u32 tBaseAIImmediateTransferPrimitive::readAvailable(u8* place, tStatus2& status)
{
    u32 bytes = 0;
    const auto readOne = [&] {
        if (deviceFIFO.isFIFOEmpty(status) || !deviceFIFO.readSample(place + bytes, status)) return false;
        --samplesMissing;
        bytes += bytesPerSample;
        return true;
    };
    while (samplesMissing && readOne()) {}
    const bool isRestComing = samplesMissing && samplesMissing <= extraReads && lastConvertCount;
    if (isRestComing && readOne()) lastConvertCount = 0;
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
