#include "platform/qvvunp/iDeviceTree.h"

#include "platform/bus/tBus.h"
#include "platform/qvkwalp/statusCode.h"
#include "platform/qvvunp/tObservers.h"

#include <optional>

using namespace nQVVUN170::nDeviceEvents;

namespace {
constexpr u32 kBridgeTag = 0x20706369; // " pci"
enum : u32 { kStarted = 32, kStopped = 34 };

struct tProperties {
    u32 vendorID = 0, productID = 0;                                                    // numbers
    u32 classTag = 0, bridgeTag = 0, kind = 0, nodeTag = nSimulation::tBoard().nodeTag; // four characters
};

// A board, or what belongs to one: a bridge above it, a device below it.
class tNode final : public iDeviceNode {
public:
    explicit tNode(const nSimulation::tBoard& board)
        : key(board.key),
          bus(std::in_place, board.model, board.dmaChannelCount),
          properties{.productID = board.productID, .kind = board.kind, .nodeTag = board.nodeTag}
    {
    }
    tNode(const tProperties& properties, iDeviceNode* board, bool isBridge, const tGUID* guid)
        : board(board), isBridge(isBridge), properties(properties)
    {
        if (guid) this->guid = *guid;
    }

    u32 getNumber(u32 property, i32* status) override
    {
        if (hasFailed(status)) return 0;
        switch (property) {
        case 1: return properties.vendorID;
        case 2: return properties.productID;
        default: return 0;
        }
    }

    u32 getTag(u32 property, i32* status) override
    {
        if (hasFailed(status)) return 0;
        switch (property) {
        case 0: return properties.classTag;
        case 1:
        case 3: return properties.bridgeTag;
        case 2: return properties.kind;
        case 9: return properties.nodeTag;
        default: return 0;
        }
    }

    bool getGUID(tGUID& result, i32* status) override
    {
        if (hasFailed(status) || !guid) return false;
        result = *guid;
        return true;
    }

    iDeviceNode* getParent() override { return isBridge ? nullptr : board; }
    iBus* getBus(i32* status) override { return bus && !hasFailed(status) ? &*bus : nullptr; }
    void releaseBus(iBus** held) override { *held = nullptr; }

    const u32 key = 0;                  // boards only
    iDeviceNode* const board = nullptr; // null for a board itself
    const bool isBridge = false;
    std::optional<nSimulation::tBus> bus;

private:
    const tProperties properties;
    std::optional<tGUID> guid;
};

class tDeviceTree final : public iDeviceTree {
public:
    iDeviceNode* getNode(u32 key, i32* status) override
    {
        if (hasFailed(status)) return nullptr;
        for (const auto& node : nodes)
            if (!node->board && node->key == key) return node.get();
        return nullptr;
    }

    void registerEvents(const tDeviceEventRequest* list, u32 count, i32* status) override
    {
        if (hasFailed(status)) return;
        i32 code = 0;
        allocating(code, [&] {
            for (u32 i = 0; i < count; ++i) requests.add(list[i]);
        });
        reportCode(status, code);
    }

    void unregisterEvent(const tDeviceEventRequest& request, i32* status) override
    {
        if (!hasFailed(status)) requests.remove(request);
    }

    void registerRemovalObserver(iDevObserverDeviceRemoved* observer, i32* status) override
    {
        if (hasFailed(status)) return;
        i32 code = 0;
        allocating(code, [&] { removalObservers.add(observer); });
        reportCode(status, code);
    }

    void removeRemovalObserver(iDevObserverDeviceRemoved* observer, i32* status) override
    {
        if (!hasFailed(status)) removalObservers.remove(observer);
    }

    std::vector<iDeviceNode*> getBridges(iDeviceNode& board, i32* status) override
    {
        std::vector<iDeviceNode*> bridges;
        if (hasFailed(status)) return bridges;
        i32 code = 0;
        allocating(code, [&] {
            for (const auto& node : nodes)
                if (node->isBridge && node->board == &board) bridges.push_back(node.get());
        });
        reportCode(status, code);
        return bridges;
    }

    template <class... Arguments> iDeviceNode* add(const Arguments&... arguments)
    {
        return nodes.emplace_back(std::make_unique<tNode>(arguments...)).get();
    }

    void tell(u32 event, iDeviceNode& child)
    {
        const u32 classTag = child.getTag(0, nullptr);
        requests.tell([&](const tDeviceEventRequest& request) {
            if (request.code != event || request.classTag != classTag) return;
            i32 code = 0;
            if (event == kStarted) {
                if (auto* observer = dynamic_cast<iObserverDeviceStarted*>(request.observer))
                    observer->onDeviceStarted(&child, code);
            } else if (auto* observer = dynamic_cast<iObserverDeviceStopped*>(request.observer)) {
                observer->onDeviceStopped(&child, code);
            }
        });
    }

    void remove(iDeviceNode* board)
    {
        removalObservers.tell([](iDevObserverDeviceRemoved* observer) { observer->onDeviceRemoved(); });
        std::erase_if(nodes, [&](const auto& node) { return node.get() == board || node->board == board; });
    }

    bool isHidden = false;

private:
    std::vector<std::unique_ptr<tNode>> nodes;
    nSimulation::tObservers<tDeviceEventRequest> requests;
    nSimulation::tObservers<iDevObserverDeviceRemoved*> removalObservers;
};

// Never destroyed: modules let go of it when the process ends.
tDeviceTree& tree()
{
    static tDeviceTree* const instance = new tDeviceTree;
    return *instance;
}
}

iDeviceTree* iDeviceTree::getDeviceTree()
{
    return tree().isHidden ? nullptr : &tree();
}

namespace nSimulation {
iDeviceNode* addBoard(const tBoard& board)
{
    return tree().add(board);
}

iDeviceNode* addBridge(iDeviceNode& board, u32 vendorID)
{
    return tree().add(tProperties{.vendorID = vendorID, .bridgeTag = kBridgeTag}, &board, true, nullptr);
}

iDeviceNode* addChild(iDeviceNode& board, u32 classTag, const tGUID& guid)
{
    return tree().add(tProperties{.classTag = classTag}, &board, false, &guid);
}

void startChild(iDeviceNode& child)
{
    tree().tell(kStarted, child);
}

void stopChild(iDeviceNode& child)
{
    tree().tell(kStopped, child);
}

void removeBoard(iDeviceNode* board)
{
    if (board) tree().remove(board);
}

void hideDeviceTree(bool hidden)
{
    tree().isHidden = hidden;
}
}
