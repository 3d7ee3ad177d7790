// What the calibration of a board works with: its EEPROM and its adjustable reference voltage.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

#include <memory>

struct tDeviceCapabilityRecord;

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class iBaseEEPROM;
class iEEPROMContentMap;
class iReferenceVoltagePrimitive;
class tEEPROM;

struct tZevraCalDeviceFunctions { // destroyed from the last to the first
    tZevraCalDeviceFunctions();
    tZevraCalDeviceFunctions(tZevraCalDeviceFunctions&&) noexcept;
    tZevraCalDeviceFunctions& operator=(tZevraCalDeviceFunctions&&) noexcept;
    ~tZevraCalDeviceFunctions();

    std::unique_ptr<iReferenceVoltagePrimitive> calibrationPWM;
    std::unique_ptr<iBaseEEPROM> eeprom;
    std::unique_ptr<iEEPROMContentMap> contentMap;
    std::unique_ptr<tEEPROM> eepromFront; // over the two before it
};

// Empty for a board without an EEPROM. After an error, what was made before it.
tZevraCalDeviceFunctions createCalDeviceFunctions(const tDeviceCapabilityRecord& record,
                                                  nQVUJRLP100::nDravik::tDravik& chip, bool simulated,
                                                  tStatus2& status);
}
