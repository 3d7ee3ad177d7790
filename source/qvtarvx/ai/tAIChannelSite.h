// What the parts of an analog-input channel have in common.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbevfp/names.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJX100 {
class iAICalibrationDataRetriever;
class iCalibrationDataRetriever;
class iCommittedAttributeChangeHandler;

// What a channel gets from its device expert, which keeps all of it alive.
struct tAIChannelSite {
    iTaskFacade* task = nullptr;
    const tDeviceCapabilityRecord* board = nullptr;
    const tWString* deviceName = nullptr;
    iAICalibrationDataRetriever* calibration = nullptr;
    iCalibrationDataRetriever* scopeCorrection = nullptr; // on lab stations only
    iCommittedAttributeChangeHandler* changeHandler = nullptr;
    u32 isAlternateDevice = 0;

    const tAIFrontEndCaps& getFrontEnd() const { return *board->ai->timing->frontEnd; }
    const tAIConverterCaps& getConverter() const { return *board->ai->timing->converter; }
    bool hasFrontEndKind(u32 kind) const
    {
        return board->ai->frontEndKind && *board->ai->frontEndKind == kind;
    }
};

enum tAIMeasurementKind : u32 {
    kResistanceMeasurement = 0,
    kBridgeMeasurement = 1,
    kCurrentMeasurement = 2,
    kBoardTemperatureMeasurement = 3,
    kOtherMeasurement = 4,
};

// What a channel measures, and where: the ranges that it may use depend on it.
struct tAIMeasurement {
    tAIMeasurementKind kind = kOtherMeasurement;
    const tAIChannelCaps* channel = nullptr; // the physical one
    u32 usageType = kAnyUsageType;
    u32 terminalConfiguration = kAnyTerminalConfiguration;
    u32 bridgeConfiguration = 4; // none

    bool operator==(const tAIMeasurement&) const = default;
};

// The inputs between which the front end measures.
struct tAIInputCodes {
    u32 positive = kGhostInput, negative = kGhostInput;
    u32 mux = 0;
};
}
