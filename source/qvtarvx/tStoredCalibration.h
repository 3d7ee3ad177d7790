// The calibration data of one board in the configuration store: a copy of what the board's EEPROM holds,
// first the inputs, then the outputs. Reports errors as those of its owner.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "platform/holq/IholqObjectEZPtr.h"

struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
class tStoredCalibration {
public:
    explicit tStoredCalibration(const tErrorSource& source) : source(source) {}

    // Once. Refuses a board that is not available.
    void open(const IholqObjectEZPtr& newDevice, const tDeviceCapabilityRecord* newBoard, tStatus2& status);
    bool hasData(tStatus2& status) const;                    // an alternate device has none
    void read(void* data, u32 size, tStatus2& status) const; // from the start; -200157 when there is less

    const tDeviceCapabilityRecord* getBoard() const { return board; } // null before `open`
    bool isAlternateDevice() const { return isAlternate; }

private:
    const tErrorSource& source;
    IholqObjectEZPtr device;
    const tDeviceCapabilityRecord* board = nullptr;
    bool isAlternate = false;
};
}
