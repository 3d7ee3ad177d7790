// Stores one of the collected coefficients, scaled and in the type of the board.
#pragma once

#include "source/qvsekpr/storageStrategies/tBaseScalingStorageStrategy.h"

namespace nQVSEKPR4UJR100 {
class tPassThroughFormattingStorageStrategy final : public tBaseScalingStorageStrategy {
public:
    QV_OBJECT(tPassThroughFormattingStorageStrategy, tBaseScalingStorageStrategy)
    void storeData(const tCalibrationContext& context, tCalibrationDataMap& data,
                   nQVSEK110::iCalibrationStorage* to, tStatus2& status) override;
    void setOwner(tBaseScalingStorageStrategy*, tStatus2&) override {}
    // -225349 when nothing was collected for the context.
    void getCoefficients(const tCalibrationContext& context, tCalibrationDataMap& data,
                         std::vector<double>& coefficients, tStatus2& status) override;
};
}
