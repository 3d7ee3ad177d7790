#include "source/qvtarvp/dravik/ao/tDravikAO_PWM_DACPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/tDravikBus.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/ao/tDravikAO_PWM_DACPrimitive"};
constexpr u32 kFirstLine = 19; // of the errors that all outputs have
constexpr i16 kStartSample = 32700;
}

tDravikAO_PWM_DACPrimitive::tDravikAO_PWM_DACPrimitive(u32 channel, tDravikBus& bus,
                                                       const tDeviceInfoRecord& deviceInfo, tStatus2& status)
    : tBaseAO_DACPrimitive({kSource, kFirstLine, true}, 1, channel, bus, deviceInfo, status)
{
    writeSample(kStartSample, status);
    if (status.code >= 0) state.set(kIdle);
}

// The upper 9 bits set the coarse part of the width, the lower 7 the fine part, whose steps are shorter.
void tDravikAO_PWM_DACPrimitive::writeSample(i16 sample, tStatus2& status)
{
    constexpr u32 kOutputs = 2;
    const u32 code = static_cast<u16>(sample);
    chip.write(pwm[channel].value, (code >> 7) + 256, status, kForce);
    chip.write(pwm[kOutputs + channel].value, (code & 127) * 1564 / 1000 + 768, status, kForce);
    chip.flushPostedWrites(status);
}
}
