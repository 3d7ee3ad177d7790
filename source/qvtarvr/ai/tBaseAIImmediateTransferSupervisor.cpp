#include "source/qvtarvr/ai/tBaseAIImmediateTransferSupervisor.h"

using namespace nQVUJP100;

namespace nQVUJR100 {
constexpr tErrorSource kSource{"source/qvtarvr/ai/tBaseAIImmediateTransferSupervisor"};

template <class Primitive> constexpr auto kReadOperation = &Primitive::read;
template <> constexpr auto kReadOperation<tBaseAIImmediateDMATransferPrimitive> =
    &tBaseAIImmediateDMATransferPrimitive::readScans;

template <class Primitive> tBaseAIImmediateTransferSupervisor<Primitive>::tBaseAIImmediateTransferSupervisor()
    : tTracked({kSource, 214}, {})
{
}

// The task hears of the events for as long as there is a primitive that could post them.
template <class Primitive>
void tBaseAIImmediateTransferSupervisor<Primitive>::reserveResource(tStatus2& status)
{
    if (status.code < 0) return;
    if (!settings.noEvents) events.reserve({nQVDOSK110::kIsDone, nQVDOSK110::kStatus}, status);
    tTracked::reserveResource(status);
    if (status.code < 0) dropped([&](tStatus2& scratch) { events.release(scratch); });
}

template <class Primitive>
void tBaseAIImmediateTransferSupervisor<Primitive>::releaseResource(tStatus2& status)
{
    tTracked::releaseResource(status);
    events.release(status);
}

template <class Primitive>
void tBaseAIImmediateTransferSupervisor<Primitive>::reservePrimitive(tStatus2& status)
{
    kSource.unsupported(status, 375);
}

template <class Primitive>
void tBaseAIImmediateTransferSupervisor<Primitive>::releasePrimitive(tStatus2& status)
{
    kSource.unsupported(status, 382);
}

// Hardware-timed scans follow each other at the sample period, from the first read on, also those that are
// read without a sink. Reads on demand have a time of their own.
template <class Primitive>
u32 tBaseAIImmediateTransferSupervisor<Primitive>::read(u32 count, u32 timeoutMs, void* buffer, const u8*,
                                                        nQVPIRK100::iTimingSink* sink, tStatus2& status)
{
    if (status.code < 0 || !primitive) return 0;
    if (primitive->firstReadPending || (sink && settings.onDemand))
        nextSampleTime = tVUNSysInfo::getTime(&status.code);

    u32 bytesRead = 0;
    const u32 scans =
        ((*primitive).*kReadOperation<Primitive>)(buffer, count, status, bytesRead, timeoutMs, kMilliseconds);
    if (scans && status.code >= 0) primitive->firstReadPending = false;

    const tSSTimeAbsolute interval = settings.onDemand ? tSSTimeAbsolute() : sampleInterval;
    if (sink && scans) {
        merged(status, [&](tStatus2& scratch) { sink->setFirstSampleTime(nextSampleTime, scratch); });
        merged(status, [&](tStatus2& scratch) { sink->setSampleInterval(interval, scratch); });
    }
    nextSampleTime += interval * scans;
    return scans;
}

template <class Primitive> u32 tBaseAIImmediateTransferSupervisor<Primitive>::query(tStatus2& status)
{
    kSource.report(status, -200455, 332);
    return 0;
}

template class tBaseAIImmediateTransferSupervisor<tBaseAIImmediateTransferPrimitive>;
template class tBaseAIImmediateTransferSupervisor<tBaseAIImmediateDMATransferPrimitive>;

// --- straight from the FIFO

void tAIImmediateTransferSupervisor::reservePrimitive(tStatus2& status)
{
    tTracked::reservePrimitive(status);
    if (status.code >= 0) primitive->onReserve(status);
}

void tAIImmediateTransferSupervisor::releasePrimitive(tStatus2& status)
{
    if (primitive) primitive->onRelease(status);
    tTracked::releasePrimitive(status);
}

void tAIImmediateTransferSupervisor::configure(tStatus2& status)
{
    primitive->options = {.startsScans = settings.onDemand != 0,
                          .checksLateness = settings.lateCheck != 0,
                          .newestScanOnly = settings.newestScanOnly != 0,
                          .lateReadLimit = settings.lateLimit,
                          .lateIsWarning = settings.lateIsWarning};
    primitive->setWaitMode(settings.waitMode);
    primitive->setTimeout(settings.timeout, settings.timeoutUnit, status);
}

void tAIImmediateTransferSupervisor::requestCancel(tStatus2&)
{
    if (tracker.getState() >= kReady && primitive) primitive->abortWait();
}
}
