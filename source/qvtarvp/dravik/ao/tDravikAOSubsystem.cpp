#include "source/qvtarvp/dravik/ao/tDravikAOSubsystem.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvp/dravik/ao/tDravikAO_DACPrimitive.h"
#include "source/qvtarvp/dravik/ao/tDravikAO_PWM_DACPrimitive.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/ao/tDravikAOSubsystem"};

std::unique_ptr<tBaseAO_DACPrimitive> createDAC(const tAOCaps& caps, u32 channel, tDravikBus& bus,
                                                const tDeviceInfoRecord& deviceInfo, tStatus2& status)
{
    if (caps.hasUnsignedCodes)
        return std::make_unique<tDravikAO_PWM_DACPrimitive>(channel, bus, deviceInfo, status);
    return std::make_unique<tDravikAO_DACPrimitive>(caps.isBipolar != 0, caps.usesUpperStaticControl != 0,
                                                    channel, bus, deviceInfo, status);
}
}

tDravikAOSubsystem::tDravikAOSubsystem(const tDeviceCapabilityRecord& record, tDravikBus& bus,
                                       const tDeviceInfoRecord& deviceInfo, tStatus2& status)
    : run(status)
{
    if (status.code < 0) return;
    if (!record.ao) {
        kSource.report(status, -50150, 41);
        return;
    }
    const tAOCaps& caps = *record.ao;
    allocating(status.code, [&] {
        fifo = std::make_unique<tBaseAO_FIFOPrimitive>(caps, bus, run, deviceInfo, status);
        timingController =
            std::make_unique<tBaseAOTimingControllerPrimitive>(caps, bus, *fifo, run, deviceInfo, status);
        dacs.reserve(caps.channelCount);
        for (u32 channel = 0; channel < caps.channelCount; ++channel)
            dacs.push_back(createDAC(caps, channel, bus, deviceInfo, status));
        groundRef = std::make_unique<tBaseAOGroundRefPrimitive>(bus, status);
        fifo->setTimingController(timingController.get());
    });
}

tDravikAOSubsystem::~tDravikAOSubsystem()
{
    if (fifo) fifo->setTimingController(nullptr); // which goes first
}
}
