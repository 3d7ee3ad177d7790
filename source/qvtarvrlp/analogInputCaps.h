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
    u32 maximumCode = 0xFFFFFF;
    u32 resolutionBits;
    u32 takesSinglePieces = 1;
    u32 bitCount;
    u32 extraSamples = 0;    // what the FIFO keeps back without a scan list
    u32 minimumSamplePeriod; // ticks
    u32 maximumSamplePeriod = 0xFFFFFFFF;
    u32 mode; // 0 and 1 choose the converter's output code
    u32 settlingTicks = 1;
    std::span<const tADCTimingMode> timingModes; // no board
    u32 resetsAtStartUp = 0;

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
    u32 differentialChannelCount;
    u32 channelCount;
    u32 maximumScanListLength = 4095;
    u32 pairOffset; // from the positive input of a differential pair to the negative one
    tInputWiring wiring = kInputsInOrder;
};

// Boards that measure current through a resistor; the front end sees volts.
struct tAICurrentCaps {
    double ohms;               // turns volts into amperes
    double high, low;          // amperes
    const tScaledRange* range; // null on front ends with current ranges of their own
};

// No board.
struct tAIResistanceCaps {
    double high, low;                                       // ohms
    std::span<const i32> configurations, rtdConfigurations; // allowed; rtd: resistance thermometers
};

// No board.
struct tAIBridgeCaps {
    u32 measuresQuarterBridgesInOhms;
    u32 hasFixedShunt;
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
    u32 hasScanList = 1; // also: has differential inputs
    const tAIFIFOCaps* layout;
    std::span<const double> filters;      // hertz, ascending
    const double* filteredConversionRate; // hertz; null without a filter
    const tScaledRange* defaultRange;
    double high, low;      // limits of the voltage ranges
    u32 sortsChannels = 0; // no board
    const tAICurrentCaps* current;
    const tAIResistanceCaps* resistance = nullptr;
    const tIntervalConstraintCaps* intervals;
    i32 autoZero = 0; // no board
    const tAIBridgeCaps* bridge = nullptr;
    const tExcitationCaps* excitation = nullptr;
    std::span<const tNamedInput> namedInputs; // no board

    // The gain code and flag with which the chip selects a range.
    void findRangeCodes(const tScaledRange* range, u16& gain, u16& flag, tStatus2& status) const;
};

struct tAITimingCaps {
    const tAIConverterCaps* converter;
    const tAIFrontEndCaps* frontEnd;
    u32 minimumConvertPeriod;             // ticks, one channel
    u32 minimumMultiChannelConvertPeriod; // ticks, several channels
};

// No board. Rates of converters whose clock is divided twice.
struct tAlternateDivisors {
    u32 prescaler;
    std::span<const u32> divisors; // ascending
};

// Limits of the timing engine, in ticks and samples.
struct tAIDivisorCaps {
    u32 minimumDelay = 2, maximumDelay = 0xFFFFFFFF;
    u32 minimumConvertDivisor = 2, maximumConvertDivisor = 0xFFFFFFFF;
    u32 minimumStartDivisor = 2, maximumStartDivisor = 0xFFFFFFFF;
    u32 minimumSampleDivisor = 2, maximumSampleDivisor = 0xFFFFFFFF;
    u32 extraSamples = 0xFFFFFFFF; // on top of the maximum
    u32 minimumSamples = 2, maximumSamples = 0xFFFFFFFF;
    u32 outputClock;      // configuration of the chip
    u32 fixedSpacing = 0; // the same; also: no free convert rate
    const tAlternateDivisors* alternate = nullptr;
};

struct tAISampleCaps {
    u32 fifoSize;    // bytes
    u32 elementSize; // bytes that the FIFO moves at once
    u32 sampleSize;  // bytes
    u32 leftJustified = 0;
};

struct tAITransferCaps {
    u32 dma = 1;
    u32 interrupt = 1;
    u32 immediate = 1;
    u32 attribute6284 = 1; // its default for immediate transfers; on USB that of 12288, too
    u32 immediateDMA = 1;
    u32 singlePointDMA = 1;
    u32 alternateSampleSize = 4; // bytes, by immediate DMA
    u32 attribute6284ByDMA = 0;  // no board; the same for immediate DMA
    u32 requestCondition = 0;
};

struct tAIClasses {
    const char* adc;
    const char* deviceFIFO;
    const char* dmaTransfer;
    const char* immediateTransfer;
    const char* immediateDMATransfer;
    const char* interruptTransfer;
    const char* scanningFrontEnd;
    const char* subsystem;
    const char* timingController;
    const char* wfnsc; // waits for the next sample clock
    const char* timingExpert;
    const char* sampleOutputRoute;
};

struct tAnalogTriggerClasses {
    const char* supervisor;
    const char* subExpert;
    const char* chipSubExpert;
};

struct tAnalogTriggerCaps {
    u32 resolutionBits;
    double high, low;         // volts
    tTerminalNames terminals; // "APFI0", "APFI1"
    u32 usesSourceRange = 0;  // else levels count over the range from -maximum to maximum
    const tAnalogTriggerClasses* classes;
    u32 settlingTime; // time unit 2
};

struct tAICaps {
    u32 converterCount = 1;
    u32 isLabStation = 0; // no board
    const tAITimingCaps* timing;
    const tAIDivisorCaps* divisors;
    const tAISampleCaps* samples;
    const tAnalogTriggerCaps* trigger;
    u32 hasTerminals = 1;
    u32 hasStartTrigger = 1;
    u32 hasReferenceTrigger = 1;
    u32 hasPauseTrigger = 1;
    const tAITransferCaps* transfers;
    const tAIClasses* classes;
    u32 hasUnsignedData = 0;
    const u32* frontEndKind = nullptr; // no board; 3, 4, 6 and 7 are special front ends
    u32 commitsRanges = 1;             // also: takes names of terminals
    u32 hasHardwareTimedSinglePoint = 1;
    std::string_view selfTest = "OstraAITest";
};
