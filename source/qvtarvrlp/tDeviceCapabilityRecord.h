// What each board model can do. One constant record a model, found by the board's product id:
//
//     const tDeviceCapabilityRecord* record = findCapabilityRecord(productID, status.code);
//     if (record && record->ao) createOutputs(record->ao->channelCount);
//
// A null pointer or an empty list says that the board lacks the function. All records and everything they
// point to are constants that live as long as the module.
//
// The numbers in the comments count the 32-bit words of the board data from 0. Members that say "no board"
// exist for related boards that this table does not list.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "source/qvtarvrlp/tScaledValue.h"

#include <algorithm>
#include <span>
#include <string_view>

using tTerminalNames = std::span<const char* const>;

// ---------------------------------------------------------------------------------------------- channels

// A list of small codes that many channels share. Channels are of one kind when they share the very same
// list, so compare addresses, not contents.
struct tCodeList {
    std::span<const u32> codes;

    bool contains(u32 code) const { return std::ranges::find(codes, code) != codes.end(); }
    auto begin() const { return codes.begin(); }
    auto end() const { return codes.end(); }
};

// Terminal configurations of a channel, as indices for `terminalConfigurationFromIndex`.
enum tTerminalConfigurationIndex : u32 {
    kDifferential = 0,
    kPseudoDifferential = 1,
    kReferencedSingleEnded = 2,
    kNonReferencedSingleEnded = 3,
    kNoTerminalConfiguration = 4, // digital lines and counters
    kAnyTerminalConfiguration = 5,
};

// Usage types that the module asks for by name; all 42 are indices for `usageTypeFromIndex`.
enum tUsageTypeIndex : u32 {
    kCurrentInput = 0,
    kResistanceInput = 2,
    kVoltageInput = 8,
    kBridgeInput = 10,
    kBridgeVoltageInput = 18,
    kCurrentOutput = 20,
    kVoltageOutput = 21,
    kDigitalInput = 40,
    kDigitalOutput = 41,
    kAnyUsageType = 42,
};

enum tPhysicalChannelKind : u32 { kAOChannel = 1, kAIChannel = 2, kCounterChannel = 3, kDigitalChannel = 4 };
enum tChannelClass : u32 { kUserChannel = 0, kInternalChannel = 1, kGhostChannel = 2 };

// What all channels have in common.
struct tPhysicalChannelCaps {
    tPhysicalChannelKind kind;               // 0
    std::u16string_view name;                // 1: "ai0", "port0/line3"
    tChannelClass channelClass;              // 2
    const tCodeList* terminalConfigurations; // 3
    const tCodeList* usageTypes;             // 4
    const char* expertClass;                 // 5: device expert; empty on ports
};

inline constexpr u32 kChosenByConfiguration = 0xFFFFFFFF; // input code that the terminal configuration gives

// The input that a sensor on the board brings with it.
struct tChannelNamePair {
    u32 word;
    std::u16string_view text;
};

struct tAIChannelCaps : tPhysicalChannelCaps {
    u32 positiveInput;                // 7
    u32 negativeInput;                // 8
    u32 alternateNegativeInput;       // 9
    const tChannelNamePair* namePair; // 10: the temperature sensor only
    u32 couplings = 1; // 11: bit 0 direct, bit 1 alternating, bit 2 ground; also tells channel kinds apart
    const char* accessoryClass; // 12: attribute ranges of a sensor, or ""
};

struct tAOChannelCaps : tPhysicalChannelCaps {
    u32 index; // 7
};

// A digital port or one of its lines.
struct tDigitalChannelCaps : tPhysicalChannelCaps {
    u32 isLine;                                 // 6
    u32 subdevice;                              // 7: index into tDigitalCaps::ports
    u32 line;                                   // 8: within the subdevice; ports 1 and 2 count on, 0 to 15
    const char* sharedTerminal;                 // 9: "PFI0", or null
    u32 isPort;                                 // 10
    std::span<const tDigitalChannelCaps> lines; // 11: of a port
};

struct tCounterChannelCaps : tPhysicalChannelCaps {};

struct tConnectorPin {
    u32 input; // number of the analog input
    std::u16string_view connector;
    u32 pin;
};

