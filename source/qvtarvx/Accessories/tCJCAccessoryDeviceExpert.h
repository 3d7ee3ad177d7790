// An accessory with a cold-junction sensor, which one of the board's channels measures.
#pragma once

#include "source/qvtarvx/Accessories/tAccessoryDeviceExpert.h"

struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
// Adds to the base class the choice of the sensor's channel; the channels themselves carry the
// attributes.
class tCJCAccessoryDeviceExpert : public tAccessoryDeviceExpert {
public:
    QV_OBJECT(tCJCAccessoryDeviceExpert, tAccessoryDeviceExpert)
    void initialize(iTaskFacade* newTask, IholqObjectEZPtr newConfiguration, tStatus2& status) override;
    void compile(tStatus2& status) override;

protected:
    std::unique_ptr<tChannelExpert>
    createChannelExpert(const tWString& name, iChannelExpert* boardChannel,
                        const nQVJUV200::tPhysicalChannelConfiguration& configuration,
                        tStatus2& status) override;

private:
    // Needs capabilities and productID to be set, so initialize calls it last.
    tWString findSensorChannel(u32 connector) const;

    u32 productID = 0;
    // Null until initialize has found the board's record; also selects the catalogue row that fits
    // the board's connectors.
    const tDeviceCapabilityRecord* capabilities = nullptr;
    tWString sensorChannel; // "ai0"
};
}
