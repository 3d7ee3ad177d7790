/*
 * Reserves a single terminal by registering a route that has one destination and neither source
 * nor writes. The setters keep the device and the terminal name; `compile` looks the name up and
 * registers the route, and the control operations then refer to that registration. `initialize`
 * comes first, because the lookup needs the registration's terminal utilities.
 */
#include "platform/qvwev2p/tTerminalOperationSpecifier.h"

#include "platform/qvwev2p/iTerminalUtilities.h"
#include "platform/qvwev2p/routeTable.h"

namespace nQVWEV230 {
using namespace nQVWEV220;

void tTerminalOperationSpecifier::initialize(iPrimitiveSettingsManager* manager, tStatus2& status)
{
    registration.initialize(manager, status);
}

void tTerminalOperationSpecifier::setDefaultDevice(const tGUID& device, tStatus2& status)
{
    if (status.code >= 0) defaultDevice = device;
}

void tTerminalOperationSpecifier::setTerminal(const tWString& name, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { terminal = name; });
}

// A route without a source: it keeps others from the terminal, and writes nothing.
void tTerminalOperationSpecifier::compile(tStatus2& status)
{
    iTerminalUtilities* const terminals = registration.getTerminalUtilities(status);
    // Null comes with an error in `status`, so the caller learns of a missing `initialize`.
    if (!terminals) return;
    tRouteSettings route;
    std::string name;
    // The route takes the device that the lookup gives, and it is not compared with
    // `defaultDevice`.
    terminals->getTerminalDeviceAndName(terminal, defaultDevice, route.device, name, status);
    if (status.code >= 0) allocating(status.code, [&] { route.destinations = {getRoutingName(name)}; });
    registration.set(route, status);
}

void tTerminalOperationSpecifier::release(tStatus2& status)
{
    registration.release(status);
}

u32 tTerminalOperationSpecifier::expectsCommitControlOperation(tStatus2& status)
{
    return status.code >= 0 && registration.isSet();
}

u32 tTerminalOperationSpecifier::expectsUncommitControlOperation(tStatus2& status)
{
    return status.code >= 0 && registration.isSet();
}

tControlOperation tTerminalOperationSpecifier::getCommitControlOperation(tStatus2&)
{
    return registration.getOperation(nQVDOSK100::kCommit);
}

tControlOperation tTerminalOperationSpecifier::getUncommitControlOperation(tStatus2&)
{
    return registration.getOperation(nQVDOSK100::kUncommit);
}
}
