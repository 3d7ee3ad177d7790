/*
 * Creates the routing library's strategy when the parameter block asks for it, and connects it to
 * the task.
 */
#include "source/qvtarvx/tWEVRouteSpecifierStrategy.h"

#include "platform/qvbevfp/iTaskFacade.h"

namespace nQVUJX100 {
// Answers null when the block has another type or the allocation fails.
std::unique_ptr<iRouteSpecifierStrategy>
createRouteSpecifierStrategy(const iRouteSpecifierStrategyParamBlock& block, tStatus2& status)
{
    std::unique_ptr<iRouteSpecifierStrategy> strategy;
    if (nQVBRQ100::strictCast<tWEVRouteSpecifierStrategyParamBlock>(&block, status.code))
        allocating(status.code, [&] { strategy = std::make_unique<tWEVRouteSpecifierStrategy>(); });
    return strategy;
}

void tWEVRouteSpecifierStrategy::initialize(iTaskFacade* task, tStatus2& status)
{
    using nQVWEV220::iPrimitiveSettingsManager;
    // The task must also be a settings manager; otherwise the specifier stays uninitialised.
    if (auto* manager = nQVBRQ100::strictCast<iPrimitiveSettingsManager>(task, status.code))
        specifier.initialize(manager, status);
}
}
