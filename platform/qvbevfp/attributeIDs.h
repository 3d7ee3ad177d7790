// The attributes of a task, by name. Those whose meaning nobody knows stay numbers where they are used.
// `setTiming` of userAttributes.h sets those of timing and triggers, `setDevice` those of buffers and
// waiting, `setChannels` all others.
#pragma once

#include "platform/crt/types.h"

namespace nQVBEVA100 {
enum tAttributeID : i32 {
    // ---------------------------------------------------------------------------------------------- timing
    kSampleTimingType = 4935, // by a clock, on demand, by changes
    kAcquisitionType = 4864,  // finite, continuous
    kSamplesPerChannel = 4880,

    // Sample clock
    kSampleRate = 4932,
    kMaximumSampleRate = 8904,
    kSampleDivisor = 6379,
    kSampleClockSource = 6226,
    kSampleClockEdge = 4865,
    kSampleClockExport = 5731,
    kSampleClockExportAction = 6251,
    kSampleClockTerminal = 12059,
    kUpdatesTogether = 8608, // of on-demand outputs
    kTimeoutSeconds = 9556,

    // Hardware-timed single points
    kClockWaitMode = 8943,
    kLateIsWarning = 8942,
    kInitialSamples = 8941, // before a late one counts

    // What the sample clock is made of
    kTimebaseRate = 4867,
    kTimebaseSource = 4872,
    kTimebaseEdge = 6380,
    kReferenceClockRate = 4885,
    kReferenceClockSource = 4886,
    kReferenceClockExport = 8814,

    // Convert clock
    kConvertRate = 6216,
    kMaximumConvertRate = 8905,
    kConvertDivisor = 4917,
    kConvertTimebaseSource = 4921,
    kConvertClockSource = 5378,
    kConvertClockEdge = 6227,
    kConvertClockExport = 5767,
    kConvertDelay = 4887, // from the sample clock to the first conversion
    kConvertDelayUnits = 4868,
    kAccessoryAdvanceExport = 6381,
    kAccessoryAdvancePolarity = 6382,

    // Signals that a task reports
    kSignalKind = 8783,
    kSignalValue = 8784,

    // Change detection
    kRisingEdgeLines = 8597,
    kFallingEdgeLines = 8598,
    kChangeEventExport = 8599,
    kChangeOverflow = 8596,

    // -------------------------------------------------------------------------------------------- triggers
    kStartTriggerType = 5011,
    kStartTriggerDelay = 6230,
    kStartTriggerDelayUnits = 6344,
    kStartTriggerExport = 1412,
    kStartTriggerTerminal = 12062,
    kStartTriggerDigitalSource = 5127,
    kStartTriggerDigitalEdge = 5124,
    kStartTriggerAnalogSource = 5016,
    kStartTriggerSlope = 5015,
    kStartTriggerLevel = 5014,
    kStartTriggerHysteresis = 5013,
    kStartTriggerCoupling = 8755,
    kStartTriggerWindowSource = 5120,
    kStartTriggerWindowCondition = 5121,
    kStartTriggerWindowTop = 5123,
    kStartTriggerWindowBottom = 5122,
    kStartTriggerWindowCoupling = 8756,

    kReferenceTriggerType = 5145,
    kPretriggerSamples = 5189,
    kReferenceTriggerExport = 1424,
    kReferenceTriggerTerminal = 12063,
    kReferenceTriggerDigitalSource = 5172,
    kReferenceTriggerDigitalEdge = 5168,
    kReferenceTriggerAnalogSource = 5156,
    kReferenceTriggerSlope = 5155,
    kReferenceTriggerLevel = 5154,
    kReferenceTriggerHysteresis = 5153,
    kReferenceTriggerCoupling = 8757,
    kReferenceTriggerWindowSource = 5158,
    kReferenceTriggerWindowCondition = 5159,
    kReferenceTriggerWindowTop = 5161,
    kReferenceTriggerWindowBottom = 5160,
    kReferenceTriggerWindowCoupling = 6231,

    kPauseTriggerType = 4966,
    kPauseTriggerExport = 5653,
    kPauseTriggerTerminal = 12064,
    kPauseTriggerDigitalSource = 4985,
    kPauseTriggerDigitalLevel = 4992,
    kPauseTriggerAnalogSource = 4976,
    kPauseTriggerSlope = 4977,
    kPauseTriggerLevel = 4969,
    kPauseTriggerHysteresis = 4968,
    kPauseTriggerCoupling = 8758,
    kPauseTriggerWindowSource = 4979,
    kPauseTriggerWindowCondition = 4980,
    kPauseTriggerWindowTop = 4982,
    kPauseTriggerWindowBottom = 4981,
    kPauseTriggerWindowCoupling = 8759,