// Channels, terminals and connectors.
struct tTerminalCaps {
    const char* registrarClass;                           // 0: enters the board's terminals with the routing
    u32 hasTriggerBus;                                    // 1
    std::span<const tAIChannelCaps> aiChannels;           // 3: "ai0" upwards
    std::span<const tAIChannelCaps> internalChannels;     // 4: calibration inputs, "_calref_vs_aignd"
    std::span<const tAIChannelCaps> specialChannels;      // 5: the temperature sensor and "_ghost"
    std::span<const tAOChannelCaps> aoChannels;           // 6
    std::span<const tDigitalChannelCaps> digitalChannels; // 7: each port, followed by its lines
    std::span<const tCounterChannelCaps> counters;        // 8
    std::span<const tConnectorPin> pins;                  // 11: sorted by input
    std::span<const tTerminalNames> accessories;          // 12: one group a connector
    u32 connectorVariant;                                 // 14: 0 to 3, see the accessory catalogue
    std::string_view moduleName = "";                     // 16: no board
    u32 has68Pins;                                        // 17
    u32 groundIsAlternateInput = 0;                       // 18: no board

    // An analog input of any of the three lists. Names compare without letter case; null: no such channel.
    const tAIChannelCaps* findInAnyList(std::u16string_view name, i32& status) const;
};

// ------------------------------------------------------------------------------------------ analog input

// The ranges that the front end offers, and which of them a channel loses.
struct tRangeCode {
    const tScaledRange* range;
    u16 gain;
    u16 flag;
};

// Compares one or two properties of a channel with the rule's values; see
// tAIFrontEndIntervalConstraintAlgorithm for the kinds.
struct tIntervalRule {
    u32 kind;
    const tScaledRange* target;
    u32 valueA;
    u32 valueB = 0;
};

struct tIntervalConstraintCaps {
    std::span<const tScaledRange* const> candidates; // in the order in which they are offered
    std::span<const tRangeCode> codes;
    std::span<const tIntervalRule> rules;
};

struct tADCTimingMode {
    u32 code;
    u32 ticks; // shortest convert period, of the master timebase
};

struct tAIConverterCaps {
    u32 maximumCode = 0xFFFFFF;                  // 0
    u32 resolutionBits;                          // 1
    u32 takesSinglePieces = 1;                   // 2
    u32 bitCount;                                // 3
    u32 extraSamples = 0;                        // 4: what the FIFO keeps back without a scan list
    u32 minimumSamplePeriod;                     // 5: ticks
    u32 maximumSamplePeriod = 0xFFFFFFFF;        // 6
    u32 mode;                                    // 7: 0 and 1 choose the converter's output code
    u32 settlingTicks = 1;                       // 8
    std::span<const tADCTimingMode> timingModes; // 9: no board
    u32 resetsAtStartUp = 0;                     // 10

    // Null with -223749 when no mode fits.
    const tADCTimingMode* findADCTimingModeByCode(u32 code, i32& status) const;
    const tADCTimingMode* findSlowestADCTimingModeWithin(u32 ticks, i32& status) const;
    const tADCTimingMode* findFastestADCTimingMode(i32& status) const;
};

// Layout of the multiplexed inputs.
struct tAIFIFOCaps {
    u32 differentialChannelCount;     // 0
    u32 channelCount;                 // 1
    u32 maximumScanListLength = 4095; // 2
    u32 pairOffset;                   // 3: from the positive input of a differential pair to the negative one
};

// Boards that measure current through a resistor; the front end sees volts.
struct tAICurrentCaps {
    double ohms;               // 0: turns volts into amperes
    double high, low;          // 2, 4: amperes
    const tScaledRange* range; // 6: null on front ends with current ranges of their own
};

// No board.
struct tAIResistanceCaps {
    double high, low;                                       // 0, 2: ohms
    std::span<const i32> configurations, rtdConfigurations; // 6, 8: allowed for usage types 10278 and 10301
};

// No board.
struct tAIBridgeCaps {
    u32 measuresQuarterBridgesInOhms; // 0
    u32 hasFixedShunt;                // 1
    double low, high;
};

// Removes a candidate when the channel has the value: by its positive input (kind 0), negative input (1) or
// usage type (2).
struct tExcitationRule {
    u32 kind;
    const tTaggedValue* removed;
    u32 value;
};

