/*
 * Keeps what belongs to one device: its node, its capability record, its board and its place in
 * the resource pool. initialize finds the node and the record, and createBoard needs both. During
 * a suspension a placeholder stands in the pool for the board. Board and placeholder are entered
 * under the same device GUID, so unregisterBoard removes either, and it must run before their
 * memory is freed.
 */
#include "source/qvtarvr/dravik/zevra/tDriver.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvr/dravik/zevra/tDriverBoard.h"
#include "source/qvtarvr/tChildDeviceGUIDList.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
using nQVDOSK100::tGeneralIdentifier, nQVDOSK100::tGUIDIdentifier;

static constexpr tErrorSource kSource{"source/qvtarvr/dravik/zevra/tDriver"};

tDriver::tDriver() = default;

tDriver::~tDriver()
{
    // Both ways empty the pool of this device; the first also frees the placeholder.
    if (suspended)
        removeSuspendPlaceholder();
    else
        unregisterBoard();
    iDeviceTree* tree = iDeviceTree::getDeviceTree();
    if (tree && wantsPowerEvents()) tree->unregisterEvent(getPowerSuspendRequest(), nullptr);
}

void tDriver::initialize(const tGUID& device, u32 deviceKey, tStatus2& status)
{
    constexpr u32 kProductID = 2, kNodeTag = 9; // properties of the node
    if (status.code < 0) return;
    deviceGUID = device;
    deviceInfo.deviceKey = deviceKey;
    resourcePool = nQVDOSK100::tResourcePool::instance(status);

    iDeviceTree* tree = iDeviceTree::getDeviceTree();
    iDeviceNode* node = tree ? tree->getNode(deviceKey, &status.code) : nullptr;
    deviceInfo.deviceNode = node;
    if (!node) return kSource.report(status, -50300, 317);
    productID = node->getNumber(kProductID, &status.code);
    nodeTag = node->getTag(kNodeTag, &status.code);
    childDevices.reset();
    allocating(status.code, [&] { childDevices = std::make_unique<tChildDeviceGUIDList>(*node, status); });

    const tDeviceCapabilityRecord* record = findCapabilityRecord(productID, status.code);
    if (!record) return kSource.report(status, -50300, 336);
    initDeviceInfoRecord(deviceInfo, &deviceGUID, deviceKey, *node, record, status);
    // Asked after initDeviceInfoRecord, because the answer depends on the capability record in
    // deviceInfo.
    if (wantsPowerEvents()) {
        const tDeviceEventRequest request = getPowerSuspendRequest();
        tree->registerEvents(&request, 1, &status.code);
    }
}

// The others are asked through their bus.
bool tDriver::wantsPowerEvents() const
{
    return deviceInfo.capabilityRecord && deviceInfo.capabilityRecord->bus->kind == kBusUSB;
}

// Registration and unregistration both build their request here, so that the two match in code,
// node and observer.
tDeviceEventRequest tDriver::getPowerSuspendRequest()
{
    constexpr u32 kConfirmPowerSuspend = 36;
    return {.code = kConfirmPowerSuspend, .node = deviceInfo.deviceNode, .observer = this};
}

// --------------------------------------------------------------------------------------------------- board

void tDriver::createBoard(tStatus2& status)
{
    hasBuildFailed = false; // who comes meanwhile must not build, too
    if (!deviceInfo.deviceNode || !deviceInfo.capabilityRecord)
        status.code = mergeStatusCode(status.code, -50300);
    if (status.code >= 0)
        allocating(status.code, [&] {
            // The pool may hold pointers into the board once registerResources has run, so on
            // failure the resources are removed before the board is destroyed.
            board = std::make_unique<tDriverBoard>(deviceGUID, deviceInfo, reservationCount);
            board->create(status);
            board->registerResources(*resourcePool, status);
        });
    if (status.code >= 0) return;
    unregisterBoard();
    board.reset();
    // Set last, after the cleanup, so the failure shows when nothing of the board is left.
    hasBuildFailed = true;
}

// Also runs for a board that was built in part, and from the destructor after an initialize that
// failed early; hence the two null checks. Errors of the removal are dropped, as neither caller
// could act on them.
void tDriver::unregisterBoard()
{
    routesReserved = deviceReserved = false; // all holds go with the resources
    if (resourcePool)
        dropped(
            [&](tStatus2& scratch) { resourcePool->removeResource(tGUIDIdentifier(deviceGUID), scratch); });
    if (board) board->unregisterRoutes();
}

// ----------------------------------------------------------------------------------------------- suspension

// While the power is off, the framework finds the board there, and taken.
void tDriver::addSuspendPlaceholder(tStatus2& status)
{
    using tPool = tRefCountingResourcePoolWrapper<tSingularResourcePool<void*>>;
    if (status.code < 0) return;
    // The wrapper shares reservationCount with the board's resources and lends a null pointer,
    // since there is no hardware to hand out.
    if (!allocating(status.code,
                    [&] { suspendPlaceholder = std::make_unique<tPool>(reservationCount, nullptr); }))
        return;
    resourcePool->addResource(tGeneralIdentifier(deviceGUID, "", 1), suspendPlaceholder.get(), status);
    // Taken at once, so that no task can reserve the placeholder as if the board were ready.
    holdBoard(status);
}

void tDriver::removeSuspendPlaceholder()
{
    // The pool was given a plain pointer to the placeholder, so it has to forget it before the
    // reset below.
    unregisterBoard();
    suspendPlaceholder.reset();
}
}
