// What the configuration store knows of a board's calibration: a copy of what the board's EEPROM holds, first
// the inputs, then the outputs. Errors are reported as those of the caller.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "platform/holq/IholqObjectEZPtr.h"

namespace nQVUJX100 {
// Reports a board that is not available. Alternate devices (answer 1) have no calibration.
u32 checkStoredDevice(const tErrorSource& source, const IholqObjectEZPtr& device, tStatus2& status);

// -200157 when the store has less.
void readStoredCalibration(const tErrorSource& source, const IholqObjectEZPtr& device, void* data, u32 size,
                           tStatus2& status);
}