// No board. Kinds of excitation: 1 a selectable value, 2 a source whose value the user states, 3 none.
struct tExcitationCaps {
    std::span<const tTaggedValue* const> candidates;
    u32 differsByChannel;
    std::span<const tExcitationRule> rules;
    tTaggedValue maximumVoltage, maximumCurrent; // kind 0: the largest candidate counts
};

struct tNamedInput {
    std::u16string_view name;
    u32 positiveInput, negativeInput;
};

struct tAIFrontEndCaps {
    u32 hasScanList = 1;                           // 0: also: has differential inputs
    const tAIFIFOCaps* layout;                     // 1
    std::span<const double> filters;               // 5, 6: hertz, ascending
    const double* filteredConversionRate;          // 7: hertz; null without a filter
    const tScaledRange* defaultRange;              // 8
    double high, low;                              // 10, 12: limits of the voltage ranges
    u32 sortsChannels = 0;                         // 15: no board
    const tAICurrentCaps* current;                 // 16
    const tAIResistanceCaps* resistance = nullptr; // 17
    const tIntervalConstraintCaps* intervals;      // 18
    i32 autoZero = 0;                              // 19: no board
    const tAIBridgeCaps* bridge = nullptr;         // 21
    const tExcitationCaps* excitation = nullptr;   // 22
    std::span<const tNamedInput> namedInputs;      // 23: no board

    // The gain code and flag with which the chip selects a range.
    void findRangeCodes(const tScaledRange* range, u16& gain, u16& flag, tStatus2& status) const;
};

struct tAITimingCaps {
    const tAIConverterCaps* converter;    // 0
    const tAIFrontEndCaps* frontEnd;      // 1
    u32 minimumConvertPeriod;             // 2: ticks, one channel
    u32 minimumMultiChannelConvertPeriod; // 3: ticks, several channels
};

// No board. Rates of converters whose clock is divided twice.
struct tAlternateDivisors {
    u32 prescaler;
    std::span<const u32> divisors; // ascending
};

// Limits of the timing engine, in ticks and samples.
struct tAIDivisorCaps {
    u32 minimumDelay = 2, maximumDelay = 0xFFFFFFFF;                   // 0, 1
    u32 minimumConvertDivisor = 2, maximumConvertDivisor = 0xFFFFFFFF; // 3, 4
    u32 minimumStartDivisor = 2, maximumStartDivisor = 0xFFFFFFFF;     // 5, 6
    u32 minimumSampleDivisor = 2, maximumSampleDivisor = 0xFFFFFFFF;   // 8, 9
    u32 extraSamples = 0xFFFFFFFF;                                     // 11: on top of the maximum
    u32 minimumSamples = 2, maximumSamples = 0xFFFFFFFF;               // 12, 13
    u32 outputClock;                                                   // 14: configuration of the chip
    u32 fixedSpacing = 0;                          // 15: the same; also: no free convert rate
    const tAlternateDivisors* alternate = nullptr; // 17
};

struct tAISampleCaps {
    u32 fifoSize;          // 0: bytes
    u32 elementSize;       // 1: bytes that the FIFO moves at once
    u32 sampleSize;        // 2: bytes
    u32 leftJustified = 0; // 3
};

struct tAITransferCaps {
    u32 dma = 1;                 // 0
    u32 interrupt = 1;           // 1
    u32 immediate = 1;           // 2
    u32 immediateDMA = 1;        // 4
    u32 alternateSampleSize = 4; // 6
    u32 requestCondition = 0;    // 8
};

struct tAIClasses {
    const char* adc;                  // 0
    const char* deviceFIFO;           // 1
    const char* dmaTransfer;          // 2
    const char* immediateTransfer;    // 3
    const char* immediateDMATransfer; // 6
    const char* interruptTransfer;    // 7
    const char* scanningFrontEnd;     // 8
    const char* subsystem;            // 9
    const char* timingController;     // 10
    const char* wfnsc;                // 11: waits for the next sample clock
    const char* timingExpert;         // 13
    const char* sampleOutputRoute;    // 14
};

struct tAnalogTriggerClasses {
    const char* supervisor;    // 0
    const char* subExpert;     // 1
    const char* chipSubExpert; // 2
};

