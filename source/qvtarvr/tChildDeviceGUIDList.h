// The devices that hang off a board and run: it follows the events of the device tree. Who wants the list
// takes a snapshot of it, and gets that.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "platform/qvvunp/iDeviceTree.h"

#include <array>
#include <vector>

class iSync;

namespace nQVUJR100 {
class tChildDeviceGUIDList final : public nQVVUN170::nDeviceEvents::iObserverDeviceStarted,
                                   public nQVVUN170::nDeviceEvents::iObserverDeviceStopped {
public:
    tChildDeviceGUIDList(iDeviceNode& board, tStatus2& status); // after an error it stays empty
    ~tChildDeviceGUIDList() override;
    tChildDeviceGUIDList(const tChildDeviceGUIDList&) = delete;
    tChildDeviceGUIDList& operator=(const tChildDeviceGUIDList&) = delete;

    u32 takeSnapshot(tStatus2& status); // answers its length
    void writeSnapshot(iObjectWriter& writer, tStatus2& status);

private:
    u32 onDeviceStarted(iDeviceNode* node, i32& code) override;
    void onDeviceStopped(iDeviceNode* node, i32& code) override;
    std::array<tDeviceEventRequest, 4> getRequests();

    iDeviceNode& board;
    iSync* lock = nullptr;       // around both lists
    iDeviceTree* tree = nullptr; // null: no events come
    std::vector<tGUID> current, snapshot;
};
}
