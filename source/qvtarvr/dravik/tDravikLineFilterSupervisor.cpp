/*
 * Carries a task's line filters from its settings to the chip in three stages. Deployment turns
 * the requests into the identifier that is chained behind the settings' own for the pool. When
 * resources are reserved, that identifier is copied to granted, and each commit writes granted to
 * the primitive and programs it. Settings deployed later therefore stay away from the chip until
 * the next reservation.
 */
#include "source/qvtarvr/dravik/tDravikLineFilterSupervisor.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvr/dravik/tDravikLineFilterSupervisor"};
using tSelf = tDravikLineFilterSupervisor;
using tFilters = nQVUJP100::tPCIDravikLineFilterPrimitive;
}

// clang-format off
const tSelf::tAction tSelf::kActions[] = {
    {kCommit,   up<&tSelf::setFilters, &tFilters::program>, kCommitted},
    {kStart,    up<>,                                       kRunning},
    {kStop,     down<>,                                     kCommitted},
    {kUncommit, down<>,                                     kReady},
};
// clang-format on

tDravikLineFilterSupervisor::tDravikLineFilterSupervisor()
    : tActionSupervisor({.source = kSource, .noPrimitive = 272, .unsupported = 302}, kActions)
{
    settings.identifier.setNextIdentifier(&filters);
}

void tDravikLineFilterSupervisor::initialize(const iPrimitiveSettings& given, iRuntimeFacade* runtime,
                                             tStatus2& status)
{
    // A second initialization ends here, before the base class can replace anything.
    if (tracker.getState() != kNew) return kSource.report(status, -50150, 65);
    tActionSupervisor::initialize(given, runtime, status);
}

void tDravikLineFilterSupervisor::onDeploy(tStatus2& status)
{
    // Starts from an empty table, or lines from an earlier deployment would still be asked for.
    filters = {};
    filters.deviceGUID = settings.identifier.getGUID();
    for (const tLineFilterEntry& request : settings.requests)
        filters.setLineFilter(request.line, request.kind, request.setting, status);
}

// Only what the pool has agreed to: other tasks may use the same lines. With each commit, because the board
// forgets a setting that it refuses.
void tDravikLineFilterSupervisor::setFilters(tStatus2& status)
{
    for (const u32 kind : {kPFILine, kKLAVLine}) {
        const std::span<const u32> wanted = granted.getLineFilterTable(kind, status);
        for (u32 line = 0; line < wanted.size(); ++line)
            if (wanted[line] != kAnyFilter) primitive->setLineFilter(line, wanted[line], kind, status);
    }
}
}
