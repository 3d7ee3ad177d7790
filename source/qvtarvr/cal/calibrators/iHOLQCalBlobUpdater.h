// Copies the calibration of a board from its EEPROM into the configuration store, where the experts of a task
// find it.
#pragma once

#include "includes/qvhavr/createAs.h"
#include "platform/qvbrqp/tGUID.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
class tTARVEEPROMRuntimeManager;

class iHOLQCalBlobUpdater : public virtual tObject {
public:
    QV_CLASS_ID(iHOLQCalBlobUpdater, tObject)
    // The EEPROM is connected.
    virtual void updateCalibrationBlob(const tGUID& device, const std::string& host,
                                       tTARVEEPROMRuntimeManager& eeprom,
                                       const tDeviceCapabilityRecord& record, tStatus2& status) = 0;
};

// As the board's model has it.
inline void runHOLQCalBlobUpdater(const tDeviceCapabilityRecord& record, const tGUID& device,
                                  const std::string& host, tTARVEEPROMRuntimeManager& eeprom,
                                  tStatus2& status)
{
    if (const auto updater = createAs<iHOLQCalBlobUpdater>(record.calibration->dataUpdaterClass, status))
        updater->updateCalibrationBlob(device, host, eeprom, record, status);
}
}
