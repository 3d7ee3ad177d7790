// The attributes with which calibration procedures speak about a board.
#pragma once

#include "source/qvtarvp/eeprom/iEEPROMContentMap.h"

namespace nQVSEK110 {
using nQVUJP100::kExternalCalibrationSection, nQVUJP100::kSelfCalibrationSection;

enum tInfoAttribute : i32 { // what the info provider knows
    kHasSelfCalibration = 6240,
    kBoardInformation = 6248,
    kTextLimit = 6428,
    kHasExternalCalibration = 10720,
    kCollectorClass = 10750,
};

enum tContextAttribute : i32 {
    kTextRecordAttribute = 10719, // with a number of tTextRecord
    kSupplierClass = 10749,
    kStrategyClass = 10751,
    kDelegateClass = 10752,
    kAdjustmentType = 10757,
    kAdjustmentStep = 8962,
    kReferenceVoltage = 8960,
};

// When and how warm a section was measured. The attributes have no value.
struct tStampAttributes {
    i32 time, temperature;
};
inline constexpr tStampAttributes kSelfCalibrationStamps{6242, 6244}, kExternalCalibrationStamps{6245, 6247};

constexpr const tStampAttributes& getStamps(u32 section)
{
    return section == kExternalCalibrationSection ? kExternalCalibrationStamps : kSelfCalibrationStamps;
}
}
