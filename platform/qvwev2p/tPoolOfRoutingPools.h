// Boards as the routing library knows them, and their terminals.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbrqp/tGUID.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvwev2p/iRoutableResource.h"
#include "platform/qvwev2p/topography.h"

namespace nQVWEV210 {
class tRoutingDeviceNode {
public:
    explicit tRoutingDeviceNode(tStatus2&);
    void setGeneratorVersion(tSSVersion, tStatus2&);
    void setTopographyClassName(const std::string&, tStatus2&);
    void setDIZDevice(iDeviceNode* node, tStatus2&); // the board's node (qvvunp.md)
    void setVerticesCount(u32, tStatus2&);
    void setTerminalSetsMask(u32, tStatus2&);
    void addRoutable2(u32 number, iRoutableResource*, const tComponentConfigurationNode* first, u32 count,
                      u32, u32, tStatus2&);
};
}

namespace nQVWEV220 {
class tRouteSettings;
}
namespace nQVWEV210 {
using nQVWEV220::tRouteSettings;
class tPoolOfRoutingPools {
public:
    static void addDevice(const tGUID&, tRoutingDeviceNode*, tStatus2&);
    static tRoutingDeviceNode* removeDevice(const tGUID&, tStatus2&);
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