    // --------------------------------------------------------------------------------- buffers and waiting
    kInputBufferSize = 6252, // scans; 0 by the user: no buffer
    kOnboardInputBufferSize = 8970,
    kInputTransferInterval = 8980, // by `setTiming`
    kOverwriteMode = 4625,         // of unread samples
    kReadWaitMode = 8754,
    kReadSleepTime = 8880, // seconds
    kChecksLateReads = 8985,

    kOutputBufferSize = 6253, // samples a channel; 0: no buffer
    kOnboardOutputBufferSize = 8971,
    kOutputTransferInterval = 8981, // by `setTiming`
    kRegenerationMode = 5203,       // whether a waveform repeats
    kWriteWaitMode = 8881,
    kWriteSleepTime = 8882, // seconds

    // --------------------------------------------------------------------------------------- analog inputs
    kChannelType = 6271, // of any channel
    kPhysicalChannel = 6389,
    kTerminalName = 8600,
    kAITerminalConfiguration = 4247, // differential, against ground
    kAIUsageType = 1685,             // voltage, current, resistance
    kMinimum = 6110,                 // of what the user measures
    kMaximum = 6109,
    kLowestMinimum = 8901,
    kHighestMaximum = 8902,
    kAIRangeLow = 6166,
    kAIRangeHigh = 6165,
    kAIUnits = 4244,
    kAICurrentUnits = 10681,
    kAIResolution = 5989,
    kAIResolutionType = 5988,
    kRawSampleBits = 8922,
    kDataJustification = 80,
    kAICoupling = 100,
    kFilterEnable = 6146,
    kFilterFrequency = 6147,
    kProbeFactor = 6168,
    kUserOffset = 6430, // codes, on top of the calibration's
    kAICalibrationPolynomial = 6448,
    kADCTimingMode = 10745,
    kConversionOffset = 8552,
    kSharesTaskSettings = 8586, // 0: nobody compares this channel with the others
    kAutoZeroMode = 5984,
    kAutoZeroReference = 6431,

    kAITransferMechanism = 6177,
    kAIRequestCondition = 6283,
    kAIRequestThreshold = 8972,

    // Sensors and what they need
    kExcitationSource = 6132,
    kExcitationValue = 6133,
    kActualExcitationValue = 6275, // as measured by the user
    kExcitationQuantity = 6134,
    kExcitationKind = 6139,
    kResistanceConfiguration = 6273,
    kStrainGageType = 2434,
    kBridgeConfiguration = 135,
    kBridgeResistance = 6124, // ohms
    kBridgeShunt = 148,
    kBridgeShuntSelect = 8661,
    kThermistorA = 6345, // coefficients of its equation
    kThermistorB = 6347,
    kThermistorC = 6346,
    kColdJunctionChannel = 6432,
    kColdJunctionSensor = 6436, // class that gives the sensor its defaults
    kColdJunctionSource = 6385,
    kColdJunctionCapability = 7506,

    // Wiring, as an accessory names it
    kAccessoryName = 8650,
    kConnector = 8853,
    kPositiveTerminal = 8654,
    kNegativeTerminal = 8655,
    kPositiveCurrentExcitation = 8657,
    kNegativeCurrentExcitation = 8658,
    kPositiveVoltageExcitation = 8659,
    kNegativeVoltageExcitation = 8660,
    kPositiveExcitationTerminal = 10676,
    kNegativeExcitationTerminal = 10677,
    kQuarterBridgeTerminal = 8677,

    // -------------------------------------------------------------------------------------- analog outputs
    kAOTerminalConfiguration = 6286,
    kAOUsageType = 4360,
    kLowLimit = 4487, // of the user's values
    kHighLimit = 4486,
    kAORangeLow = 6189, // of the converter without its offset
    kAORangeHigh = 6190,
    kAOVoltageUnits = 4484,
    kAOCurrentUnits = 4361,
    kAOResolution = 6188,
    kAOResolutionType = 6187,
    kReferenceSource = 306,
    kReferenceTerminal = 8786,
    kReferenceValue = 6194,
    kOffsetSource = 8787,
    kOffsetTerminal = 8788,
    kOffsetValue = 8789,
    kGroundReference = 6192,
    kGroundReferenceSwitch = 304,
    kAOCalibrationPolynomial = 6449,
    kIsMemoryMapped = 6287,

    kAOTransferMechanism = 308,
    kAORequestCondition = 6204,
    kAOUseOnlyOnboardMemory = 6202,

    // --------------------------------------------------------------------------------------- digital lines
    kDITransferMechanism = 8803,
    kDIRequestCondition = 8804,
    kDOTransferMechanism = 8806,
    kDORequestCondition = 8807,
    kDOUseOnlyOnboardMemory = 8805,

    // ------------------------------------------------------------------------------------ frequency output
    kFrequency = 4472, // hertz
    kFrequencyUnits = 6357,
    kFrequencyTerminal = 6369,
    kDutyCycle = 4470,
    kIdleLevel = 4464,
    kCOUsageType = 6325,
};
}
