// One board as one object: opens it and owns all its primitives. A member that is null says that the board
// lacks the function.
#pragma once

#include "platform/qvbrqp/tGUID.h"
#include "source/qvtarvp/dravik/zevra/eeprom/tZevraCalDeviceFunctions.h"

#include <vector>

class iDeviceNode;

namespace nQVUJP100 {
struct tDeviceInfoRecord;
struct tDravikCDIOSubsystem;
class tAISubsystem;
class tDIOSubsystem;
class tDravikAOSubsystem;
class tDravikAnalogTriggerPrimitive;
class tDravikBus;
class tDravikFREQOUTPrimitive;
class tDravikPLLPrimitive;
class tPCIDravikLineFilterPrimitive;

class tZevraDevice {
public:
    // After an error the object holds what was built before it, and is good for destruction only.
    tZevraDevice(u32 deviceKey, const tGUID& deviceGUID, const tDeviceInfoRecord& deviceInfo,
                 tStatus2& status);
    ~tZevraDevice();
    tZevraDevice(const tZevraDevice&) = delete;
    tZevraDevice& operator=(const tZevraDevice&) = delete;

    const tGUID deviceGUID;
    const tDeviceInfoRecord& deviceInfo; // the driver's
    iDeviceNode* deviceNode = nullptr;
    const tDeviceCapabilityRecord* capabilityRecord = nullptr;

    // Destroyed from the last to the first.
    std::unique_ptr<tDravikBus> bus;
    tZevraCalDeviceFunctions calibrationFunctions;
    std::unique_ptr<tAISubsystem> aiSubsystem;
    std::vector<std::unique_ptr<tPCIDravikLineFilterPrimitive>> lineFilters; // by line group
    std::unique_ptr<tDIOSubsystem> dioSubsystem;
    std::unique_ptr<tDravikCDIOSubsystem> cdioSubsystem;
    std::unique_ptr<tDravikFREQOUTPrimitive> freqOutPrimitive;
    std::unique_ptr<tDravikAOSubsystem> aoSubsystem;
    std::unique_ptr<iReferenceVoltagePrimitive> generalPWM1, generalPWM0; // levels of the analog trigger
    std::unique_ptr<tDravikAnalogTriggerPrimitive> analogTrigger;
    std::unique_ptr<tDravikPLLPrimitive> pllPrimitive;

private:
    void findBoard(u32 deviceKey, tStatus2& status);
    void build(tStatus2& status);
    void resetStaticAIControl(tStatus2& status);
    void buildDigital(tStatus2& status);
    void buildAnalogTrigger(tStatus2& status);
};
}
