// Knows the calibration of a board's analog outputs: the line that turns volts into codes of the converter,
// for each reference. The capability record of a board names the class. In this order:
//
//     retriever->initialize(device, board, status);
//     retriever->load(status);
//     ... for each channel: set the public values, then getCoefficients, then getGain and getOffset
#pragma once

#include "platform/holq/IholqObjectEZPtr.h"
#include "platform/qvbrqp/tObject.h"

#include <vector>

struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
class iAOCalibrationDataRetriever : public virtual tObject {
public:
    QV_CLASS_ID(iAOCalibrationDataRetriever, tObject)
    // `device` is the board's object in the configuration store.
    virtual void initialize(const IholqObjectEZPtr& device, const tDeviceCapabilityRecord* board,
                            tStatus2& status) = 0;
    virtual void load(tStatus2& status) = 0;
    // Appends the constant and the factor. `reference` is the code that the converter has for it.
    virtual void getCoefficients(std::vector<double>& coefficients, u32 reference, u32 channel,
                                 tStatus2& status) = 0;
    // The second line, behind these coefficients. It changes nothing unless the reference is external, which
    // has no calibration.
    virtual double getOffset(const tStatus2& status) const = 0;
    virtual double getGain(const tStatus2& status) const = 0;

    double nominalGain = 0.0, nominalOffset = 0.0; // codes a volt, codes
    double offsetValue = 0.0;                      // volts that the converter adds
};
}
