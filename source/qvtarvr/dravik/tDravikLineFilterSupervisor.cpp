#include "source/qvtarvr/dravik/tDravikLineFilterSupervisor.h"

using namespace nQVDOSK100;
using nQVUJP100::tPCIDravikLineFilterPrimitive;

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/dravik/tDravikLineFilterSupervisor"};

// clang-format off
const tDravikLineFilterSupervisor::tAction tDravikLineFilterSupervisor::kActions[] = {
    {kCommit,   up<&tPCIDravikLineFilterPrimitive::program>, kCommitted},
    {kStart,    up<>,                                        kRunning},
    {kStop,     down<>,                                      kCommitted},
    {kUncommit, down<>,                                      kReady},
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
    if (tracker.getState() != kNew) return kSource.report(status, -50150, 65);
    tActionSupervisor::initialize(given, runtime, status);
}

void tDravikLineFilterSupervisor::onDeploy(tStatus2& status)
{
    filters = {};
    filters.deviceGUID = settings.identifier.getGUID();
    for (const tLineFilterEntry& request : settings.requests)
        filters.setLineFilter(request.line, request.kind, request.setting, status);
}

// Only now the pool has agreed: other tasks may use the same lines.
void tDravikLineFilterSupervisor::onReserve(tStatus2& status)
{
    for (const u32 kind : {kPFILine, kKLAVLine}) {
        const std::span<const u32> wanted = filters.getLineFilterTable(kind, status);
        for (u32 line = 0; line < wanted.size(); ++line)
            if (wanted[line] != kAnyFilter) primitive->setLineFilter(line, wanted[line], kind, status);
    }
}
}
