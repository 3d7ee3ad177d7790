// Boards as the routing library knows them, and their terminals.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbrqp/tGUID.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvwev2p/iRoutableResource.h"
#include "platform/qvwev2p/topography.h"

namespace nQVWEV210 {
class tRoutingDeviceNode { // a record; borrows routables and tables
public:
    struct tRoutable {
        u32 number;
        iRoutableResource* resource; // null on a simulated board
        const tComponentConfigurationNode* first;
        u32 count; // tells what the routable is for
    };
    explicit tRoutingDeviceNode(tStatus2&) {}
    void setGeneratorVersion(tSSVersion, tStatus2&);
    void setTopographyClassName(const std::string&, tStatus2&);
    void setDIZDevice(iDeviceNode* node, tStatus2&); // the board's node
    void setVerticesCount(u32, tStatus2&);
    void setTerminalSetsMask(u32, tStatus2&);
    void addRoutable2(u32 number, iRoutableResource*, const tComponentConfigurationNode* first, u32 count,
                      u32, u32, tStatus2&);

    tSSVersion generatorVersion;
    std::string topographyClassName;
    iDeviceNode* device = nullptr;
    u32 verticesCount = 0;
    u32 terminalSetsMask = 0;
    std::vector<tRoutable> routables;
};
}

namespace nQVWEV220 {
class tRouteSettings;
}
namespace nQVWEV210 {
using nQVWEV220::tRouteSettings;

// Programs and reserves the routes of all boards. A destination has one driver; several tasks may hold the
// same route to it.
class tPoolOfRoutingPools {
public:
    static void addDevice(const tGUID&, tRoutingDeviceNode*, tStatus2&); // owns the node on success only
    static tRoutingDeviceNode* removeDevice(const tGUID&, tStatus2&);    // the caller's; unknown: null
    static void reserveAll(const tGUID&, tStatus2&);
    static void releaseAll(const tGUID&, tStatus2&);
    static void reserveTerminal(const tWString& terminal, const tGUID& device, tStatus2&);
    static void releaseTerminal(const tWString& terminal, const tGUID& device, tStatus2&);
    // used by tRouteSupervisor only:
    static void reserveRoute(const tRouteSettings&, tStatus2&);
    static void releaseRoute(const tRouteSettings&, tStatus2&);
    static void writeRoute(const tRouteSettings&, bool connect, tStatus2&);
};
}
