// Values of the framework's enumerated attributes. The types only tell attributes of unlike meaning apart; a
// value is a plain number.
#pragma once

#include "platform/qvbevfp/attributeIDs.h"

namespace nQVBEVA100 {
enum tChannelType : i32 {};
enum tSampleTimingType : i32 {};
enum tAcquisitionType : i32 {};
enum tDataTransferActiveTransferMode : i32 {};
enum tInputDataTransferCondition : i32 {};
enum tOutputDataTransferCondition : i32 {};
enum tOverwriteMode : i32 {};
enum tRegenerationMode : i32 {};
enum tWaitMode : i32 {};
enum tSignal : i32 {};
enum tExportAction : i32 {};
enum tTriggerType : i32 {};
enum tEdge : i32 {};
enum tSlope : i32 {};
enum tLevel : i32 {};
enum tPolarity : i32 {};
enum tActiveLevel : i32 {};
enum tWindowTriggerCondition1 : i32 {};
enum tWindowTriggerCondition2 : i32 {};
enum tCoupling : i32 {};
enum tDigitalWidthUnits : i32 {};
enum tConvertTimebase : i32 {};
enum tTerminalConfiguration : i32 {};
enum tADCTimingMode : i32 {};
enum tBridgeConfiguration : i32 {};
enum tUsageTypeAI : i32 {};
enum tUsageTypeAO : i32 {};
enum tUsageTypeCO : i32 {};
enum tExcitationVoltageOrCurrent : i32 {};
enum tSourceSelection : i32 {};
enum tExcitationSource : i32 {};
enum tExcitationDCorAC : i32 {};
enum tCJCCapability : i32 {};
enum tResistanceConfiguration : i32 {};
enum tStrainGageBridgeType : i32 {};
enum tShuntCalSelect : i32 {};
enum tResolutionType : i32 {};
enum tDataJustification : i32 {};
enum tVoltageUnits : i32 {};
enum tCurrentUnits : i32 {};
enum tFrequencyUnits : i32 {};

inline constexpr i32 kNone = 10230; // no trigger, no source, no auto-zero

// Channels
inline constexpr i32 kAnalogInputChannel = 10100, kAnalogOutputChannel = 10102,
                     kFrequencyOutputChannel = 10132, kDigitalInputChannel = 10151,
                     kDigitalOutputChannel = 10153;
inline constexpr i32 kVoltage = 10322, kCurrent = 10134, kResistance = 10278, kResistanceThermometer = 10301;
// What an input is measured against: its partner, the board's ground or the sense terminal
inline constexpr i32 kDifferentialPair = 10106, kPseudoDifferentialPair = 12529, kReferenced = 10083,
                     kNonReferenced = 10078;
inline constexpr i32 kInternal = 10200, kExternal = 10167;
inline constexpr i32 kCouplingAC = 10045, kCouplingDC = 10050, kCouplingGround = 10066;

// Timing
inline constexpr i32 kSampleClock = 10388, kOnDemand = 10390, kChangeDetection = 12504,
                     kFrequencyOutput = 10451;
inline constexpr i32 kFinite = 10178, kContinuous = 10123, kHardwareTimedSinglePoint = 12522;
inline constexpr i32 kWidthInTicks = 10304, kWidthInSeconds = 10364, kWidthInSamplePeriods = 10286;
inline constexpr i32 kWaitForInterrupt = 12523, kPoll = 12524, kYield = 12525, kSleep = 12547;
inline constexpr i32 kSampleStart = 12487, kSampleEnd = 12530;
inline constexpr i32 kExportLevel = 10210, kExportPulse = 10265;

// Convert timebases
inline constexpr i32 kMasterTimebase = 10282, kSampleClockTimebase = 10284, k20MHzTimebase = 12537,
                     k80MHzTimebase = 14636, k100MHzTimebase = 15857;

// Data transfer
inline constexpr i32 kTransferByDMA = 10054, kTransferByInterrupt = 10204, kTransferImmediate = 10264,
                     kTransferAsDMA = 12590;
inline constexpr i32 kInputNotEmpty = 10241, kInputHalfFull = 10237, kInputHalfFullOrMore = 10238,
                     kInputOnboardMemory = 12546, kInputCustomThreshold = 12577;
inline constexpr i32 kOutputEmpty = 10235, kOutputHalfFullOrLess = 10239, kOutputNotFull = 10242;
inline constexpr i32 kOverwrite = 10252, kDoNotOverwrite = 10159;
inline constexpr i32 kRegenerate = 10097, kDoNotRegenerate = 10158;

// Triggers
inline constexpr i32 kAnalogEdge = 10099, kAnalogLevel = 10101, kAnalogWindow = 10103, kDigitalEdge = 10150,
                     kDigitalLevel = 10152;
inline constexpr i32 kRising = 10280, kFalling = 10171;
inline constexpr i32 kHigh = 10192, kLow = 10214;
inline constexpr i32 kActiveHigh = 10095, kActiveLow = 10096;
inline constexpr i32 kAboveLevel = 10093, kBelowLevel = 10107;
inline constexpr i32 kEnteringWindow = 10163, kLeavingWindow = 10208, kInsideWindow = 10199,
                     kOutsideWindow = 10251;
// What a reference trigger does to the transfers
inline constexpr u32 kNoReferenceTrigger = 10425, kOneReferenceTrigger = 12578, kOnboardMemoryTrigger = 12579;
}
