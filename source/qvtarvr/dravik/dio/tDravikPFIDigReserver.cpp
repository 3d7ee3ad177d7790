/*
 * Lends digital lines by reserving them in pools that others use too. PFI lines are reserved as
 * terminals in the routing pools, one by one, with a rollback when one is refused. Lines of port 0
 * go to the resource pool in a single request for the whole mask. In both classes a release must
 * name the lines that were reserved.
 */
#include "source/qvtarvr/dravik/dio/tDravikPFIDigReserver.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvpellox/tGenericStatusDescription.h"
#include "platform/qvfawp/names.h"
#include "platform/qvfawp/pools.h"
#include "platform/qvkwalp/reportKeys.h"
#include "platform/qvvoskp/tResourcePool.h"
#include "platform/qvwev2p/tPoolOfRoutingPools.h"

namespace nQVUJR100 {
using nQVDOSK100::tResourcePool;
using nQVWEV210::tPoolOfRoutingPools;

static constexpr tErrorSource kSource{"source/qvtarvr/dravik/dio/tDravikPFIDigReserver"};

// --------------------------------------------------------------------------------------------- PFI lines

std::u16string tDravikPFIDigReserver::getTerminal(u32 line) const
{
    return formatWideString(u"PFI%lu", map.empty() ? line : u32{map[line]});
}

void tDravikPFIDigReserver::reserveLines(u32 lines, tStatus2& status)
{
    using enum nQVKWAL100::tReportKey;
    if (status.code < 0) return;
    // Refuses a mask with bits beyond the last line before anything is reserved: with a map of
    // four entries, 0x10 >> 4 leaves 1.
    if (lines >> getLineCount()) {
        status.code = -50150;
        return;
    }
    u32 reserved = 0;
    for (u32 line = 0; line < getLineCount(); ++line) {
        if (!(lines >> line & 1)) continue;
        tPoolOfRoutingPools::reserveTerminal(getTerminal(line), device, status);
        if (status.code >= 0) {
            reserved |= u32{1} << line;
            continue;
        }
        nQVPELLOX_1_0::tGenericStatusDescription description;
        description.addGUIDItem(kDeviceItem, device);
        description.addWStringItem(kLineItem, getTerminal(line));
        // Replaces the routing pool's error with one that names the device and the line.
        kSource.report(status.clear(), -200022, 75, description);
        return dropped([&](tStatus2& scratch) { releaseLines(reserved, scratch); });
    }
}

void tDravikPFIDigReserver::releaseLines(u32 lines, tStatus2& status)
{
    if (status.code < 0) return;
    for (u32 line = 0; line < getLineCount(); ++line) {
        if (!(lines >> line & 1)) continue;
        // Each line has its own status, so one failed release does not keep the later lines
        // reserved.
        merged(status, [&](tStatus2& scratch) {
            tPoolOfRoutingPools::releaseTerminal(getTerminal(line), device, scratch);
        });
    }
}

// -------------------------------------------------------------------------------------------------- port 0

// Calls an operation of the resource pool for the lines; they are marked as lent to another function.
template <class F> static void withPortLines(const tGUID& device, u32 lines, tStatus2& status, F&& call)
{
    constexpr u32 kLent = 1;
    if (status.code < 0) return;
    allocating(status.code, [&] {
        const nQVFAW100::tVORMMaskedIdentifier mask(lines, kLent);
        // Reserving and releasing both build their identifier here, so that a release names the
        // same port, mask and mark as the reservation did.
        nQVDOSK100::tGeneralIdentifier port(device, nQVFAW100::kImmedDigPrimName, 0);
        port.setNextIdentifier(&mask);
        // Without a pool the call is left out, and the status given to instance is all the caller
        // gets.
        if (tResourcePool* pool = tResourcePool::instance(status)) call(*pool, port);
    });
}

void tDravikFrontConnectorDigReserver::reserveLines(u32 lines, tStatus2& status)
{
    withPortLines(device, lines, status, [&](tResourcePool& pool, const iResourceIdentifier& port) {
        pool.reserveResource(port, nullptr, status);
    });
}

void tDravikFrontConnectorDigReserver::releaseLines(u32 lines, tStatus2& status)
{
    withPortLines(device, lines, status, [&](tResourcePool& pool, const iResourceIdentifier& port) {
        pool.releaseResource(port, nullptr, status);
    });
}
}
