// The calibrators of the board models. All of them take the same steps; what differs is the plan of each.
#pragma once

#include "source/qvtarvr/cal/calibrators/tPelraCalBoardCalibrator.h"

namespace nQVUJR100 {
struct tCalibrationPlan;

class tUJBoardCalibrator : public tPelraCalBoardCalibrator {
public:
    QV_CLASS_ID(tUJBoardCalibrator, tPelraCalBoardCalibrator)
    void initialize(tTARVEEPROMRuntimeManager* eeprom, iAIRuntimeManager* ai, iAORuntimeManager* ao,
                    iCalPWMRuntimeManager* pwm, tPelraCalSWCalibrationLib* library,
                    const tDeviceCapabilityRecord* record, tDriverProxy* driver, tStatus2& status) override;
    void selfCalibrate(tStatus2& status) override;
    void externalCalibrate(double reference, tStatus2& status) override;

protected:
    explicit tUJBoardCalibrator(const tCalibrationPlan& plan) : plan(plan) {}

private:
    using tLines = std::vector<tGainOffset>; // one a converter
    using tLinesByRange = std::array<tLines, std::size(nQVUJP100::kCalibratedRanges)>;
    void straighten(tStatus2& status);
    void runSequence(tStatus2& status);
    void calibrateInputs(tLinesByRange& lines, tStatus2& status);
    void calibrateOutputs(const tLinesByRange& lines, tStatus2& status);
    tReadout getReadout() const;

    const tCalibrationPlan& plan;
    std::vector<tLinearity> linearity;
    std::vector<tLinearity> plainLinearity; // beside it, where the plan reads through the input filter
};

// One 16-bit converter without a +-10 V range, and outputs made of pulses.
class tUJBasicBoardCalibrator final : public tUJBoardCalibrator {
public:
    QV_OBJECT(tUJBasicBoardCalibrator, tUJBoardCalibrator)
    tUJBasicBoardCalibrator();
};

// Four input ranges.
class tUJGoodBoardCalibrator final : public tUJBoardCalibrator {
public:
    QV_OBJECT(tUJGoodBoardCalibrator, tUJBoardCalibrator)
    tUJGoodBoardCalibrator();
};

// Seven input ranges.
class tUJBetterBoardCalibrator final : public tUJBoardCalibrator {
public:
    QV_OBJECT(tUJBetterBoardCalibrator, tUJBoardCalibrator)
    tUJBetterBoardCalibrator();
};

// Seven input ranges, 18 bits and an input filter.
class tUJBestBoardCalibrator final : public tUJBoardCalibrator {
public:
    QV_OBJECT(tUJBestBoardCalibrator, tUJBoardCalibrator)
    tUJBestBoardCalibrator();
};
}