struct tAnalogTriggerCaps {
    u32 resolutionBits;                   // 1
    double high, low;                     // 2, 4: volts
    tTerminalNames terminals;             // 6: "APFI0", "APFI1"
    u32 usesSourceRange = 0;              // 7: else levels count over the range from -maximum to maximum
    const tAnalogTriggerClasses* classes; // 8
    u32 settlingTime;                     // 9: time unit 2
};

struct tAICaps {
    u32 converterCount = 1;                    // 0
    u32 isLabStation = 0;                      // 1: no board
    const tAITimingCaps* timing;               // 2
    const tAIDivisorCaps* divisors;            // 3
    const tAISampleCaps* samples;              // 4
    const tAnalogTriggerCaps* trigger;         // 5
    u32 hasTerminals = 1;                      // 6
    u32 hasStartTrigger = 1;                   // 7
    u32 hasReferenceTrigger = 1;               // 8
    u32 hasPauseTrigger = 1;                   // 9
    const tAITransferCaps* transfers;          // 11
    const tAIClasses* classes;                 // 13
    u32 hasUnsignedData = 0;                   // 14
    const u32* frontEndKind = nullptr;         // 15: no board; 3, 4, 6 and 7 are special front ends
    u32 commitsRanges = 1;                     // 16: also: takes names of terminals
    u32 hasHardwareTimedSinglePoint = 1;       // 18
    std::string_view selfTest = "OstraAITest"; // 19
};

// ----------------------------------------------------------------------------------------- analog output

// Outputs that drive a current.
struct tAOCurrentCaps {
    u32 enabled;       // 0
    double upperBound; // 4
    double low, high;  // 6, 8: amperes
};

struct tAOClasses {
    const char* dac;              // 0
    const char* fifo;             // 1
    const char* groundReference;  // 2
    const char* memoryMapped;     // 3: a name only
    const char* timingController; // 4
    const char* dacTransfer;      // 7
    const char* timingExpert;     // 14
};

struct tAOCaps {
    u32 resolutionBits = 16;                            // 1
    u32 fifoDepth;                                      // 2: samples
    u32 sampleGranularity;                              // 3
    u32 channelCount;                                   // 4, 5
    u32 hasUnsignedCodes;                               // 6: the outputs are pulse-width modulators
    u32 isUnipolar;                                     // 7
    double unipolarHigh, unipolarLow;                   // 8, 10
    u32 isBipolar;                                      // 12: 0 on current outputs
    double high, low;                                   // 14, 16: of the bipolar range
    std::span<const double> references;                 // 24, 25: volts, ascending
    u32 hasExternalReference;                           // 26
    double externalReferenceHigh, externalReferenceLow; // 28, 30
    tTerminalNames externalReferences;                  // 32: "APFI0", "ao1"
    std::span<const double> offsets;                    // 33, 34: volts
    double externalOffsetHigh, externalOffsetLow;       // 36, 38
    tTerminalNames externalOffsets;                     // 40
    u32 capsFullScale = 0;                              // 41: no board
    const tAOCurrentCaps* current;                      // 42
    u32 maximumChunkCount;                              // 53
    u32 minimumSamples;                                 // 54
    u32 maximumChunk;                                   // 55: samples
    u32 minimumStartDelay, maximumStartDelay;           // 56, 57: ticks
    u32 minimumUpdateDivisor;                           // 58: 0: no hardware-timed output
    u32 hasBufferedTransfers;            // 59: not 0: by interrupt, and by DMA where the bus has it
    u32 minimumUpdatePeriod;             // 60, 61: ticks, all channels
    u32 maximumUpdateDivisor;            // 62
    u32 minimumOneChannelPeriod;         // 63: ticks; 0: the same as for all channels
    u32 hasGroundReference = 1;          // 64
    u32 userModeStream;                  // 67
    const tAOClasses* classes;           // 68
    u32 usesUpperStaticControl;          // 70: the chip's upper analog-input control elements
    u32 hasHardwareTimedSinglePoint = 1; // 73
    u32 dacMode;                         // 74
};

// ---------------------------------------------------------------------------------------------- digital

enum tPortDirection : u32 { kInputPort = 0, kOutputPort = 1, kBidirectionalPort = 2 };

struct tDigitalPortCaps {
    u32 lineCount;            // 1
    tPortDirection direction; // 2
    const char* staticClass;  // 3: supervisor of the port's static lines
    u32 isCorrelated;         // 4: the port has a sample clock
};

