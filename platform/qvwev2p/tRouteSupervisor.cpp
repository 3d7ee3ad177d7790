/*
 * Carries one route through a task: `deploy` keeps the latest settings, `reserveResource` copies
 * them and claims the route in the pool, and commit and uncommit write its values through the
 * pool. Writing and releasing use the reserved copy, so settings deployed later take effect at the
 * next reservation.
 */
#include "platform/qvwev2p/tRouteSupervisor.h"

#include "platform/qvwev2p/tPoolOfRoutingPools.h"

namespace nQVWEV220 {
using nQVWEV210::tPoolOfRoutingPools;

namespace {
const nQVDOSK100::tRegisteredClass<tRouteSettings> kSettings{"nQVWEV220::tRouteSettings"};
const nQVDOSK100::tRegisteredClass<tRouteSupervisor> kSupervisor{"nQVWEV220::tRouteSupervisor"};
}

void tRouteSupervisor::deploy(const iPrimitiveSettings& given, tStatus2& status)
{
    take(wanted, given, status);
}

void tRouteSupervisor::reserveResource(tStatus2& status)
{
    if (status.code < 0 || !allocating(status.code, [&] { reserved = wanted; })) return;
    tPoolOfRoutingPools::reserveRoute(reserved, status);
    isReserved = status.code >= 0;
}

void tRouteSupervisor::releaseResource(tStatus2& status)
{
    if (isReserved) tPoolOfRoutingPools::releaseRoute(reserved, status);
    isReserved = false;
}

void tRouteSupervisor::control(u32 code, iControlParameterBlock*, iControlParameterBlock*, tStatus2& status)
{
    if (status.code < 0) return;
    switch (code) {
    case nQVDOSK100::kCommit:
        isConnected = true; // from the first value on
        return tPoolOfRoutingPools::writeRoute(reserved, true, status);
    case nQVDOSK100::kUncommit: return disconnect(status);
    default: status.code = -50256;
    }
}

void tRouteSupervisor::commitCancel(tStatus2& status)
{
    disconnect(status);
}

// Does nothing unless a commit came before, and clears the flag first, so a cancel after an
// uncommit writes nothing.
void tRouteSupervisor::disconnect(tStatus2& status)
{
    if (!isConnected) return;
    isConnected = false;
    tPoolOfRoutingPools::writeRoute(reserved, false, status);
}
}
