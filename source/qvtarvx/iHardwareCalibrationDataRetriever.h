// Calibration data that only related boards have: what their hardware applies by itself, and that of their
// analog triggers. Here the classes are known by name, and a request for an object is refused.
#pragma once

#include "platform/qvbrqp/tObject.h"

namespace nQVUJX100 {
class iHardwareCalibrationDataRetriever : public virtual tObject {
public:
    QV_CLASS_ID(iHardwareCalibrationDataRetriever, tObject)
};
class iAnalogTriggerCalibrationDataRetriever : public virtual tObject {
public:
    QV_CLASS_ID(iAnalogTriggerCalibrationDataRetriever, tObject)
};
}
