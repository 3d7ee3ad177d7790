// The calibration of analog outputs as the configuration store has it.
#pragma once

#include "source/qvtarvx/ao/iAOCalibrationDataRetriever.h"
#include "source/qvtarvx/tStoredCalibration.h"

namespace nQVUJX100 {
class tPelraCalAOCalibrationDataRetriever : public iAOCalibrationDataRetriever {
public:
    QV_OBJECT(tPelraCalAOCalibrationDataRetriever, iAOCalibrationDataRetriever)
    tPelraCalAOCalibrationDataRetriever();
    void initialize(const IholqObjectEZPtr& device, const tDeviceCapabilityRecord* board,
                    tStatus2& status) override
    {
        store.open(device, board, status);
    }
    void load(tStatus2& status) override;
    void getCoefficients(std::vector<double>& coefficients, u32 reference, u32 channel,
                         tStatus2& status) override;
    double getOffset(const tStatus2& status) const override;
    double getGain(const tStatus2& status) const override;

private:
    // As it lies in the store.
    struct tLine {
        float gain, offset;
    };
    struct tChannel {
        u32 order;
        float polynomial[4]; // of the converter alone: the lines suffice
        tLine lines[4];      // by reference: 1, 2, 5 and 10 V
    };

    static_assert(sizeof(tChannel) == 52);
    struct tScale {
        double offset = 0.0, gain = 1.0;
    };
    tScale getScale(u32 reference, u32 channel, tStatus2& status) const;

    tStoredCalibration store;
    std::vector<tChannel> channels;
    bool isNominal = false;
};
}
