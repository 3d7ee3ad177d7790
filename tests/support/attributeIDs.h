// The attributes that users set, by name.
#pragma once

#include "platform/crt/types.h"

// Grouped by subject, not by number, so each entry states its value. The enum is unscoped: its
// names land in the enclosing scope and turn into i32 without a cast.
enum tAttributeID : i32 {
    // Timing
    kSampleTiming = 4935,
    kAcquisition = 4864,
    kSampleRate = 4932,
    kSampleCount = 4880,
    kClockSource = 6226,
    kClockEdge = 4865,
    kExportedClock = 5731,
    kStartTriggerType = 5011,
    kStartTriggerSource = 5016,
    kReferenceTriggerType = 5145,
    kReferenceTriggerSource = 5172,
    kPretriggerScans = 5189,
    kClockWait = 8943,
    kRisingLines = 8597,
    kFallingLines = 8598,
    // One below kRisingLines, though listed after kFallingLines.
    kOverflow = 8596, // of changes

    // Device
    kInputBuffer = 6252,
    kInputWait = 8754,
    kOverwriteMode = 4625,
    kOutputBuffer = 6253,
    kOnboardOutputBuffer = 8971,
    kRegeneration = 5203,

    // Analog inputs
    kMinimum = 6110,
    kMaximum = 6109,
    kInputLow = 6166,
    kInputHigh = 6165,
    kPhysicalChannel = 6389,
    kAIMechanism = 6177,
    kAICondition = 6283,

    // Analog outputs
    kLowerLimit = 4487,
    kUpperLimit = 4486,
    kRangeLow = 6189,
    kRangeHigh = 6190,
    kReferenceSource = 306,
    kReferenceTerminal = 8786,
    kReferenceValue = 6194,
    kOffsetSource = 8787,
    kOffsetTerminal = 8788,
    kOffsetValue = 8789,
    // Each kind of channel has its own number for the mechanism: 6177, 308, 8803 and 8806. They
    // can't stand in for one another.
    kAOMechanism = 308,
    kAOOnlyOnboard = 6202,
    kGroundReference = 6192,
    kGroundReferenceSwitch = 304,

    // Digital lines
    kDIMechanism = 8803,
    kDICondition = 8804,
    kDOMechanism = 8806,
    kDOCondition = 8807,
    // Left to count on from kDOCondition, this would be 8808 instead of 8805.
    kDOOnlyOnboard = 8805,
    kChannelType = 6271,

    // Frequency output
    kFrequency = 4472,
};
