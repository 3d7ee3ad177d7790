#include "source/qvtarvr/tChildDeviceDisabler.h"

#include "source/qvtarvr/driverRequests.h"

namespace nQVUJR100 {
using namespace nQVDOSK120;
using tAdapter = nQVDOSK100::iDriverClientCompatibilityAdapter;

static constexpr tErrorSource kSource{"source/qvtarvr/tChildDeviceDisabler"};

tChildDeviceDisabler::tChildDeviceDisabler(tDriverProxy& board, tStatus2& status)
    : board(board.getDriver(status))
{
}

void tChildDeviceDisabler::disableAll(tStatus2& status)
{
    collectChildren(status);
    if (status.code < 0) return;
    for (std::size_t i = children.size(); i-- > 0;) {
        stepChild(&tAdapter::suspendDriver, children[i], status);
        if (status.code >= 0) continue;
        while (++i < children.size())
            dropped([&](tStatus2& scratch) { stepChild(&tAdapter::resumeDriver, children[i], scratch); });
        return;
    }
}

// When the board does not tell its children, those that were suspended run again.
void tChildDeviceDisabler::enableAll(tStatus2& status)
{
    if (status.code < 0) return;
    collectChildren(status);
    for (const tGUID& child : children)
        merged(status, [&](tStatus2& scratch) { stepChild(&tAdapter::resumeDriver, child, scratch); });
}

// The old list stays until the new one is complete.
void tChildDeviceDisabler::collectChildren(tStatus2& status)
{
    constexpr u32 kRoomForGUID = 48; // in the form of any host
    std::vector<tGUID> found;
    const u32 count = queryU32(*board, tDriver::kCountChildDevices, status);
    if (status.code >= 0 && count != 0) {
        nQVDOSK100::tFixedSizeControlParameterBlock out(count * kRoomForGUID);
        board->control(tDriver::kGetChildDevices, nullptr, &out, status);
        for (u32 i = 0; i < count && status.code >= 0; ++i) {
            tGUID child;
            child.readExternal(out.getObjectReader(), status.code);
            allocating(status.code, [&] { found.push_back(child); });
        }
    }
    if (status.code >= 0) children = std::move(found);
}

static tAdapter* findAdapter(tObject* client, tStatus2& status)
{
    if (nQVBRQ100::cast<nQVDOSK100::iDriverClient>(client)) return nQVBRQ100::cast<tAdapter>(client);
    auto* newer = nQVBRQ100::cast<iDriverClient>(client);
    if (!newer) return nullptr;
    return nQVBRQ100::cast<tAdapter>(newer->getInterface(tAdapter::staticGetClass(status.code), status));
}

void tChildDeviceDisabler::stepChild(tStep step, const tGUID& child, tStatus2& status)
{
    constexpr i32 kNoClient = -50002;
    const auto fail = [&](u32 line) { kSource.report(status.clear(), kNoClient, line); };
    if (status.code < 0) return;
    tObject* client = tDriverBroker::createDriverClient(child, status);
    if (status.code < 0 || !client) return fail(159);

    tAdapter* adapter = findAdapter(client, status);
    if (adapter)
        (adapter->*step)(status);
    else
        fail(171);
    merged(status, [&](tStatus2& scratch) { tDriverBroker::destroyDriverClient(client, scratch); });
}
}
