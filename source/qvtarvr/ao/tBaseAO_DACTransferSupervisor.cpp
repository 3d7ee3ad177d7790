/*
 * Writes sets of samples straight to several converters. onLink finds the partner supervisors by
 * key, onLinkResource takes their primitives, and write uses only those, so the partners must be
 * reserved before the resources are linked. The unlink steps drop the borrowed pointers in reverse
 * order.
 */
#include "source/qvtarvr/ao/tBaseAO_DACTransferSupervisor.h"

#include "source/qvtarvr/ao/tBaseAOTimingControllerSupervisor.h"
#include "source/qvtarvr/ao/tBaseAO_DACSupervisor.h"

using namespace nQVDOSK100;
using nQVBRQ100::strictCast;
using nQVBRQ100::tObject;

namespace nQVUJR100 {
constexpr tErrorSource kSource{"source/qvtarvr/ao/tBaseAO_DACTransferSupervisor"};

// clang-format off
const tBaseAO_DACTransferSupervisor::tAction tBaseAO_DACTransferSupervisor::kActions[] = {
    {kCommit,   up<>,                                         kCommitted},
    {kStop,     up<&tBaseAO_DACTransferSupervisor::tellDone>, kCommitted},
    {kUncommit, down<>,                                       kReady},
};
// clang-format on

tBaseAO_DACTransferSupervisor::tBaseAO_DACTransferSupervisor()
    : tActionSupervisor({.source = kSource, .noPrimitive = 0, .unsupported = 357}, kActions)
{
}

// The outputs have no end of their own: the task ends when it is stopped.
void tBaseAO_DACTransferSupervisor::tellDone(tStatus2& status)
{
    // Without notifyDone no events were reserved in onReserve, so there is nobody to tell.
    if (!settings.notifyDone) return;
    if (!events.getStream()) return kSource.report(status, -50004, 345);
    events.getStream()->write(nQVDOSK110::tSoftwareActionForIsDoneEvent(), status);
}

void tBaseAO_DACTransferSupervisor::onLink(iPrimitiveSupervisorMap* map, tStatus2& status)
{
    // Starts afresh, so linking again does not add the same outputs twice.
    dacSupervisors.clear();
    allocating(status.code, [&] {
        for (const u32 key : settings.dacSupervisorKeys)
            dacSupervisors.push_back(findSupervisor<tObject>(map, key, status));
    });
    // The key stays unused when neither setting asks for timing; its default is kNotSet.
    if (settings.updateTimingPerSet || settings.useTiming)
        timingSupervisor = findSupervisor<tObject>(map, settings.timingSupervisorKey, status);
}

void tBaseAO_DACTransferSupervisor::onReserve(tStatus2& status)
{
    if (settings.notifyDone) events.reserve({nQVDOSK110::kIsDone, nQVDOSK110::kStatus}, status);
}

void tBaseAO_DACTransferSupervisor::onLinkResource(tStatus2& status)
{
    allocating(status.code, [&] {
        // Keeps the order of the keys, which is the order of the samples in a set. getDAC gives
        // null for a supervisor that is not reserved.
        for (tObject* partner : dacSupervisors)
            if (const auto* supervisor = strictCast<tBaseAO_DACSupervisor>(partner, status.code))
                dacs.push_back(supervisor->getDAC());
    });
    if (!timingSupervisor) return;
    if (const auto* engine = strictCast<tBaseAOTimingControllerSupervisor>(timingSupervisor, status.code))
        timing = engine->getTimingController();
}

void tBaseAO_DACTransferSupervisor::onUnlinkResource(tStatus2&)
{
    // Once this is empty, write returns 0 before it touches a converter.
    dacs.clear();
    timing = nullptr;
}

void tBaseAO_DACTransferSupervisor::onUnlink(tStatus2&)
{
    dacSupervisors.clear();
    timingSupervisor = nullptr;
}

u32 tBaseAO_DACTransferSupervisor::write(u32 setCount, u32, const void* data, const u16* channelMask,
                                         tStatus2& status)
{
    // Also keeps the division at the end away from zero.
    if (status.code < 0 || dacs.empty()) return 0;
    const i16* sample = static_cast<const i16*>(data);
    std::size_t written = 0;
    for (u32 set = 0; set < setCount; ++set) {
        // The sample pointer advances in the loop header, so a masked output still uses up its
        // sample and the next one stays aligned.
        for (std::size_t channel = 0; channel < dacs.size(); ++channel, ++sample) {
            if (channelMask && !channelMask[channel]) continue;
            dacs[channel]->writeSample(*sample, status);
            ++written;
        }
        // Comes after the last output of the set. With useTiming alone the engine is linked but
        // not triggered here.
        if (timing && settings.updateTimingPerSet) timing->updateNowAtomic(status);
    }
    // Turns samples back into sets: without a mask, 3 sets for 2 outputs make 6 samples, and 6 / 2
    // gives 3.
    return static_cast<u32>(written / dacs.size());
}

u32 tBaseAO_DACTransferSupervisor::query(tStatus2& status)
{
    // The question is not supported here: it always reports an error along with the 0.
    kSource.report(status, -200454, 422);
    return 0;
}
}
