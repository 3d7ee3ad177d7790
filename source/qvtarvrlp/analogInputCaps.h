// Analog input of a board, as part of the capability record, whose header tells how to read it.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "source/qvtarvrlp/channelCaps.h"
#include "source/qvtarvrlp/tScaledValue.h"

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
    std::span<const tRangeCode> codes; // in the order in which the ranges are offered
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

// How the inputs meet the channels of the chip. An entry of the scan list has room for 64 of them: boards
// with more carry the highest bit in one that their range codes do not use.
enum tInputWiring : u32 {
    kInputsInOrder,
    kInputsInTwoHalves, // 4 to 7 on the chip's channels 8 to 11
    kHighBitInGain,
    kHighBitInRangeFlag,
};

// Layout of the multiplexed inputs.
struct tAIFIFOCaps {
    u32 differentialChannelCount;     // 0
    u32 channelCount;                 // 1
    u32 maximumScanListLength = 4095; // 2
    u32 pairOffset;                   // 3: from the positive input of a differential pair to the negative one
    tInputWiring wiring = kInputsInOrder;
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
    u32 attribute6284 = 1;       // 3: its default for immediate transfers; on USB that of 12288, too
    u32 immediateDMA = 1;        // 4
    u32 singlePointDMA = 1;      // 5
    u32 alternateSampleSize = 4; // 6: bytes, by immediate DMA
    u32 attribute6284ByDMA = 0;  // 7: no board; the same for immediate DMA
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
