// The updater for boards with the common calibration layout.
#pragma once

#include "source/qvtarvr/cal/calibrators/iHOLQCalBlobUpdater.h"

namespace nQVUJR100 {
// Keeps nothing between calls: the EEPROM, the record and the status are borrowed for one update,
// so one object can serve several boards in turn.
class tPelraCalHOLQLoader final : public iHOLQCalBlobUpdater {
public:
    QV_OBJECT(tPelraCalHOLQLoader, iHOLQCalBlobUpdater)
    void updateCalibrationBlob(const tGUID& device, const std::string& host,
                               tTARVEEPROMRuntimeManager& eeprom, const tDeviceCapabilityRecord& record,
                               tStatus2& status) override;
};
}