struct tDigitalCaps {
    std::span<const tDigitalPortCaps> ports; // 1: by subdevice number
    u32 hasSignalConditioningLines;          // 3: control lines towards a signal-conditioning chassis
    u32 digitalKind;                         // 4: 1 to 3: the board stores power-up states
};

struct tCorrelatedDigitalClasses {
    const char* inputDMATransfer;        // 0
    const char* inputFIFO;               // 1
    const char* inputInterruptTransfer;  // 2
    const char* inputImmediateTransfer;  // 3
    const char* outputDMATransfer;       // 4
    const char* outputFIFO;              // 6
    const char* outputInterruptTransfer; // 7
    const char* outputImmediateTransfer; // 8
};

struct tCorrelatedDigitalCaps {
    u32 inputFIFODepth = 2047;                // 0: samples
    u32 outputFIFODepth = 2047;               // 1
    u32 sampleWidth;                          // 2: bytes
    u32 regeneratesFromFIFO = 1;              // 3
    u32 hasHardwareTimedSinglePoint = 1;      // 4
    const tCorrelatedDigitalClasses* classes; // 5
    double maximumInputRate;                  // 6: hertz
    double maximumOutputRate;                 // 8
    double inputTimebase = 2.0e7;             // 10
    double outputTimebase = 2.0e7;            // 12
};

// Digital filters of the terminals. One line-filter primitive serves one group.
struct tLineGroupCaps {
    u32 pfiLineCount;                    // 0
    u32 klavLineCount;                   // 1
    std::span<const double> pulseWidths; // 8, 9: seconds
};

// ---------------------------------------------------------------------------------------------- the rest

enum tBusKind : u32 {
    kBusPCI = 2,
    kBusPXI = 3,
    kBusUSB = 4, // no board, and so are 6 and 9
    kBusKind6 = 6,
    kBusPCIExpress = 7,
    kBusPXIExpress = 8,
    kBusKind9 = 9,
};

struct tBusCaps {
    tBusKind kind;              // 0
    u32 variant = 0;            // 1
    u32 hasOutputDMA = 8;       // 2
    tTerminalNames accessories; // 6
    u32 dmaChannelCount;        // 11
};

enum tContentMapKind : u32 { kPelraCalContentMap = 1, kZevra10DIOContentMap = 2 };

struct tEEPROMCaps {
    const char* supervisorClass;     // 1
    tContentMapKind contentMap;      // 2
    const char* runtimeManagerClass; // 3
    u32 sizeInBytes = 0xFFFFFFFF;    // 4: unlimited
};

// What calibration may measure for a range: limits are exclusive.
struct tCalLimits {
    double upper, nominal, lower;
};
struct tCalRangeLimits {
    tCalLimits offset; // volts on inputs, codes on outputs
    tCalLimits gain;   // volts a code on inputs, codes a volt on outputs
};
struct tAICalRange {
    const tScaledRange* range;
    tCalRangeLimits limits;
};
struct tAOCalRange {
    u32 id; // 0: 10 V, 1: 5 V, 5: 2 V, 6: 1 V
    tCalRangeLimits limits;
};

struct tCalRanges {
    std::span<const tAICalRange> inputs;  // 0
    u32 inputOrder = 3;                   // 1: of the polynomials
    u32 requiredInputs;                   // 2: how many of the four polynomials a board must have
    std::span<const tAOCalRange> outputs; // 3
    u32 outputOrder = 1;                  // 4

    // The entry of a range; null when there is none. Without a table of ranges: -50004.
    static const tAICalRange* findByRange(const tCalRanges* ranges, const tScaledRange* range,
                                          tStatus2& status);
    static const tAOCalRange* findById(const tCalRanges* ranges, u32 id, tStatus2& status);
};

struct tVoltageReference {
    double high, low; // volts
};

