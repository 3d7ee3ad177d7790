/*
 * Keeps the lines of a task in groups, one per subdevice, with groups and lines both in ascending
 * order of their numbers. Adding a line refuses duplicates, finds or makes the group, then creates
 * the node through an overridable factory and inserts it. Removing a line leaves its group behind
 * even if that is now empty, so a caller can first list the empty groups and delete them later.
 * The tree owns groups and lines through raw pointers, and `initialize` has to come before
 * `addLine`, which reads port sizes from the capabilities.
 */
#include "platform/qvfuxp/tLineTree.h"

#include "platform/qvfuxp/newObject.h"

#include <algorithm>

namespace nQVFUX100 {
u32 tSubdeviceNode::getLineMask() const
{
    u32 mask = 0;
    for (const tLineNode* line : lines) mask |= 1u << line->getLineNumber();
    return mask;
}

tLineTree::~tLineTree()
{
    for (tSubdeviceNode* subdevice : subdevices) {
        for (tLineNode* line : subdevice->lines) delete line;
        delete subdevice;
    }
}

void tLineTree::initialize(tDigDeviceCapabilities* newCapabilities, tStatus2& status)
{
    if (status.code < 0) return;
    capabilities = newCapabilities;
    deviceNode.reset(_createDeviceNode(status));
}

tDeviceNode* tLineTree::_createDeviceNode(tStatus2& status)
{
    return newObject<tDeviceNode>(status, status);
}

tLineNode* tLineTree::_createLineNode(u32 line, tSubdeviceNode* subdevice, tStatus2& status)
{
    return newObject<tLineNode>(status, line, subdevice, status);
}

tLineNode* tLineTree::find(u32 subdevice, u32 line)
{
    for (tSubdeviceNode* group : subdevices)
        for (tLineNode* node : group->lines)
            if (group->number == subdevice && node->getLineNumber() == line) return node;
    return nullptr;
}

// One binary search serves both ends: it finds the group, or else the place that keeps the order.
tSubdeviceNode* tLineTree::provideSubdevice(u32 number, tStatus2& status)
{
    const auto place = std::ranges::lower_bound(subdevices, number, {}, &tSubdeviceNode::number);
    if (place != subdevices.end() && (*place)->number == number) return *place;
    tSubdeviceNode* added = nullptr;
    allocating(status.code, [&] {
        const std::vector<tPortCaps>& ports = capabilities->getPortCapsList();
        // A port missing from the list counts as 32 lines and so gets 4 bytes; a port of 12 lines
        // gets 2.
        const u32 lineCount = number < ports.size() ? ports[number].lineCount : 32;
        auto subdevice = std::make_unique<tSubdeviceNode>(number, lineCount <= 8    ? 1
                                                                  : lineCount <= 16 ? 2
                                                                                    : 4);
        // Ownership passes on only after the insertion, so a failed allocation still frees the new
        // group.
        added = *subdevices.insert(place, subdevice.get());
        subdevice.release();
    });
    return added;
}

tLineNode* tLineTree::addLine(const tDigLine& line, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (find(line.subdevice, line.line)) {
        status.code = -200371;
        return nullptr;
    }
    tSubdeviceNode* const subdevice = provideSubdevice(line.subdevice, status);
    std::unique_ptr<tLineNode> node(subdevice ? _createLineNode(line.line, subdevice, status) : nullptr);
    if (!node || status.code < 0) return nullptr;
    // Copying the name and growing the list can both fail; until `release` the node belongs to
    // `node` and is freed on that path.
    const bool isAdded = allocating(status.code, [&] {
        node->name = line.name;
        const auto place =
            std::ranges::lower_bound(subdevice->lines, line.line, {}, &tLineNode::getLineNumber);
        subdevice->lines.insert(place, node.get());
    });
    return isAdded ? node.release() : nullptr;
}

void tLineTree::removeLine(tLineNode* line)
{
    if (!line) return;
    std::erase(line->getSubdevice()->lines, line);
    delete line;
}

void tLineTree::getUnusedSubdevices(std::vector<tSubdeviceNode*>& list, tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code, [&] {
        std::ranges::copy_if(subdevices, std::back_inserter(list),
                             [](const tSubdeviceNode* subdevice) { return subdevice->lines.empty(); });
    });
}

void tLineTree::removeUnusedSubdevices(tStatus2& status)
{
    if (status.code < 0) return;
    // The predicate runs exactly once per element, so deleting in it is sound. Pointers obtained
    // from `getUnusedSubdevices` dangle afterwards.
    std::erase_if(subdevices, [](tSubdeviceNode* subdevice) {
        if (!subdevice->lines.empty()) return false;
        delete subdevice;
        return true;
    });
}
}
