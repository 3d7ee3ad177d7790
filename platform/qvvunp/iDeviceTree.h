// The device tree: boards, their bridges and child devices, and the events about them.
#pragma once

#include "platform/qvbrqp/tGUID.h"

#include <vector>

class iBus;
class iDeviceNode {
public:
    virtual u32 getNumber(u32 property, i32* status) = 0; // numeric, 16 or 32 bits
    virtual u32 getTag(u32 property, i32* status) = 0;    // four characters, the first in the top byte
    virtual bool getGUID(tGUID& guid, i32* status) = 0;   // false: the node has none
    virtual iDeviceNode* getParent() = 0;                 // the board of a child device, else null
    virtual iBus* getBus(i32* status) = 0;                // null: none
    virtual void releaseBus(iBus** bus) = 0;              // clears the pointer
protected:
    virtual ~iDeviceNode() = default;
};

namespace nQVVUN170::nDeviceEvents {
class iObserver {
public:
    virtual ~iObserver() = default;
};
class iObserverDeviceStarted : public iObserver {
public:
    virtual u32 onDeviceStarted(iDeviceNode* node, i32& code) = 0;
};
class iObserverDeviceStopped : public iObserver {
public:
    virtual void onDeviceStopped(iDeviceNode* node, i32& code) = 0;
};
class iObserverConfirmPowerSuspend : public iObserver {
public:
    virtual u32 confirmPowerSuspend(u32 unused1, u32 unused2, i32* code) = 0;
};
}
struct tDeviceEventRequest {
    u32 code = 0;                // 32 started, 34 stopped, 36 confirm power suspend
    u32 classTag = 0;            // 32, 34: the class of child devices asked for
    iDeviceNode* node = nullptr; // 36: the board
    nQVVUN170::nDeviceEvents::iObserver* observer = nullptr; // of the code's interface
    bool operator==(const tDeviceEventRequest&) const = default;
};
class iDevObserverDeviceRemoved {
public:
    virtual ~iDevObserverDeviceRemoved() = default;
    virtual void onDeviceRemoved() = 0;
};

// Taking an observer back waits for its running call on another thread: the caller gives back any lock that
// the observer needs first.
class iDeviceTree {
public:
    static iDeviceTree* getDeviceTree();                    // null while hidden
    virtual iDeviceNode* getNode(u32 key, i32* status) = 0; // null without an error when unknown
    virtual void registerEvents(const tDeviceEventRequest* requests, u32 count, i32* status) = 0;
    virtual void unregisterEvent(const tDeviceEventRequest& request, i32* status) = 0;
    virtual void registerRemovalObserver(iDevObserverDeviceRemoved* observer, i32* status) = 0;
    virtual void removeRemovalObserver(iDevObserverDeviceRemoved* observer, i32* status) = 0;
    virtual std::vector<iDeviceNode*> getBridges(iDeviceNode& board, i32* status) = 0;

protected:
    virtual ~iDeviceTree() = default;
};

class iBoardModel;
namespace nSimulation {
struct tBoard {
    u32 key = 0; // device key given to tDriver::initialize
    u32 productID = 0, kind = 0, nodeTag = 0x3F3F3F3F;
    u32 dmaChannelCount = 3;      // count word of the board's bus record: 3, 4 or 6
    iBoardModel* model = nullptr; // not owned; null: writes are dropped, reads answer 0
};
iDeviceNode* addBoard(const tBoard& board);
iDeviceNode* addBridge(iDeviceNode& board, u32 vendorID);
iDeviceNode* addChild(iDeviceNode& board, u32 classTag, const tGUID& guid); // not started
void startChild(iDeviceNode& child);                                        // raises event 32
void stopChild(iDeviceNode& child);                                         // raises event 34
void removeBoard(iDeviceNode* board); // removal observers first, then the board and its nodes
void hideDeviceTree(bool hidden);
}
