#include "source/qvtarvr/tChildDeviceGUIDList.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tSyncScope.h"

#include <algorithm>

namespace nQVUJR100 {
using namespace nQVVUN170::nDeviceEvents;

static constexpr tErrorSource kSource{"source/qvtarvr/tChildDeviceGUIDList"};

std::array<tDeviceEventRequest, 4> tChildDeviceGUIDList::getRequests()
{
    constexpr u32 kStarted = 32, kStopped = 34;
    constexpr u32 kClassA = 0x207A7162, kClassB = 0x7A716278; // " zqb", "zqbx"
    iObserverDeviceStarted* const started = this;
    iObserverDeviceStopped* const stopped = this;
    return {{{kStarted, kClassA, nullptr, started},
             {kStarted, kClassB, nullptr, started},
             {kStopped, kClassA, nullptr, stopped},
             {kStopped, kClassB, nullptr, stopped}}};
}

tChildDeviceGUIDList::tChildDeviceGUIDList(iDeviceNode& board, tStatus2& status) : board(board)
{
    if (status.code < 0) return;
    iDeviceTree* const devices = iDeviceTree::getDeviceTree();
    if (!devices) kSource.report(status, -50150, 34);
    lock = syncOpen({}, &status.code);
    if (status.code < 0) return;
    tree = devices;
    tree->registerEvents(getRequests().data(), 4, &status.code);
}

// Nobody may tell of a device once the lock is gone.
tChildDeviceGUIDList::~tChildDeviceGUIDList()
{
    if (tree)
        for (const tDeviceEventRequest& request : getRequests()) tree->unregisterEvent(request, nullptr);
    syncClose(lock, nullptr);
}

static tGUID getNodeGUID(iDeviceNode& node, tStatus2& status)
{
    tGUID guid;
    if (!node.getGUID(guid, &status.code)) status.code = mergeStatusCode(status.code, -50104);
    return guid;
}

// Events come for the devices of all boards.
u32 tChildDeviceGUIDList::onDeviceStarted(iDeviceNode* node, i32& code)
{
    tStatus2 status;
    status.code = code;
    if (node->getParent() == &board) {
        const tGUID guid = getNodeGUID(*node, status);
        tSyncScope scope(lock, status);
        if (scope) allocating(status.code, [&] { current.push_back(guid); });
    }
    code = status.code;
    return code >= 0;
}

void tChildDeviceGUIDList::onDeviceStopped(iDeviceNode* node, i32& code)
{
    tStatus2 status;
    status.code = code;
    const tGUID guid = getNodeGUID(*node, status);
    tSyncScope scope(lock, status);
    if (scope) {
        const auto stopped = std::ranges::find(current, guid);
        if (stopped != current.end()) current.erase(stopped);
    }
    code = status.code;
}

u32 tChildDeviceGUIDList::takeSnapshot(tStatus2& status)
{
    tSyncScope scope(lock, status);
    if (!scope || !allocating(status.code, [&] { snapshot = current; })) return 0;
    return static_cast<u32>(snapshot.size());
}

void tChildDeviceGUIDList::writeSnapshot(iObjectWriter& writer, tStatus2& status)
{
    tSyncScope scope(lock, status);
    if (!scope) return;
    for (const tGUID& guid : snapshot)
        if (status.code >= 0) guid.writeExternal(writer, status.code);
}
}
