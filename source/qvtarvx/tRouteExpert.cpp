#include "source/qvtarvx/tRouteExpert.h"

#include "includes/qvhavr/tErrorSource.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/tRouteExpert"};
}

void tRouteExpert::initialize(const tRouteSite& site, tStatus2& status)
{
    if (status.code < 0) return;
    device = site.device;
    terminals = site.terminals;
    if (!site.strategy) return kSource.report(status, -50150, 69);
    strategy = createRouteSpecifierStrategy(*site.strategy, status);
    if (!strategy) return;
    strategy->initialize(site.task, status);
    strategy->setDefaultDevice(*device, status);
    routeChanged = true;
}

bool tRouteExpert::isReady(tStatus2& status) const
{
    if (status.code >= 0 && !strategy) status.code = -50004;
    return status.code >= 0;
}

void tRouteExpert::releaseRoute(tStatus2& status)
{
    if (status.code < 0 || !strategy) return;
    strategy->release(status);
    routeChanged = true;
}

void tRouteExpert::specifyRoute(const tWString& source, const std::vector<tWString>& destinations,
                                u32 modifiers, tStatus2& status, const std::string& group)
{
    if (!isReady(status)) return;
    strategy->setSource(source, status);
    routeChanged = true;
    strategy->setDestinations(destinations, status);
    compile(modifiers, group, status);
}

void tRouteExpert::specifySingleRoute(const tWString& source, const tWString& destination, u32 modifiers,
                                      tStatus2& status, const std::string& group)
{
    if (!isReady(status)) return;
    strategy->setSource(source, status);
    routeChanged = true;
    strategy->setDestination(destination, status);
    compile(modifiers, group, status);
}

void tRouteExpert::compile(u32 modifiers, const std::string& group, tStatus2& status)
{
    strategy->setPassthroughTerminalGroupName(group, status);
    strategy->setSignalModifiers(modifiers, status);
    strategy->setErrorOnIdenticalTerminals(1, status);
    strategy->compile(status);
}

tWString tRouteExpert::resolve(const tWString& terminal, tStatus2& status) const
{
    tWString fullName;
    if (isReady(status)) terminals->resolveTerminalName(terminal, *device, fullName, status);
    return fullName;
}

void tRouteExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code >= 0 && strategy && strategy->expectsControlOperations(status))
        to.add(strategy->getCommitControlOperation(status), status);
}

void tRouteExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code >= 0 && strategy && strategy->expectsControlOperations(status))
        to.add(strategy->getUncommitControlOperation(status), status);
}
}
