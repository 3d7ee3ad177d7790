/*
 * Builds the routing entry of a board and hands it to the routing library's pool, and takes it
 * back later. An entry points into the component table of its variant, so each successful
 * registration holds that table, and unregistration lets go of it. reserveAll and releaseAll pass
 * straight to the pool.
 */
#include "source/qvtarvr/dravik/zevra/iZevraRoutableRegistrar.h"

#include "platform/qvwev2p/tPoolOfRoutingPools.h"
#include "source/qvtarvr/dravik/zevra/tRouteData.h"

#include <memory>

namespace nQVUJR100 {
using namespace nQVWEV210;

namespace {
constexpr tSSVersion kGeneratorVersion{0x01004012};

// Each routable has a range of the component table, one behind the other. Boards with 37 pins have ten
// components of their own, which are the chip's, too.
void addRoutables(tRoutingDeviceNode& node, const tBoardRoutables& routables, bool has37Pins,
                  const tComponentConfigurationNode* components, tStatus2& status)
{
    // The order is that of the table. With 37 pins the ranges start at 0, 10, 80, 95, 103 and 105,
    // and end before 125; without them the first is left out, and the rest start at 0, 70, 85, 93
    // and 95.
    const struct {
        iRoutableResource* routable;
        u32 componentCount;
    } ranges[] = {{routables.chip, 10},        {routables.chip, 70}, {routables.analogInput, 15},
                  {routables.analogOutput, 8}, {routables.pll, 2},   {routables.counters, 20}};
    u32 number = 0;
    // A null routable still gets its number and its range, or those behind it would be shifted.
    for (const auto& [routable, componentCount] : std::span(ranges).subspan(has37Pins ? 0 : 1)) {
        node.addRoutable2(number++, routable, components, componentCount, 0, 0, status);
        components += componentCount;
    }
}
}

tRoutingDeviceNode* iZevraRoutableRegistrar::registerBoard(const tGUID& device, iDeviceNode* node,
                                                           const tBoardRoutables& routables,
                                                           std::span<const char* const> terminalSets,
                                                           tStatus2& status)
{
    if (status.code < 0) return nullptr;
    const tZevraVariant& row = getZevraVariant(variant);
    std::unique_ptr<tRoutingDeviceNode> routes;
    if (!allocating(status.code, [&] { routes = std::make_unique<tRoutingDeviceNode>(status); }))
        return nullptr;
    routes->setGeneratorVersion(kGeneratorVersion, status);
    allocating(status.code, [&] { routes->setTopographyClassName(row.topographyClass, status); });
    routes->setDIZDevice(node, status);
    routes->setVerticesCount(row.verticesCount, status);
    routes->setTerminalSetsMask(row.terminalSets.getMask(terminalSets), status);

    tComponentTable& components = tComponentTable::of(variant);
    components.acquire(status);
    // Nothing is held yet if acquire failed, so this return needs no release, unlike the error
    // path at the end.
    if (status.code < 0) return nullptr;
    addRoutables(*routes, routables, row.has37Pins, components.get(), status);
    tPoolOfRoutingPools::addDevice(device, routes.get(), status);
    if (status.code >= 0) return routes.release(); // the pool's, until unregisterBoard
    // Gives back the hold on the table. What goes wrong here is dropped, so that the caller sees
    // the first error.
    dropped([&](tStatus2& scratch) { components.release(scratch); });
    return nullptr;
}

void iZevraRoutableRegistrar::unregisterBoard(const tGUID& device, tStatus2& status)
{
    // Ownership comes back from the pool, and the entry is deleted at the end of this method.
    const std::unique_ptr<tRoutingDeviceNode> routes(tPoolOfRoutingPools::removeDevice(device, status));
    // Without an entry there was no hold on the table either, so unregistering twice does not
    // release it twice.
    if (routes) merged(status, [&](tStatus2& scratch) { tComponentTable::of(variant).release(scratch); });
}

void iZevraRoutableRegistrar::reserveAll(const tGUID& device, tStatus2& status)
{
    tPoolOfRoutingPools::reserveAll(device, status);
}

void iZevraRoutableRegistrar::releaseAll(const tGUID& device, tStatus2& status)
{
    tPoolOfRoutingPools::releaseAll(device, status);
}
}