struct tCalibrationCaps {
    const char* boardCalibratorClass;           // 0
    const char* aiDataRetrieverClass;           // 1
    const char* aoDataRetrieverClass;           // 2
    const char* pwmSupervisorClass;             // 3
    const tCalRanges* ranges;                   // 5
    const tVoltageReference* externalReference; // 6: what the user may apply
    const char* managerClass;                   // 7
    const void* informationTable = nullptr;     // 8: no board; the information provider answers -50150
    u32 simulatedValue = 0;                     // 9
    u32 adjustmentValue = 15854;                // 10
    u32 aiWordCount = 34;                       // 11: in the store's calibration data; the outputs follow
    u32 aoWordCount = 52;                       // 12
    u32 informationValue;                       // 14
    u32 hasTemperatureSensor;                   // 16
    u32 negatesTemperature;                     // 17
    u32 hasExternalCalibration = 1;             // 19
    u32 hasSelfCalibration = 1;                 // 20
    double currentFactor;                       // 24
    const char* dataUpdaterClass;               // 26
};

struct tTimebaseCaps {
    double frequency;                                  // 0: of the master timebase, hertz
    std::span<const u32> divisors;                     // 4
    std::span<const std::u16string_view> dividedNames; // 5: in the order of the divisors
    u32 hasMasterTimebase = 0;                         // 6: the master timebase is a terminal
    std::span<const std::u16string_view> masterNames;  // 7: no board
    u32 hasReferenceClock;                             // 8
    u32 exportsTimebase = 0;                // 9: the export is the timebase, else the reference clock
    double referenceClockRate;              // 10
    std::span<const double> referenceRates; // 12, 13
    std::span<const std::u16string_view> referenceRateNames; // 14: in the order of the rates
    std::u16string_view referenceClock;                      // 15
    const char* timebaseClass;                               // 16: timebase sub-expert
    u32 hasExport;                                           // 17
};

// Numbers that the boards publish as attributes and nothing else reads.
struct tAIExtraCaps {
    std::span<const double> attribute9016;
    double attribute9038;
};
struct tDigitalExtraCaps {
    u32 attribute9033, attribute9034, attribute9050;
    double attribute9040, attribute9041;
};
struct tSubsystemExtraCaps {
    const tAIExtraCaps* ai;           // 0
    const double* ao;                 // 1: attribute 9039
    const double* counter;            // 2: attribute 9042
    const tDigitalExtraCaps* digital; // 3
};

// No board. Boards that sit in a chassis slot.
struct tChassisCaps {
    u32 hasNoSlotTerminals; // 2
};

// No board. A number of related boards, at the end of three pointers.
struct tChainEnd {
    u32 kind, value;
};

// Words that differ between boards but that nothing in this module reads.
struct tRecordFlags {
    u32 flag5, code6, flag26, flag29, flag34, flag35, flag38;
};

struct tDeviceCapabilityRecord {
    std::string_view modelName;                      // 0, 37: "PCI-Q307 (37-pin)"
    u32 productID;                                   // 1
    std::string_view chipFamily = " dvk";            // 2
    std::string_view productFamily = "  uj";         // 3, 30
    std::string_view pinoutHelp;                     // 7
    u32 hasExternalChannels = 0;                     // 8: no board
    const tAICaps* ai;                               // 9
    const tAOCaps* ao;                               // 10
    const tDigitalCaps* digital;                     // 11
    const tEEPROMCaps* eeprom;                       // 12
    const tCalibrationCaps* calibration;             // 13
    const tTerminalCaps* terminals;                  // 14
    const tChainEnd* const* const* chain = nullptr;  // 15
    const tCorrelatedDigitalCaps* correlatedDigital; // 16
    std::span<const tLineGroupCaps> lineGroups;      // 17
    const tSubsystemExtraCaps* extra;                // 20
    u32 usesEndpoints = 0;                           // 21: no board
    const tChassisCaps* chassis = nullptr;           // 22
    u32 isLabStation = 0;                            // 24: no board; calibration data is an EEPROM image
    const tTimebaseCaps* timebase;                   // 25
    const tBusCaps* bus;                             // 27
    u32 hasPLL = 1;                                  // 32
    u32 hasFrequencyOutputOnPFI6 = 0;                // no board
    const tRecordFlags* flags;                       // 5, 6, 26, 29, 34, 35, 38
};

// The record of a product id, compared as a whole word. Null with -223747 when no board has it.
const tDeviceCapabilityRecord* findCapabilityRecord(u32 productID, i32& status);
u32 getCapabilityRecordCount();
std::span<const tDeviceCapabilityRecord> getCapabilityRecords(); // in the order of the table
