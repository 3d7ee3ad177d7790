/*
 * Lets a task read clocked input samples on its own thread and works out when they were taken. The
 * action table ties commit, start, stop and uncommit to the primitive and to the state that each
 * leads to. Starting notes the system time, and each read then moves that time on by the samples
 * it got, so the times are calculated, not measured per read.
 */
#include "source/qvtarvr/cdio/tBaseCDIImmediateTransferSupervisor.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvr/cdio/tBaseCDIImmediateTransferSupervisor"};
using tSelf = tBaseCDIImmediateTransferSupervisor;
using tTransfer = nQVUJP100::tBaseCDIImmediateTransferPrimitive;
}

// clang-format off
const tSelf::tAction tSelf::kActions[] = {
    {kCommit,   up<&tTransfer::commit>,                       kCommitted},
    {kStart,    up<&tSelf::noteStartTime, &tTransfer::start>, kRunning},
    {kStop,     down<&tTransfer::stop>,                       kCommitted},
    {kUncommit, down<&tTransfer::uncommit>,                   kReady},
};
// clang-format on

tBaseCDIImmediateTransferSupervisor::tBaseCDIImmediateTransferSupervisor()
    : tCDIOImmediateTransferSupervisor({.source = kSource, .noPrimitive = 229, .unsupported = 297}, kActions)
{
}

// The mode is cast without a check, so the numbers in the settings must be those of
// tCDIOSampleMode. The sample interval is not passed on: it serves the timing in read() alone.
void tBaseCDIImmediateTransferSupervisor::configure(tStatus2&)
{
    primitive->configure({.mode = static_cast<nQVUJP100::tCDIOSampleMode>(settings.sampleMode),
                          .totalSamples = settings.totalSamples,
                          .keepNewest = settings.keepNewest,
                          .warnWhenDataRemain = settings.warnWhenDataRemain});
}

// Listed ahead of the primitive's start in kActions; a restart begins the sample times anew.
void tBaseCDIImmediateTransferSupervisor::noteStartTime(tStatus2& status)
{
    nextSampleTime = tVUNSysInfo::getTime(&status.code);
}

// Samples follow each other at the sample interval, also those that are read without a sink.
u32 tBaseCDIImmediateTransferSupervisor::read(u32 count, u32 timeoutMs, void* buffer, const u8*,
                                              nQVPIRK100::iTimingSink* sink, tStatus2& status)
{
    if (status.code < 0 || !primitive) return 0;
    primitive->setTimeout(timeoutMs, status);
    const u32 samples = primitive->read(buffer, count, status);
    // An empty read has no first sample to time. Each call to the sink gets a scratch status of
    // its own.
    if (sink && samples > 0) {
        merged(status, [&](tStatus2& scratch) { sink->setFirstSampleTime(nextSampleTime, scratch); });
        merged(status, [&](tStatus2& scratch) { sink->setSampleInterval(settings.sampleInterval, scratch); });
    }
    // With an interval of 1 ms, a read of 100 samples makes the next one begin 100 ms later; an
    // empty read leaves the time alone.
    nextSampleTime += settings.sampleInterval * samples;
    return samples;
}

u32 tBaseCDIImmediateTransferSupervisor::query(tStatus2& status)
{
    kSource.report(status, -200455, 376);
    return 0;
}
}
