/*
 * Each reference writes its value straight into one pulse-width field of the chip: the
 * calibration's own, or the general one that its index picks.
 */
#include "source/qvtarvp/dravik/referenceVoltage.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

void tDravikCalibrationPWMPrimitive::setReferenceValue(u32 value, tStatus2& status)
{
    chip.write(calibrationPWM, value, status);
}

void tDravikGeneralPWMPrimitive::setReferenceValue(u32 value, tStatus2& status)
{
    chip.write(pwm[index], value, status);
}
}
