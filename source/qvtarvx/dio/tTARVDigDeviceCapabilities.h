// What the digital lines of a board can do: the framework's view of them, and the board's capability record.
#pragma once

#include "platform/qvfuxp/tDigDeviceCapabilities.h"

struct tDeviceCapabilityRecord;
struct tDigitalPortCaps;

namespace nQVUJX100 {
class tTARVDigDeviceCapabilities : public nQVFUX100::tDigDeviceCapabilities {
public:
    QV_OBJECT(tTARVDigDeviceCapabilities, nQVFUX100::tDigDeviceCapabilities)
    void initialize(IholqObjectEZPtr device, tStatus2& status) override;

    const tDeviceCapabilityRecord* getRecord(tStatus2& status) const; // -50004: none
    std::string getStaticSupervisorName(u32 subdevice, tStatus2& status) const;
    bool canDrive(u32 subdevice, u32 line, tStatus2& status) const;
    bool onlyDrives(u32 subdevice) const; // an input reads back what was written

protected:
    virtual const tDeviceCapabilityRecord* findRecord(u32 productID, tStatus2& status) const;
    const tDigitalPortCaps* findPort(u32 subdevice) const; // null: the board has no such subdevice

    const tDeviceCapabilityRecord* record = nullptr;
};
}
