/*
 * Turns the terminals, modifiers and options that an expert sets into one route and puts it in the
 * task's settings. The setters only store values; `compile` turns the names into routing names and
 * writes, then hands the result to `registration`, through which the control operations and
 * `release` also go. `initialize` has to come before `compile`, since terminal names are looked up
 * through the registration.
 */
#include "platform/qvwev2p/tRouteSpecifier.h"

#include "platform/qvkwalp/reportKeys.h"
#include "platform/qvwev2p/iTerminalUtilities.h"
#include "platform/qvwev2p/routeTable.h"

namespace nQVWEV220 {
// Shared by all specifiers and overwritten before the names are looked up, so it also shows a
// request whose compile then failed.
tRouteSpecifier::tRequest tRouteSpecifier::lastCompiled;

void tRouteSpecifier::initialize(iPrimitiveSettingsManager* manager, tStatus2& status)
{
    registration.initialize(manager, status);
}

void tRouteSpecifier::setDefaultDevice(const tGUID& device, tStatus2& status)
{
    if (status.code >= 0) defaultDevice = device;
}

void tRouteSpecifier::setSource(const tWString& terminal, tStatus2& status)
{
    if (status.code < 0) return;
    if (allocating(status.code, [&] { request.source = terminal; })) ++request.sourceSets;
}

void tRouteSpecifier::setDestination(const tWString& terminal, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { request.destinations = {terminal}; });
}

void tRouteSpecifier::setDestinations(const std::vector<tWString>& terminals, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { request.destinations = terminals; });
}

void tRouteSpecifier::setPassthroughTerminalGroupName(const std::string& name, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { request.group = name; });
}

void tRouteSpecifier::setSignalModifiers(u32 modifiers, tStatus2& status)
{
    if (status.code >= 0) request.modifiers = modifiers;
}

void tRouteSpecifier::setErrorOnIdenticalTerminals(u32 isError, tStatus2& status)
{
    if (status.code >= 0) errorOnIdenticalTerminals = isError;
}

void tRouteSpecifier::compile(tStatus2& status)
{
    if (status.code < 0) return;
    // Built in a local object, so that an error on the way returns before `registration` is
    // touched.
    tRouteSettings route;
    allocating(status.code, [&] {
        lastCompiled = request;
        describe(route, status);
        if (status.code < 0) nameTerminals(status);
    });
    if (status.code < 0) return;
    // Nothing left to connect: an empty list, or one of empty names, takes an earlier route out of
    // the task.
    if (route.destinations.empty())
        registration.release(status);
    else
        registration.set(route, status);
}

// All terminals of a route are on one board, that of the specifier.
void tRouteSpecifier::describe(tRouteSettings& route, tStatus2& status)
{
    constexpr u32 kInverted = 2;
    iTerminalUtilities* const terminals = registration.getTerminalUtilities(status);
    const auto getName = [&](const tWString& terminal) {
        std::string name;
        tGUID device;
        terminals->getTerminalDeviceAndName(terminal, defaultDevice, device, name, status);
        if (status.code >= 0 && device != defaultDevice) status.code = -50150;
        return getRoutingName(name);
    };
    route.device = defaultDevice;
    // Modifiers are compared whole, not by bit: 2 stays 2, while 3 becomes 0.
    route.modifiers = request.modifiers == kInverted ? kInverted : 0;
    for (const tWString& destination : request.destinations) {
        // Also keeps `getName` from using the null `terminals` of a specifier that was not
        // initialized.
        if (status.code < 0) return;
        if (destination.empty()) continue;
        // Looked up inside the loop, so a source is not checked while no destination has a name.
        route.source = getName(request.source);
        route.destinations.push_back(getName(destination));
        // The routing names are compared, not the texts given, so two spellings with one routing
        // name count as identical.
        if (status.code >= 0 && errorOnIdenticalTerminals && route.source == route.destinations.back())
            status.code = -50150;
        addRouteWrites(route.source, route.destinations.back(), route.modifiers, route.writes, status);
    }
}

void tRouteSpecifier::nameTerminals(tStatus2& status) const
{
    using enum nQVKWAL100::tReportKey;
    nQVKWAL100::tStatus2Description description;
    std::vector<std::u16string> names;
    for (const tWString& destination : request.destinations) names.push_back(destination.str());
    // `status` already holds the error to report, so a failure to add an item goes to a scratch
    // status instead.
    dropped([&](tStatus2& scratch) {
        description.addReportItem(kSourceItem, request.source.str(), scratch);
        description.addReportItem(kDestinationsItem, names, scratch);
    });
    status.setDescription(description);
}

void tRouteSpecifier::release(tStatus2& status)
{
    registration.release(status);
}

u32 tRouteSpecifier::expectsControlOperations(tStatus2& status)
{
    return status.code >= 0 && registration.isSet();
}

tControlOperation tRouteSpecifier::getCommitControlOperation(tStatus2&)
{
    return registration.getOperation(nQVDOSK100::kCommit);
}

tControlOperation tRouteSpecifier::getUncommitControlOperation(tStatus2&)
{
    return registration.getOperation(nQVDOSK100::kUncommit);
}
}
