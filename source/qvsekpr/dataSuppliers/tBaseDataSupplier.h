// Base of the classes that measure for a calibration. None of them belongs to this module.
#pragma once

#include "platform/qvbevfp/calibration.h"

namespace nQVSEKPR4UJR100 {
class tBaseDataSupplier : public nQVSEK110::iCalibrationDataSupplier {
public:
    QV_CLASS_ID(tBaseDataSupplier, nQVSEK110::iCalibrationDataSupplier)
};
}
