#include "source/qvtarvp/tDeviceInfoPrimitive.h"

#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/iSync.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
bool isSimulatedBoard(iDeviceNode& node, i32* status)
{
    constexpr u32 kKind = 2, kSimulated = 0x2073696D; // " sim"
    return node.getTag(kKind, status) == kSimulated;
}

void initDeviceInfoRecord(tDeviceInfoRecord& record, const tGUID* deviceGUID, u32 deviceKey,
                          iDeviceNode& node, const tDeviceCapabilityRecord* capabilityRecord,
                          tStatus2& status)
{
    if (status.code < 0) return;
    record = {deviceGUID, deviceKey, &node, isSimulatedBoard(node, &status.code), capabilityRecord};
}

iSync* openDeviceSync(const tDeviceInfoRecord& record, tStatus2& status)
{
    constexpr u32 kOther = 0, kCommon = 4; // two kinds of lock
    if (status.code < 0) return nullptr;
    const auto needsOther = [](tBusKind bus) {
        return bus == kBusUSB || bus == kBusKind6 || bus == kBusKind9;
    };
    const bool other = !record.simulated && needsOther(record.capabilityRecord->bus->kind);
    return syncOpen({.kind = other ? kOther : kCommon}, &status.code);
}

void closeDeviceSync(iSync*& sync, tStatus2& status)
{
    if (status.code < 0) return;
    syncClose(sync, &status.code);
    sync = nullptr;
}
}
