/*
 * Lets a task write clocked output samples on its own thread. The action table ties commit, start,
 * stop and uncommit to the primitive and to the state that each leads to. Samples are accepted in
 * the running state alone, so the task has to start the transfer before its first write.
 */
#include "source/qvtarvr/cdio/tBaseCDOImmediateTransferSupervisor.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvr/cdio/tBaseCDOImmediateTransferSupervisor"};
using tSelf = tBaseCDOImmediateTransferSupervisor;
using tTransfer = nQVUJP100::tBaseCDOImmediateTransferPrimitive;
}

// clang-format off
const tSelf::tAction tSelf::kActions[] = {
    {kCommit,   up<&tTransfer::commit>,     kCommitted},
    {kStart,    up<&tTransfer::start>,      kRunning},
    {kStop,     down<&tTransfer::stop>,     kCommitted},
    {kUncommit, down<&tTransfer::uncommit>, kReady},
};
// clang-format on

tBaseCDOImmediateTransferSupervisor::tBaseCDOImmediateTransferSupervisor()
    : tCDIOImmediateTransferSupervisor({.source = kSource, .noPrimitive = 229, .unsupported = 295}, kActions)
{
}

// The mode is cast without a check, so the numbers in the settings must be those of
// tCDIOSampleMode.
void tBaseCDOImmediateTransferSupervisor::configure(tStatus2&)
{
    primitive->configure({.mode = static_cast<nQVUJP100::tCDIOSampleMode>(settings.sampleMode),
                          .totalSamples = settings.totalSamples,
                          .writePath = settings.writePath});
}

// The start clears the FIFO: what came before it would be lost.
u32 tBaseCDOImmediateTransferSupervisor::write(u32 count, u32 timeoutMs, const void* data, const u16*,
                                               tStatus2& status)
{
    // A write outside a run returns 0 and leaves the status as it was, so callers must look at the
    // count, too. The channel mask is ignored.
    if (status.code < 0 || !primitive || tracker.getState() != kRunning) return 0;
    primitive->setTimeout(timeoutMs, status);
    return primitive->write(count, data, status);
}

u32 tBaseCDOImmediateTransferSupervisor::query(tStatus2& status)
{
    kSource.report(status, -200454, 352);
    return 0;
}
}
