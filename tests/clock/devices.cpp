// The device tree: what nodes tell about themselves, and who hears of their coming and going.
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/thread.h"

#include <gtest/gtest.h>

#include <functional>

using namespace nSimulation;
using namespace nQVVUN170::nDeviceEvents;

namespace {
constexpr u32 kSimulated = 0x2073696D, kBridge = 0x20706369, kClass = 0x207A7162, kOtherClass = 0x7A716278;

// Registers a board under key 7 before the test body and takes it away afterwards. The tree comes
// from a static call and not from the fixture, so a board left behind could still be there in the
// next test. A test that removes the board itself must leave null in `board`, which the destructor
// then passes on.
struct tDevices : testing::Test {
    iDeviceTree& tree = *iDeviceTree::getDeviceTree();
    iDeviceNode* board = addBoard({.key = 7, .productID = 0x70AF, .kind = kSimulated, .nodeTag = 0x41424344});
    i32 status = 0;

    ~tDevices() override { removeBoard(board); }
};

// Records the node before it runs `then`, so a callback that unregisters this observer still
// leaves the call that triggered it on record. The check for 0 and the write of -5 work as a pair:
// when two observers hear the same start, a shared `code` would fail the check of the second.
struct tStarted : iObserverDeviceStarted {
    u32 onDeviceStarted(iDeviceNode* node, i32& code) override
    {
        EXPECT_EQ(code, 0);
        code = -5; // must not reach the next observer
        seen.push_back(node);
        if (then) then();
        return 0;
    }
    std::vector<iDeviceNode*> seen;
    std::function<void()> then;
};
struct tStopped : iObserverDeviceStopped {
    void onDeviceStopped(iDeviceNode* node, i32&) override { seen.push_back(node); }
    std::vector<iDeviceNode*> seen;
};

TEST_F(tDevices, TellTheirProperties)
{
    iDeviceNode* bridge = addBridge(*board, 0x12D8);
    iDeviceNode* child = addChild(*board, kClass, {{1, 2, 3, 4}});
    constexpr u32 kNoTag = 0x3F3F3F3F;
    // Column i of `numbers` and `tags` is the expected answer for property i. The node's own tag
    // is asked for under 9, outside that range, and so has a field of its own.
    const struct {
        iDeviceNode* node;
        u32 numbers[4], tags[4], nodeTag;
    } cases[] = {
        {board, {0, 0, 0x70AF, 0}, {0, 0, kSimulated, 0}, 0x41424344},
        {bridge, {0, 0x12D8, 0, 0}, {0, kBridge, 0, kBridge}, kNoTag},
        {child, {0, 0, 0, 0}, {kClass, 0, 0, 0}, kNoTag},
    };
    for (const auto& [node, numbers, tags, nodeTag] : cases) {
        for (u32 property = 0; property < 4; ++property) {
            EXPECT_EQ(node->getNumber(property, &status), numbers[property]) << property;
            EXPECT_EQ(node->getTag(property, &status), tags[property]) << property;
        }
        EXPECT_EQ(node->getTag(9, &status), nodeTag);
        // The bridge is added with the board yet has no parent; it is found through getBridges
        // instead.
        EXPECT_EQ(node->getParent(), node == child ? board : nullptr);
        EXPECT_EQ(node->getBus(&status) != nullptr, node == board);
    }
    tGUID guid;
    EXPECT_FALSE(board->getGUID(guid, &status));
    EXPECT_TRUE(child->getGUID(guid, &status));
    EXPECT_EQ(guid, (tGUID{{1, 2, 3, 4}}));
    EXPECT_EQ(tree.getBridges(*board, &status), std::vector{bridge});

    EXPECT_EQ(tree.getNode(7, &status), board);
    EXPECT_EQ(tree.getNode(0, &status), nullptr); // children and bridges have no key
    EXPECT_EQ(status, 0);
    iBus *first = board->getBus(&status), *second = board->getBus(&status);
    EXPECT_EQ(first, second);
    // Takes the address of the pointer and nulls it, so the caller cannot go on with a bus it has
    // given back.
    board->releaseBus(&first);
    EXPECT_EQ(first, nullptr);

    hideDeviceTree(true);
    EXPECT_EQ(iDeviceTree::getDeviceTree(), nullptr);
    // Must happen before the test ends: the fixture of a later test dereferences what
    // getDeviceTree returns.
    hideDeviceTree(false);
}

TEST_F(tDevices, ReportStartsAndStopsOfTheAskedClass)
{
    iDeviceNode* child = addChild(*board, kClass, {});
    iDeviceNode* other = addChild(*board, kOtherClass, {});
    tStarted started, alsoStarted;
    tStopped stopped;
    // The number picks the event: 32 goes to the start observers, 34 to the stop observer. The
    // entry with 36 also names `started`, so a start told under it would show as a second entry in
    // `started.seen`.
    const tDeviceEventRequest requests[] = {{32, kClass, nullptr, &started},
                                            {32, kClass, nullptr, &alsoStarted},
                                            {34, kClass, nullptr, &stopped},
                                            {36, 0, board, &started}};
    startChild(*child); // before the registration: unseen
    tree.registerEvents(requests, 4, &status);
    for (iDeviceNode* node : {child, other}) {
        startChild(*node);
        stopChild(*node);
    }
    EXPECT_EQ(started.seen, std::vector{child});
    EXPECT_EQ(alsoStarted.seen, std::vector{child});
    EXPECT_EQ(stopped.seen, std::vector{child});

    // An observer may take itself and others back while it is told.
    started.then = [&] {
        // `started` is registered first and drops all four requests while the first start is being
        // told, so `alsoStarted` stays at 1 and `started` reaches 2. The second start then finds
        // nobody.
        for (const tDeviceEventRequest& request : requests) tree.unregisterEvent(request, &status);
    };
    startChild(*child);
    startChild(*child);
    EXPECT_EQ(started.seen.size(), 2u);
    EXPECT_EQ(alsoStarted.seen.size(), 1u);
    tree.unregisterEvent(requests[0], &status); // unknown by now
    EXPECT_EQ(status, 0);
}

TEST_F(tDevices, UnregisteringWaitsForARunningObserver)
{
    iDeviceNode* child = addChild(*board, kClass, {});
    bool isRunning = false;
    tStarted started;
    started.then = [&] {
        isRunning = true;
        tThreadUtility::sleep(10);
        isRunning = false;
    };
    const tDeviceEventRequest request{32, kClass, nullptr, &started};
    tree.registerEvents(&request, 1, &status);
    tHostThread starter([&] { startChild(*child); });
    settle();
    EXPECT_TRUE(isRunning);
    // Has to block until the callback has left its sleep of 10 ms. An earlier return would leave a
    // thread inside `started`, a local that dies with this test.
    tree.unregisterEvent(request, &status);
    EXPECT_FALSE(isRunning);
}

TEST_F(tDevices, RemovalIsToldWhileTheBoardStillExists)
{
    struct tRemoved : iDevObserverDeviceRemoved {
        void onDeviceRemoved() override
        {
            // Counts a call only if the board is still found under its key: a notice after the
            // removal would leave 0, and a repeated one would give 2.
            seen += iDeviceTree::getDeviceTree()->getNode(7, nullptr) != nullptr;
        }
        int seen = 0;
    } observer, former;
    tree.registerRemovalObserver(&observer, &status);
    tree.registerRemovalObserver(&former, &status);
    tree.removeRemovalObserver(&former, &status);
    // The exchange leaves null for the fixture's destructor, which would otherwise remove the same
    // board a second time.
    removeBoard(std::exchange(board, nullptr));
    EXPECT_EQ(observer.seen, 1);
    EXPECT_EQ(former.seen, 0);
    EXPECT_EQ(tree.getNode(7, &status), nullptr);
    tree.removeRemovalObserver(&observer, &status);
}
}
