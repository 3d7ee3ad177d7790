// What a primitive knows about the board that it runs on, and the lock that such primitives use.
#pragma once

#include "platform/crt/types.h"
#include "platform/qvbrqp/tGUID.h"
#include "platform/qvkwalp/tStatus2.h"

class iDeviceNode;
class iSync;
struct tDeviceCapabilityRecord;

namespace nQVUJP100 {
struct tDeviceInfoRecord { // one a driver; without a board as it stands here
    const tGUID* deviceGUID = nullptr;
    u32 deviceKey = 0xFFFFFFFF;
    iDeviceNode* deviceNode = nullptr;
    bool simulated = false;
    const tDeviceCapabilityRecord* capabilityRecord = nullptr;
};

bool isSimulatedBoard(iDeviceNode& node, i32* status);

void initDeviceInfoRecord(tDeviceInfoRecord& record, const tGUID* deviceGUID, u32 deviceKey,
                          iDeviceNode& node, const tDeviceCapabilityRecord* capabilityRecord,
                          tStatus2& status);

// The lock around a transfer primitive's interrupt-time state. An error keeps closeDeviceSync from closing:
// destructors pass a scratch status.
iSync* openDeviceSync(const tDeviceInfoRecord& record, tStatus2& status);
void closeDeviceSync(iSync*& sync, tStatus2& status);

class tDeviceInfoPrimitive {
public:
    virtual ~tDeviceInfoPrimitive() = default;
    const tDeviceInfoRecord& getDeviceInfo() const { return deviceInfo; }

protected:
    explicit tDeviceInfoPrimitive(const tDeviceInfoRecord& deviceInfo) : deviceInfo(deviceInfo) {}
    const tDeviceInfoRecord& deviceInfo; // the driver's
};
}
