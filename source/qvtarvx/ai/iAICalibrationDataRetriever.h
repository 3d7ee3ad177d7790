// Knows the calibration of a board's analog inputs: the polynomial that turns the codes of the converter into
// volts, for each range. The capability record of a board names the class. In this order:
//
//     retriever->initialize(device, board, status);
//     retriever->loadCalibrationData(status);
//     ... for each channel: set `nominal`, then getCoefficients
#pragma once

#include "platform/crt/tWString.h"
#include "platform/holq/IholqObjectEZPtr.h"
#include "platform/qvbrqp/tObject.h"

#include <optional>
#include <vector>

struct tDeviceCapabilityRecord;
struct tScaledRange;

namespace nQVUJX100 {
// Volts for a code, as the range gives them without calibration.
struct tNominalScale {
    double gain = 0.0, offset = 0.0;
    bool hasUserOffset = false; // the offset replaces the calibrated one
};

class iAICalibrationDataRetriever : public virtual tObject {
public:
    QV_CLASS_ID(iAICalibrationDataRetriever, tObject)
    // `device` is the board's object in the configuration store.
    virtual void initialize(const IholqObjectEZPtr& device, const tDeviceCapabilityRecord* board,
                            tStatus2& status) = 0;
    virtual void loadCalibrationData(tStatus2& status) = 0;
    // Appends c0, c1, ... Modes: 1 without the input filter, 2 with it, up to 4.
    virtual void getCoefficients(std::vector<double>& coefficients, const tScaledRange& range, u32 mode,
                                 const tWString& physicalChannel, tStatus2& status) = 0;

    tNominalScale nominal;
};

// The number at the end of a channel's name: 12 of "ai12". Empty without one of at most nine digits; a name
// that is all digits also reports -50150.
std::optional<u32> parseTrailingNumber(const tWString& name, tStatus2& status);

// The correction of the oscilloscope inputs of lab stations. No board has them.
class iCalibrationDataRetriever : public virtual tObject {
public:
    QV_CLASS_ID(iCalibrationDataRetriever, tObject)
    virtual void initialize(const IholqObjectEZPtr& device, const tDeviceCapabilityRecord* board,
                            tStatus2& status) = 0;
    virtual void loadCalibrationData(tStatus2& status) = 0;
    // The first value is an offset, the last a factor.
    virtual void getCorrection(std::vector<double>& values, const tWString& physicalChannel,
                               tStatus2& status) = 0;
};
}
