/*
 * Collects what describes one device for routing: plain values, each replaced by the next call,
 * and a list of routables that grows with `addRoutable2`. A status that already holds an error
 * leaves everything as it was.
 */
#include "platform/qvwev2p/tPoolOfRoutingPools.h"

namespace nQVWEV210 {
void tRoutingDeviceNode::setGeneratorVersion(tSSVersion version, tStatus2& status)
{
    if (status.code >= 0) generatorVersion = version;
}

void tRoutingDeviceNode::setTopographyClassName(const std::string& name, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { topographyClassName = name; });
}

void tRoutingDeviceNode::setDIZDevice(iDeviceNode* node, tStatus2& status)
{
    if (status.code >= 0) device = node;
}

void tRoutingDeviceNode::setVerticesCount(u32 count, tStatus2& status)
{
    if (status.code >= 0) verticesCount = count;
}

void tRoutingDeviceNode::setTerminalSetsMask(u32 mask, tStatus2& status)
{
    if (status.code >= 0) terminalSetsMask = mask;
}

// The two unnamed numbers are not kept. Entries are appended in call order, and a repeated number
// adds a second entry.
void tRoutingDeviceNode::addRoutable2(u32 number, iRoutableResource* resource,
                                      const tComponentConfigurationNode* first, u32 count, u32, u32,
                                      tStatus2& status)
{
    if (status.code >= 0)
        allocating(status.code, [&] { routables.push_back({number, resource, first, count}); });
}
}
