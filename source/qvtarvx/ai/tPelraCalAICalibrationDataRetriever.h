// The calibration of analog inputs as the configuration store has it.
#pragma once

#include "source/qvtarvx/ai/iAICalibrationDataRetriever.h"
#include "source/qvtarvx/tStoredCalibration.h"

namespace nQVUJX100 {
// Hands out coefficients for analog inputs from sets read out of the configuration store. Call
// initialize, then loadCalibrationData, then getCoefficients as often as needed; the sets are kept
// between calls.
class tPelraCalAICalibrationDataRetriever : public iAICalibrationDataRetriever {
public:
    QV_OBJECT(tPelraCalAICalibrationDataRetriever, iAICalibrationDataRetriever)
    tPelraCalAICalibrationDataRetriever();
    void initialize(const IholqObjectEZPtr& device, const tDeviceCapabilityRecord* board,
                    tStatus2& status) override
    {
        store.open(device, board, status);
    }
    void loadCalibrationData(tStatus2& status) override;
    void getCoefficients(std::vector<double>& coefficients, const tScaledRange& range, u32 mode,
                         const tWString& physicalChannel, tStatus2& status) override;

private:
    // As it lies in the store, one set for each converter.
    struct tPolynomial {
        // The highest power in use, so order + 1 coefficients count and 3 is the largest that
        // fits.
        u32 order;
        float coefficients[4];
    };
    struct tLine {
        float gain, offset;
    };
    // Read as raw bytes, so member order and sizes must match the store: four polynomials of 20
    // bytes and seven lines of 8 make 136 bytes a converter.
    struct tSet {
        tPolynomial polynomials[4]; // by mode
        tLine lines[7];             // by range, the smallest first
    };

    void getNominalCoefficients(std::vector<double>& coefficients, const tScaledRange& range,
                                tStatus2& status);
    void checkOrders(tSet& set, tStatus2& status) const;
    const tSet* findSet(const tWString& physicalChannel, tStatus2& status) const;
    void replaceUnlikely(std::vector<double>& coefficients, std::size_t first, const tScaledRange& range,
                         tStatus2& status) const;

    tStoredCalibration store;
    // Replaced as a whole after a successful read; the index is the converter's.
    std::vector<tSet> sets;
};
}
