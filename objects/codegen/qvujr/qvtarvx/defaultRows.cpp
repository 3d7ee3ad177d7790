// The defaults of all boards, in the order in which they are applied. Each model gets one row of an
// attribute: the last column says for which classes of boards a row is, and boardProfiles.cpp of which
// classes each model is. A default for one model alone needs a class of its own in boardDefaults.h. Where a
// default lies outside its range, it is meant so.
#include "objects/codegen/qvujr/qvtarvx/boardDefaults.h"
#include "platform/qvbevfp/attributeEnums.h"

namespace nQVUJX100 {
namespace {
using namespace nQVBEVA100;

// Two bounds that are nearly the same.
constexpr double kSmallestNormal = std::numeric_limits<double>::min();
constexpr double kSmallestRate = 2.22507e-308;

constexpr u32 kInternalReference = k5V | k10V | k20mA;
constexpr u32 kExternalReference = k11V | k11VWithOffset;
constexpr u32 kVoltageOutputs = k5V | k10V | kExternalReference;
constexpr u32 kWithoutOffset = kInternalReference | k11V;

constexpr tDefaultRow kAIDevice[] = {
    {kInputBufferSize, 0},
    {10726, 0},
    {10727, kListOfEmptyText},
    {10902, 0},
    {10903, kListOfEmptyText},
    {10904, 0},
    {10905, kListOfEmptyText},
    {kOnboardInputBufferSize, 4095, kWithin<0, 4095>, k16Bits},
    {kOnboardInputBufferSize, 2047, kWithin<0, 2047>, k18Bits},
    {8903, 0},
    {kOverwriteMode, kDoNotOverwrite, kOneOf<kOverwrite, kDoNotOverwrite>},
    {kReadWaitMode, kPoll, kOneOf<kWaitForInterrupt, kPoll, kYield, kSleep>},
    {kReadSleepTime, 0.001, kWithin<0.0, 4294967.295>},
    {kChecksLateReads, 0},
};

constexpr tDefaultRow kAITiming[] = {
    // Reference clock and timebase
    {kReferenceClockSource, u"None"},
    {kReferenceClockRate, 1e7, kOneOf<1e7, 2e7>},
    {kReferenceClockExport, kListOfEmptyText},
    {kSampleDivisor, 20000, kWithin<2, 4294967295>},
    {kTimebaseRate, 2e7, kWithin<kSmallestNormal, 2e7>},
    {kTimebaseSource, u"20MHzTimebase"},
    {kTimebaseEdge, kRising, kOneOf<kRising, kFalling>},
    {kSampleClockEdge, kRising, kOneOf<kRising, kFalling>},
    // Sample clock
    {kInitialSamples, 100},
    {kLateIsWarning, 0},
    {kClockWaitMode, kWaitForInterrupt, kOneOf<kWaitForInterrupt, kPoll>},
    {kSampleRate, 1000.0, kWithin<0.004656612874161595, 6666666.67>, kFirstModel},
    {kSampleRate, 1000.0, kWithin<kSmallestNormal, 6666666.67>, kLaterModels},
    {kMaximumSampleRate, 6666670.0, kWithin<kSmallestNormal, 6666666.67>},
    // Start trigger
    {kStartTriggerType, kNone, kOneOf<kAnalogEdge, kAnalogWindow, kDigitalEdge, kNone>, kAnalogTriggers},
    {kStartTriggerType, kNone, kOneOf<kDigitalEdge, kNone>, kDigitalTriggers},
    {kStartTriggerDelay, 2.0, kAnyNumber},
    {kStartTriggerDelayUnits, kWidthInTicks, kOneOf<kWidthInSamplePeriods, kWidthInSeconds, kWidthInTicks>},
    {kStartTriggerDigitalSource, u"PFI0"},
    {kStartTriggerDigitalEdge, kRising, kOneOf<kRising, kFalling>},
    {kStartTriggerExport, kListOfEmptyText},
    {kStartTriggerAnalogSource, u"APFI0"},
    {kStartTriggerSlope, kRising, kOneOf<kRising, kFalling>},
    {kStartTriggerLevel, 0.0, kAnyNumber},
    {kStartTriggerHysteresis, 0.0, kAnyNumber},
    {kStartTriggerCoupling, kCouplingDC, kOneOf<kCouplingDC>},
    {kStartTriggerWindowSource, u"APFI0"},
    {kStartTriggerWindowCondition, kEnteringWindow, kOneOf<kEnteringWindow, kLeavingWindow>},
    {kStartTriggerWindowTop, 0.0, kAnyNumber},
    {kStartTriggerWindowBottom, 0.0, kAnyNumber},
    {kStartTriggerWindowCoupling, kCouplingDC, kOneOf<kCouplingDC>},
    // Reference trigger
    {kReferenceTriggerType, kNone, kOneOf<kAnalogEdge, kAnalogWindow, kDigitalEdge, kNone>, kAnalogTriggers},
    {kReferenceTriggerType, kNone, kOneOf<kDigitalEdge, kNone>, kDigitalTriggers},
    {kPretriggerSamples, 2, kWithin<2, 4294967295>},
    {kReferenceTriggerDigitalSource, u"PFI1"},
    {kReferenceTriggerDigitalEdge, kRising, kOneOf<kRising, kFalling>},
    {kReferenceTriggerExport, kListOfEmptyText},
    {kReferenceTriggerAnalogSource, u"APFI0"},
    {kReferenceTriggerSlope, kRising, kOneOf<kRising, kFalling>},
    {kReferenceTriggerLevel, 0.0, kAnyNumber},
    {kReferenceTriggerHysteresis, 0.0, kAnyNumber},
    {kReferenceTriggerCoupling, kCouplingDC, kOneOf<kCouplingDC>},
    {kReferenceTriggerWindowSource, u"APFI0"},
    {kReferenceTriggerWindowCondition, kEnteringWindow, kOneOf<kEnteringWindow, kLeavingWindow>},
    {kReferenceTriggerWindowTop, 0.0, kAnyNumber},
    {kReferenceTriggerWindowBottom, 0.0, kAnyNumber},
    {kReferenceTriggerWindowCoupling, kCouplingDC, kOneOf<kCouplingDC>},
    // Pause trigger
    {kPauseTriggerType, kNone, kOneOf<kAnalogLevel, kAnalogWindow, kDigitalLevel, kNone>, kAnalogTriggers},
    {kPauseTriggerType, kNone, kOneOf<kDigitalLevel, kNone>, kDigitalTriggers},
    {kPauseTriggerDigitalSource, u"PFI1"},
    {kPauseTriggerDigitalLevel, kHigh, kOneOf<kHigh, kLow>},
    {kPauseTriggerExport, kListOfEmptyText},
    {kPauseTriggerAnalogSource, u"APFI0"},
    {kPauseTriggerSlope, kAboveLevel, kOneOf<kAboveLevel, kBelowLevel>},
    {kPauseTriggerLevel, 0.0, kAnyNumber},
    {kPauseTriggerHysteresis, 0.0, kAnyNumber},
    {kPauseTriggerCoupling, kCouplingDC, kOneOf<kCouplingDC>},
    {kPauseTriggerWindowSource, u"APFI0"},
    {kPauseTriggerWindowCondition, kInsideWindow, kOneOf<kInsideWindow, kOutsideWindow>},
    {kPauseTriggerWindowTop, 0.0, kAnyNumber},
    {kPauseTriggerWindowBottom, 0.0, kAnyNumber},
    {kPauseTriggerWindowCoupling, kCouplingDC, kOneOf<kCouplingDC>},
    // Samples and convert clock
    {kAcquisitionType, kContinuous, kOneOf<kFinite, kContinuous, kHardwareTimedSinglePoint>},
    {kSamplesPerChannel, u64{1000}},
    {kSampleTimingType, kOnDemand, kOneOf<kSampleClock, kOnDemand>},
    {kSampleClockSource, u"ai/SampleClockTimebase"},
    {kSampleClockExportAction, kExportPulse, kOneOf<kExportPulse, kExportLevel>},
    {kSampleClockExport, kListOfEmptyText},
    {10592, 0},
    {kConvertRate, 33333.3, kWithin<kSmallestRate, 1e7>, k600Ticks},
    {kConvertRate, 250000.0, kWithin<kSmallestRate, 1e7>, k80Ticks},
    {kConvertRate, 500000.0, kWithin<kSmallestRate, 1e7>, k40Ticks},
    {kConvertRate, 769231.0, kWithin<kSmallestRate, 1e7>, k26Ticks},
    {kConvertRate, 1000000.0, kWithin<kSmallestRate, 1e7>, k20Ticks},
    {kMaximumConvertRate, 1e7, kWithin<kSmallestRate, 1e7>},
    {kConvertClockSource, u"ai/ConvertClockTimebase"},
    {kConvertClockEdge, kRising, kOneOf<kRising, kFalling>},
    {kConvertDivisor, 600, kWithin<2, 4294967295>, k600Ticks},
    {kConvertDivisor, 80, kWithin<2, 4294967295>, k80Ticks},
    {kConvertDivisor, 40, kWithin<2, 4294967295>, k40Ticks},
    {kConvertDivisor, 26, kWithin<2, 4294967295>, k26Ticks},
    {kConvertDivisor, 20, kWithin<2, 4294967295>, k20Ticks},
    {kConvertTimebaseSource, k20MHzTimebase, kOneOf<kSampleClockTimebase, k20MHzTimebase>},
    {kConvertDelay, 3.0, kAnyNumber},
    {kConvertDelayUnits, kWidthInTicks, kOneOf<kWidthInSeconds, kWidthInTicks>},
    {kConvertClockExport, kListOfEmptyText},
    {5768, kActiveLow, kOneOf<kActiveLow>},
    {kAccessoryAdvanceExport, kListOfEmptyText},
    {kAccessoryAdvancePolarity, kActiveHigh, kOneOf<kActiveHigh, kActiveLow>},
    {kSignalValue, 4294967295u},
    {kSignalKind, kSampleEnd, kOneOf<kSampleEnd, kSampleStart>},
    {kTimeoutSeconds, 0.0, kWithin<0.0, 1e6>},
    {kInputTransferInterval, 0},
};

constexpr tDefaultRow kAIChannel[] = {
    {kAutoZeroReference, u""},
    {kAutoZeroMode, tObserved{kNone}, kOneOf<kNone>},
    {6438, u""},
    {kChannelType, kAnalogInputChannel, kOneOf<kAnalogInputChannel>},
    {kMinimum, -5.0, kAnyNumber, kFirstModel},
    {kMinimum, -10.0, kAnyNumber, kLaterModels},
    {kMaximum, 5.0, kAnyNumber, kFirstModel},
    {kMaximum, 10.0, kAnyNumber, kLaterModels},
    {kAIUnits, 10348, kOneOf<10348>},
    {kAIRangeLow, -5.0, kDownToOneOf<-5.0, -1.0, -0.2>, k3Limits},
    {kAIRangeLow, -10.0, kDownToOneOf<-10.0, -5.0, -1.0, -0.2>, k4Limits},
    {kAIRangeLow, -10.0, kDownToOneOf<-10.0, -5.0, -2.0, -1.0, -0.5, -0.2, -0.1>, k7Limits},
    {kAIRangeLow, -10.0, kAnyNumber, kOpenLimits},
    {kAIRangeHigh, 5.0, kUpToOneOf<0.2, 1.0, 5.0>, k3Limits},
    {kAIRangeHigh, 10.0, kUpToOneOf<0.2, 1.0, 5.0, 10.0>, k4Limits},
    {kAIRangeHigh, 10.0, kUpToOneOf<0.1, 0.2, 0.5, 1.0, 2.0, 5.0, 10.0>, k7Limits},
    {kAIRangeHigh, 10.0, kAnyNumber, kOpenLimits},
    {kLowestMinimum, -5.0, kOneOf<-5.0>, kFirstModel},
    {kLowestMinimum, -10.0, kOneOf<-10.0>, kLaterModels},
    {kHighestMaximum, 5.0, kOneOf<5.0>, kFirstModel},
    {kHighestMaximum, 10.0, kOneOf<10.0>, kLaterModels},
    {104, 1, kOneOf<1>},
    {kFilterEnable, 0, kOneOf<0>, k16Bits},
    {kFilterEnable, 0, kAnything, k18Bits},
    {kFilterFrequency, 0.0, kAnyNumber, k16Bits},
    {kFilterFrequency, 40000.0, kUpToOneOf<40000.0>, k18Bits},
    {kAIResolutionType, 10109, kOneOf<10109>},
    {kAIResolution, 16.0, kOneOf<16.0>, k16Bits},
    {kAIResolution, 18.0, kOneOf<18.0>, k18Bits},
    {kRawSampleBits, 16, kOneOf<16>, k16Bits},
    {kRawSampleBits, 32, kOneOf<32>, k18Bits},
    {kDataJustification, 10279, kOneOf<10279>},
    {kAITransferMechanism, kTransferImmediate,
     kOneOf<kTransferByDMA, kTransferByInterrupt, kTransferImmediate>},
    {6284, 0},
    {kAIRequestCondition, kInputNotEmpty,
     kOneOf<kInputNotEmpty, 10236, kInputHalfFull, kInputHalfFullOrMore>},
    {10894, 32768, kWithin<1024, 524288>},
    {12288, 0, kWithin<0, 0>},
    {6392, 0},
    {10748, 0},
    {kSharesTaskSettings, 1},
    {kConversionOffset, 0.0, kAnyNumber},
    {9048, 0, kAnything, kFirstModel},
    {9048, 1, kAnything, kLaterModels},
    {kAIRequestThreshold, 256, kWithin<6, 4095>, k16Bits},
    {kAIRequestThreshold, 256, kWithin<6, 2047>, k18Bits},
    {kUserOffset, 0.0, kAnyNumber},
    {kTerminalName, u"", kOnlyText<u"">},
    {kExcitationSource, kExternal, kOneOf<kExternal>},
    {kExcitationValue, 0.0, kAnyNumber},
    {kExcitationQuantity, kVoltage},
    {kActualExcitationValue, 0.0, kAnyNumber},
    {kStrainGageType, 10183},
    {kBridgeConfiguration, 10228},
    {kBridgeShunt, 0, kOneOf<0>},
    {kBridgeShuntSelect, 12513, kOneOf<12513>},
    {kAICurrentUnits, 10348, kOneOf<10348>},
    {6140, 0},
    {kBridgeResistance, 350.0, kWithin<1e-7, kInfinity>},
    {kResistanceConfiguration, 2},
    {kExcitationKind, kCouplingDC, kOneOf<kCouplingDC>},
    {kADCTimingMode, 10195},
    {12692, 0, kOneOf<0>},
};

constexpr tDefaultRow kAODevice[] = {
    {kOutputBufferSize, 0},
    {kOnboardOutputBufferSize, 0, kWithin<1, 0>, kFirstModel},
    {kOnboardOutputBufferSize, 8191, kWithin<1, 8191>, kLaterModels},
    {kWriteWaitMode, kSleep, kOneOf<kPoll, kYield, kSleep>},
    {kWriteSleepTime, 0.001, kWithin<0.0, 4294967.295>},
    {kRegenerationMode, kRegenerate, kOneOf<kRegenerate, kDoNotRegenerate, 10381>},
};

constexpr tDefaultRow kAOTiming[] = {
    // Reference clock and timebase
    {kReferenceClockSource, u"None"},
    {kReferenceClockRate, 1e7, kOneOf<1e7, 2e7>},
    {kReferenceClockExport, kListOfEmptyText},
    {kSampleDivisor, 20000, kWithin<2, 4294967295>},
    {kTimebaseRate, 2e7, kWithin<kSmallestNormal, 2e7>},
    {kTimebaseSource, u"20MHzTimebase"},
    {kTimebaseEdge, kRising, kOneOf<kRising, kFalling>},
    {kSampleClockEdge, kRising, kOneOf<kRising, kFalling>},
    // Sample clock
    {kInitialSamples, 100},
    {kLateIsWarning, 0},
    {kClockWaitMode, kWaitForInterrupt, kOneOf<kWaitForInterrupt, kPoll>},
    {kSampleRate, 1000.0, kWithin<kSmallestNormal, 1e7>},
    // Start trigger
    {kStartTriggerType, kNone, kOneOf<kAnalogEdge, kAnalogWindow, kDigitalEdge, kNone>, kAnalogTriggers},
    {kStartTriggerType, kNone, kOneOf<kDigitalEdge, kNone>, kDigitalTriggers},
    {kStartTriggerDelay, 2.0, kAnyNumber},
    {kStartTriggerDelayUnits, kWidthInTicks, kOneOf<kWidthInSamplePeriods, kWidthInSeconds, kWidthInTicks>},
    {kStartTriggerDigitalSource, u"PFI6"},
    {kStartTriggerDigitalEdge, kRising, kOneOf<kRising, kFalling>},
    {kStartTriggerExport, kListOfEmptyText},
    {kStartTriggerAnalogSource, u"APFI0"},
    {kStartTriggerSlope, kRising, kOneOf<kRising, kFalling>},
    {kStartTriggerLevel, 0.0, kAnyNumber},
    {kStartTriggerHysteresis, 0.0, kAnyNumber},
    {kStartTriggerCoupling, kCouplingDC, kOneOf<kCouplingDC>},
    {kStartTriggerWindowSource, u"APFI0"},
    {kStartTriggerWindowCondition, kEnteringWindow, kOneOf<kEnteringWindow, kLeavingWindow>},
    {kStartTriggerWindowTop, 0.0, kAnyNumber},
    {kStartTriggerWindowBottom, 0.0, kAnyNumber},
    {kStartTriggerWindowCoupling, kCouplingDC, kOneOf<kCouplingDC>},
    // Pause trigger
    {kPauseTriggerType, kNone, kOneOf<kAnalogLevel, kAnalogWindow, kDigitalLevel, kNone>, kAnalogTriggers},
    {kPauseTriggerType, kNone, kOneOf<kDigitalLevel, kNone>, kDigitalTriggers},
    {kPauseTriggerDigitalSource, u"PFI1"},
    {kPauseTriggerDigitalLevel, kHigh, kOneOf<kHigh, kLow>},
    {kPauseTriggerExport, kListOfEmptyText},
    {kPauseTriggerAnalogSource, u"APFI0"},
    {kPauseTriggerSlope, kAboveLevel, kOneOf<kAboveLevel, kBelowLevel>},
    {kPauseTriggerLevel, 0.0, kAnyNumber},
    {kPauseTriggerHysteresis, 0.0, kAnyNumber},
    {kPauseTriggerCoupling, kCouplingDC, kOneOf<kCouplingDC>},
    {kPauseTriggerWindowSource, u"APFI0"},
    {kPauseTriggerWindowCondition, kInsideWindow, kOneOf<kInsideWindow, kOutsideWindow>},
    {kPauseTriggerWindowTop, 0.0, kAnyNumber},
    {kPauseTriggerWindowBottom, 0.0, kAnyNumber},
    {kPauseTriggerWindowCoupling, kCouplingDC, kOneOf<kCouplingDC>},
    // Samples
    {kAcquisitionType, kContinuous, kOneOf<kFinite, kContinuous, kHardwareTimedSinglePoint>},
    {kSamplesPerChannel, u64{1000}},
    {kSampleTimingType, kOnDemand, kOneOf<kSampleClock, kOnDemand>},
    {kSampleClockSource, u"ao/SampleClockTimebase"},
    {kSampleClockExport, kListOfEmptyText},
    {kUpdatesTogether, 0},
    {kOutputTransferInterval, 0},
    {12540, 0},
};

// The first model's outputs have no clock.
constexpr tDefaultRow kAOTimingWithoutClock[] = {
    {kSampleTimingType, kOnDemand, kOneOf<kOnDemand>},
    {kAcquisitionType, kContinuous, kOneOf<kContinuous>},
};

constexpr tDefaultRow kAOChannel[] = {
    {307, 0, kOneOf<0>},
    {kAOUseOnlyOnboardMemory, 0, kOneOf<0>, kFirstModel},
    {kAOUseOnlyOnboardMemory, 0, kAnything, kLaterModels},
    {kIsMemoryMapped, 0, kOneOf<0>, kFirstModel},
    {kIsMemoryMapped, 0, kAnything, kLaterModels},
    {6438, u""},
    {kAOTerminalConfiguration, kReferenced, kOneOf<kReferenced>},
    {kChannelType, kAnalogOutputChannel, kOneOf<kAnalogOutputChannel>},
    {kAOUsageType, kVoltage, kOneOf<kVoltage>, kVoltageOutputs},
    {kAOUsageType, kCurrent, kOneOf<kCurrent>, k20mA},
    {kAOVoltageUnits, 10348, kOneOf<10348>},
    {kHighLimit, 0.0, kAnyNumber},
    {kLowLimit, 0.0, kAnyNumber},
    {kAOCurrentUnits, 10342, kOneOf<10342>},
    {kGroundReference, 0},
    {kGroundReferenceSwitch, 0},
    {kAORequestCondition, kOutputEmpty, kOneOf<kOutputEmpty>, kFirstModel},
    {kAORequestCondition, kOutputNotFull, kOneOf<kOutputNotFull, kOutputEmpty, kOutputHalfFullOrLess, 10240>,
     kLaterModels},
    {10895, 32768, kWithin<1024, 524288>},
    {12289, 0, kWithin<0, 0>},
    {kAOTransferMechanism, kTransferImmediate, kOneOf<kTransferImmediate>, kFirstModel},
    {kAOTransferMechanism, kTransferImmediate,
     kOneOf<kTransferByDMA, kTransferByInterrupt, kTransferImmediate>, kLaterModels},
    {kAORangeHigh, 5.0, kWithin<-5.0, 5.0>, k5V},
    {kAORangeHigh, 10.0, kWithin<-10.0, 10.0>, k10V},
    {kAORangeHigh, 10.0, kWithin<-11.0, 11.0>, kExternalReference},
    {kAORangeHigh, 0.02, kWithin<0.0, 0.02>, k20mA},
    {kAORangeLow, -5.0, kWithin<-5.0, 5.0>, k5V},
    {kAORangeLow, -10.0, kWithin<-10.0, 10.0>, k10V},
    {kAORangeLow, -10.0, kWithin<-11.0, 11.0>, kExternalReference},
    {kAORangeLow, 0.0, kWithin<0.0, 0.02>, k20mA},
    {kReferenceValue, 5.0, kWithin<0.0, 5.0>, k5V},
    {kReferenceValue, 10.0, kWithin<0.0, 10.0>, k10V | k20mA},
    {kReferenceValue, 5.5, kWithin<0.0, 11.0>, kExternalReference},
    {kReferenceSource, kInternal, kOneOf<kInternal>, kInternalReference},
    {kReferenceSource, kInternal, kOneOf<kInternal, kExternal>, kExternalReference},
    {kReferenceTerminal, u"", kOnlyText<u"">, kInternalReference},
    {kReferenceTerminal, u"APFI0", kAnything, kExternalReference},
    {kOffsetValue, 0.0, kWithin<0.0, 0.0>, kWithoutOffset},
    {kOffsetValue, 0.0, kWithin<-11.0, 11.0>, k11VWithOffset},
    {kOffsetSource, kInternal, kOneOf<kInternal>, kWithoutOffset},
    {kOffsetSource, kInternal, kOneOf<kInternal, kExternal>, k11VWithOffset},
    {kOffsetTerminal, u"", kOnlyText<u"">, kWithoutOffset},
    {kOffsetTerminal, u"APFI0", kAnything, k11VWithOffset},
    {kAOResolutionType, 10109, kOneOf<10109>},
    {kAOResolution, 16.0, kOneOf<16.0>},
};

constexpr tDefaultRow kCDIODevice[] = {
    {kInputBufferSize, 0},
    {kOnboardInputBufferSize, 2047, kOneOf<2047>},
    {kOverwriteMode, kDoNotOverwrite, kOneOf<kOverwrite, kDoNotOverwrite>},
    {kOutputBufferSize, 0},
    {kOnboardOutputBufferSize, 2047, kOneOf<2047>},
    {kRegenerationMode, kRegenerate, kOneOf<kRegenerate, kDoNotRegenerate, 10381>},
    {kReadWaitMode, kSleep, kOneOf<kPoll, kYield, kSleep>},
    {kReadSleepTime, 0.001, kWithin<0.0, 4294967.295>},
    {kWriteWaitMode, kSleep, kOneOf<kPoll, kYield, kSleep>},
    {kWriteSleepTime, 0.001, kWithin<0.0, 4294967.295>},
};

constexpr tDefaultRow kCDIOTiming[] = {
    {kSampleTimingType, kOnDemand, kOneOf<kSampleClock, kOnDemand, kChangeDetection>},
    {kAcquisitionType, kContinuous, kOneOf<kFinite, kContinuous, kHardwareTimedSinglePoint>},
    {kSamplesPerChannel, u64{1000}},
    {kSampleRate, 1000.0, kWithin<0.0, 2e7>},
    {kSampleClockSource, u""},
    {kSampleClockEdge, kRising, kOneOf<kRising, kFalling>},
    {kSampleClockExport, kListOfEmptyText},
    {kInputTransferInterval, 0},
    {kOutputTransferInterval, 0},
    {12540, 0},
    {kSignalKind, kSampleStart, kOneOf<12511, kSampleStart>},
    {kSignalValue, 4294967295u},
    {kChangeOverflow, 0, kOneOf<1>},
    {kRisingEdgeLines, kListOfEmptyText},
    {kFallingEdgeLines, kListOfEmptyText},
    {kChangeEventExport, kListOfEmptyText},
};

constexpr tDefaultRow kCDIOChannel[] = {
    {kDITransferMechanism, kTransferImmediate,
     kOneOf<kTransferByDMA, kTransferByInterrupt, kTransferImmediate>},
    {kDOTransferMechanism, kTransferImmediate,
     kOneOf<kTransferByDMA, kTransferByInterrupt, kTransferImmediate>},
    {kDIRequestCondition, kInputNotEmpty, kOneOf<kInputNotEmpty, kInputHalfFull>},
    {kDORequestCondition, kOutputNotFull, kOneOf<kOutputNotFull, kOutputHalfFullOrLess>},
    {kDOUseOnlyOnboardMemory, 0},
    {10896, 32768, kWithin<1024, 524288>},
    {10897, 32768, kWithin<1024, 524288>},
    {12290, 0, kWithin<0, 0>},
    {12291, 0, kWithin<0, 0>},
};
}

std::span<const tDefaultRow> getDefaultRows(tDefaultSet set, u32 boardClasses)
{
    switch (set) {
    case kAIDeviceSet: return kAIDevice;
    case kAITimingSet: return kAITiming;
    case kAIChannelSet: return kAIChannel;
    case kAODeviceSet: return kAODevice;
    case kAOTimingSet:
        if (boardClasses & kFirstModel) return kAOTimingWithoutClock;
        return kAOTiming;
    case kAOChannelSet: return kAOChannel;
    case kCDIODeviceSet: return kCDIODevice;
    case kCDIOTimingSet: return kCDIOTiming;
    case kCDIOChannelSet: return kCDIOChannel;
    }
    return {};
}
}
