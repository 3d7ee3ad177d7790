/*
 * Builds, at compile time, the id lists of eleven kinds of expert and publishes a lookup over
 * each. A table in the unnamed namespace keeps its ids as written, beside a copy sorted by id; the
 * object at the end that is built from it views both and is what the rest of the program uses. The
 * position of an id in its list is its rank, counted from 0. Inserting, removing or moving an id
 * shifts the ranks of the ids behind it, and with them the export order. An id must stand once in
 * a list, as a lookup gives back a single rank.
 */
#include "source/qvtarvx/tAttributeHash.h"

#include "platform/qvbevfp/attributeIDs.h"

namespace nQVUJX100 {
namespace {
using namespace nQVBEVA100;

// clang-format off
constexpr tAttributeHash::tTable kAIChannelExpert({
    kChannelType, kAIUsageType, kADCTimingMode, kAutoZeroMode, kBridgeConfiguration, kBridgeResistance,
    kBridgeShunt, kBridgeShuntSelect, kAICoupling, kAIRequestThreshold, kAITransferMechanism,
    kAIRequestCondition, kAICalibrationPolynomial, 104, kActualExcitationValue, kExcitationKind,
    kExcitationSource, 6140, kExcitationValue, kExcitationQuantity, 6392, kProbeFactor, kTerminalName,
    kFilterFrequency, kFilterEnable, kMaximum, 6284, kMinimum, 12692, kDataJustification, kRawSampleBits,
    kResistanceConfiguration, kAIResolution, kAIResolutionType, kAIRangeHigh, kAIRangeLow,
    kStrainGageType, kAITerminalConfiguration, 12288, 10894, kAIUnits, 6438, kColdJunctionSensor,
    kHighestMaximum, kLowestMinimum, kAICurrentUnits, kAutoZeroReference, kColdJunctionChannel,
    kUserOffset, kColdJunctionCapability, 9048, kConversionOffset, kSharesTaskSettings, 10760, 10748,
    11976, kPhysicalChannel, kColdJunctionSource});
// The order is not that of the numbers: 12006 has rank 16 while 12001, further on, has rank 26.
// Sorting this list by hand would therefore change the ranks; the sorted copy that lookups need is
// made by the table itself.
constexpr tAttributeHash::tTable kAIConversionLevelTimingExpert({
    kConvertClockEdge, kMaximumConvertRate, kConvertRate, kConvertClockSource, kConvertDivisor,
    kConvertTimebaseSource, 11996, 11997, 11998, 11999, 12000, kReferenceTriggerCoupling,
    kReferenceTriggerHysteresis, kReferenceTriggerLevel, kReferenceTriggerSlope,
    kReferenceTriggerAnalogSource, 12006, 12007, 12008, 12009, 12010, kStartTriggerCoupling,
    kStartTriggerHysteresis, kStartTriggerLevel, kStartTriggerSlope, kStartTriggerAnalogSource, 12001,
    12002, 12003, 12004, 12005, kPauseTriggerCoupling, kPauseTriggerHysteresis, kPauseTriggerLevel,
    kPauseTriggerAnalogSource, kPauseTriggerSlope, 12016, 12017, 12018, 12019, 12020,
    kPauseTriggerWindowBottom, kPauseTriggerWindowCoupling, kPauseTriggerWindowSource,
    kPauseTriggerWindowTop, kPauseTriggerWindowCondition, 12021, 12022, 12023, 12024, 12025,
    kReferenceTriggerWindowBottom, kReferenceTriggerWindowCoupling, kReferenceTriggerWindowSource,
    kReferenceTriggerWindowTop, kReferenceTriggerWindowCondition, 12011, 12012, 12013, 12014, 12015,
    kStartTriggerWindowBottom, kStartTriggerWindowCoupling, kStartTriggerWindowSource,
    kStartTriggerWindowTop, kStartTriggerWindowCondition, 12031, 12032, 12033, 12034, 12035,
    kConvertDelay, kConvertDelayUnits, kReferenceTriggerDigitalEdge, kReferenceTriggerDigitalSource,
    11991, 11992, 11993, 11994, 11995, kStartTriggerDigitalEdge, kStartTriggerDigitalSource, 8739, 8740,
    8741, 8742, 8743, kPauseTriggerDigitalSource, kPauseTriggerDigitalLevel, 8744, 8745, 8746, 8747, 8748,
    kReferenceClockExport, 5719, kConvertClockExport, 5768, kAccessoryAdvanceExport,
    kAccessoryAdvancePolarity, kPauseTriggerExport, kReferenceTriggerExport, kSampleClockExportAction,
    kSampleClockExport, kStartTriggerExport, kInputTransferInterval, 9554, 9555, 5269, 4931,
    kPauseTriggerTerminal, kPauseTriggerType, 10592, kLateIsWarning, kInitialSamples, kClockWaitMode,
    kReferenceClockRate, kReferenceClockSource, kPretriggerSamples, kReferenceTriggerTerminal,
    kReferenceTriggerType, kSampleClockEdge, 8734, 8735, 8736, 8737, 8738, kMaximumSampleRate,
    kSampleRate, kSampleClockSource, kSampleClockTerminal, kTimebaseEdge, kSampleDivisor, 4869,
    kTimebaseRate, kTimebaseSource, kAcquisitionType, kSamplesPerChannel, kSampleTimingType,
    kStartTriggerDelay, kStartTriggerDelayUnits, 6415, kStartTriggerTerminal, kStartTriggerType,
    kSignalValue, kSignalKind, kTimeoutSeconds, 12160});
// Worked ranks: 8903 is the sixth id and has rank 5, 10727 has rank 7 and 10726 has rank 8. The
// descending pairs at the end are part of the export order and must stay as they are.
constexpr tAttributeHash::tTable kAIDeviceExpert({
    kInputBufferSize, kOnboardInputBufferSize, kOverwriteMode, kReadWaitMode, kReadSleepTime, 8903,
    kChecksLateReads, 10727, 10726, 10903, 10902, 10905, 10904});
// The array length is deduced from the braces, here 12, so a new id needs no count to be changed
// elsewhere. Appended at the end, behind 8649 with rank 11, it leaves the existing ranks alone.
constexpr tAttributeHash::tTable kAIWiringSubExpert({
    kConnector, kAccessoryName, kNegativeCurrentExcitation, kNegativeVoltageExcitation,
    kNegativeExcitationTerminal, kNegativeTerminal, kPositiveCurrentExcitation,
    kPositiveVoltageExcitation, kPositiveExcitationTerminal, kPositiveTerminal, kQuarterBridgeTerminal,
    8649});
// An id may stand in several tables with a different rank in each: 6438 has rank 27 here, 41 in
// kAIChannelExpert and 2 in kDravikFREQOUTChannelExpert. A rank is thus meaningful only together
// with the table that it came from.
constexpr tAttributeHash::tTable kAOChannelExpert({
    kChannelType, kAOUsageType, kAOCurrentUnits, kOffsetTerminal, kOffsetSource, kOffsetValue,
    kGroundReference, kGroundReferenceSwitch, kReferenceTerminal, kReferenceSource, kReferenceValue,
    kAORangeHigh, kAORangeLow, kAOTransferMechanism, kAORequestCondition, kAOCalibrationPolynomial,
    kHighLimit, kIsMemoryMapped, kLowLimit, 307, kAOResolution, kAOResolutionType,
    kAOTerminalConfiguration, 10895, 12289, kAOUseOnlyOnboardMemory, kAOVoltageUnits, 6438});
// Many of these ids are also in kAIConversionLevelTimingExpert, but at other places:
// kStartTriggerCoupling has rank 0 here and 21 there. A change to one of the two lists does not
// carry over to the other.
constexpr tAttributeHash::tTable kAOTimingExpert({
    kStartTriggerCoupling, kStartTriggerHysteresis, kStartTriggerLevel, kStartTriggerSlope,
    kStartTriggerAnalogSource, kPauseTriggerCoupling, kPauseTriggerHysteresis, kPauseTriggerLevel,
    kPauseTriggerAnalogSource, kPauseTriggerSlope, kPauseTriggerWindowBottom, kPauseTriggerWindowCoupling,
    kPauseTriggerWindowSource, kPauseTriggerWindowTop, kPauseTriggerWindowCondition,
    kStartTriggerWindowBottom, kStartTriggerWindowCoupling, kStartTriggerWindowSource,
    kStartTriggerWindowTop, kStartTriggerWindowCondition, kReferenceTriggerDigitalEdge,
    kReferenceTriggerDigitalSource, kStartTriggerDigitalEdge, kStartTriggerDigitalSource,
    kPauseTriggerDigitalSource, kPauseTriggerDigitalLevel, kReferenceClockExport, 5719,
    kPauseTriggerExport, kReferenceTriggerExport, kSampleClockExport, kStartTriggerExport,
    kOutputTransferInterval, 5269, 4931, kUpdatesTogether, kPauseTriggerTerminal, kPauseTriggerType,
    10592, kLateIsWarning, kInitialSamples, kClockWaitMode, kReferenceClockRate, kReferenceClockSource,
    kSampleClockEdge, kMaximumSampleRate, kSampleRate, kSampleClockSource, kSampleClockTerminal,
    kTimebaseEdge, kSampleDivisor, 4869, kTimebaseRate, kTimebaseSource, 12540, kAcquisitionType,
    kSamplesPerChannel, kSampleTimingType, kStartTriggerDelay, kStartTriggerDelayUnits,
    kStartTriggerTerminal, kStartTriggerType, kSignalValue, kSignalKind, kTimeoutSeconds});
// Five ids with ranks 0 to 4. The wait mode comes before the sleep time here, whereas
// kCDIODeviceExpertDevice has the two the other way round.
constexpr tAttributeHash::tTable kDeprecatedAODeviceExpert({
    kOutputBufferSize, kOnboardOutputBufferSize, kRegenerationMode, kWriteWaitMode, kWriteSleepTime});
// Holds the buffer settings of both directions, input before output. It has 13 ids like
// kAIDeviceExpert, yet the layouts differ: kReadSleepTime has rank 5 and kReadWaitMode rank 6
// here, against 4 and 3 there. An equal count does not make two tables interchangeable.
constexpr tAttributeHash::tTable kCDIODeviceExpertDevice({
    kInputBufferSize, kOnboardInputBufferSize, kOutputBufferSize, kOnboardOutputBufferSize,
    kOverwriteMode, kReadSleepTime, kReadWaitMode, 10729, 10728, 10884, kRegenerationMode,
    kWriteSleepTime, kWriteWaitMode});
// Has 16 ids, with the transfer intervals of input and output side by side at ranks 4 and 5. The
// id 12540 has rank 10.
constexpr tAttributeHash::tTable kCDIODeviceExpertTiming({
    kFallingEdgeLines, kRisingEdgeLines, kChangeEventExport, kSampleClockExport, kInputTransferInterval,
    kOutputTransferInterval, kChangeOverflow, kSampleClockEdge, kSampleRate, kSampleClockSource, 12540,
    kAcquisitionType, kSamplesPerChannel, kSampleTimingType, kSignalValue, kSignalKind});
// Nine ids, with the numeric ones in between the named ones: 6438 has rank 2 and 665 has rank 5.
constexpr tAttributeHash::tTable kDravikFREQOUTChannelExpert({
    kChannelType, kCOUsageType, 6438, kDutyCycle, kFrequency, 665, kFrequencyUnits, kIdleLevel,
    kFrequencyTerminal});
// The shortest of the timing lists, with six ids. An id that the other timing tables have, such as
// 4869, gives kNotHeld here, so a caller has to test for that before it uses the rank.
constexpr tAttributeHash::tTable kDravikFREQOUTTimingExpert({
    kReferenceClockExport, kReferenceClockRate, kReferenceClockSource, kAcquisitionType,
    kSamplesPerChannel, kSampleTimingType});
// clang-format on
}

// These objects hold spans, not copies, which is sound because the constexpr tables above have
// static storage and last as long as the program. With constinit the spans are set before any
// dynamic initialisation runs, so static objects in other translation units can use them whatever
// their order. The extern declarations in the header give these const objects external linkage;
// without them they would be local to this translation unit.
constinit const tAttributeHash tAIChannelExpertAttributeHash = kAIChannelExpert;
constinit const tAttributeHash tAIConversionLevelTimingExpertAttributeHash = kAIConversionLevelTimingExpert;
constinit const tAttributeHash tAIDeviceExpertAttributeHash = kAIDeviceExpert;
constinit const tAttributeHash tAIWiringSubExpertAttributeHash = kAIWiringSubExpert;
constinit const tAttributeHash tAOChannelExpertAttributeHash = kAOChannelExpert;
constinit const tAttributeHash tAOTimingExpertAttributeHash = kAOTimingExpert;
constinit const tAttributeHash tDeprecatedAODeviceExpertAttributeHash = kDeprecatedAODeviceExpert;
constinit const tAttributeHash tCDIODeviceExpertDeviceAttributeHash = kCDIODeviceExpertDevice;
constinit const tAttributeHash tCDIODeviceExpertTimingAttributeHash = kCDIODeviceExpertTiming;
constinit const tAttributeHash tDravikFREQOUTChannelExpertAttributeHash = kDravikFREQOUTChannelExpert;
constinit const tAttributeHash tDravikFREQOUTTimingExpertAttributeHash = kDravikFREQOUTTimingExpert;
}
