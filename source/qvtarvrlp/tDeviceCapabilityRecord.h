// What each board model can do. One constant record a model, found by the board's product id:
//
//     const tDeviceCapabilityRecord* record = findCapabilityRecord(productID, status.code);
//     if (record && record->ao) createOutputs(record->ao->channelCount);
//
// A null pointer or an empty list says that the board lacks the function. All records and everything they
// point to are constants that live as long as the module.
//
// Members that say "no board" exist for related boards that this table does not list.
#pragma once

#include "source/qvtarvrlp/analogInputCaps.h"
#include "source/qvtarvrlp/analogOutputCaps.h"

struct tCalInfo;

// ---------------------------------------------------------------------------------------------- digital

enum tPortDirection : u32 { kInputPort = 0, kOutputPort = 1, kBidirectionalPort = 2 };

struct tDigitalPortCaps {
    u32 lineCount;
    tPortDirection direction;
    const char* staticClass; // supervisor of the port's static lines
    u32 isCorrelated;        // the port has a sample clock
};

// Which lines come up in a state that the board has stored.
enum tDigitalKind : u32 {
    kNoStates = 0,
    kStatesOfAllPorts = 1,
    kStatesOfOutputs = 2,
    kStatesOfDrivenOutputs = 3, // they cannot be switched off
};

struct tDigitalCaps {
    std::span<const tDigitalPortCaps> ports; // by subdevice number
    u32 hasSignalConditioningLines;          // control lines towards a signal-conditioning chassis
    tDigitalKind digitalKind;
};

struct tCorrelatedDigitalClasses {
    const char* inputDMATransfer;
    const char* inputFIFO;
    const char* inputInterruptTransfer;
    const char* inputImmediateTransfer;
    const char* outputDMATransfer;
    const char* outputFIFO;
    const char* outputInterruptTransfer;
    const char* outputImmediateTransfer;
};

struct tUSBTransferCaps {
    u32 attribute12290 = 0; // the default, and that of attribute 12291
};

struct tCorrelatedDigitalCaps {
    u32 inputFIFODepth = 2047; // samples
    u32 outputFIFODepth = 2047;
    u32 sampleWidth; // bytes
    u32 regeneratesFromFIFO = 1;
    u32 hasHardwareTimedSinglePoint = 1;
    const tCorrelatedDigitalClasses* classes;
    double maximumInputRate; // hertz
    double maximumOutputRate;
    double inputTimebase = 2.0e7;
    double outputTimebase = 2.0e7;
    const tUSBTransferCaps* usb = nullptr; // no board
};

// Digital filters of the terminals. One line-filter primitive serves one group.
struct tLineGroupCaps {
    u32 pfiLineCount;
    u32 klavLineCount;
    std::span<const double> pulseWidths; // seconds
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

// No board. Buses that move packets have endpoints in place of DMA channels.
struct tPacketCaps {
    u32 word6;           // for the DMA hardware
    const u8* endpoints; // that of analog input stands first
};

struct tBusCaps {
    tBusKind kind;
    u32 variant = 0;
    u32 hasOutputDMA = 8;         // and buffered inputs use it by default
    u32 buffersAttribute6284 = 0; // no board; the attribute is allowed, and 1, with a buffer
    tTerminalNames accessories;
    const tPacketCaps* packets = nullptr; // no board
    u32 dmaChannelCount;
};

enum tContentMapKind : u32 { kPelraCalContentMap = 1, kZevra10DIOContentMap = 2 };

struct tEEPROMCaps {
    const char* supervisorClass;
    tContentMapKind contentMap;
    const char* runtimeManagerClass;
    u32 sizeInBytes = 0xFFFFFFFF; // unlimited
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
    std::span<const tAICalRange> inputs;
    u32 inputOrder = 3; // of the polynomials
    u32 requiredInputs; // how many of the four polynomials a board must have
    std::span<const tAOCalRange> outputs;
    u32 outputOrder = 1;

    // The entry of a range; null when there is none. Without a table of ranges: -50004.
    static const tAICalRange* findByRange(const tCalRanges* ranges, const tScaledRange* range,
                                          tStatus2& status);
    static const tAOCalRange* findById(const tCalRanges* ranges, u32 id, tStatus2& status);
};

struct tVoltageReference {
    double high, low; // volts
};

// No board.
struct tSensorCalibrationCaps {
    u32 hasAttribute10760; // on the inputs of the board's own temperature sensors
};

struct tCalibrationCaps {
    const char* boardCalibratorClass;
    const char* aiDataRetrieverClass;
    const char* aoDataRetrieverClass;
    const char* pwmSupervisorClass;
    const tCalRanges* ranges;
    const tVoltageReference* externalReference; // what the user may apply
    const char* managerClass;
    const tCalInfo* informationTable = nullptr; // no board
    u32 simulatedValue = 0;
    u32 adjustmentValue = 15854;
    u32 aiWordCount = 34; // in the store's calibration data; the outputs follow
    u32 aoWordCount = 52;
    u32 informationValue;
    u32 hasTemperatureSensor;
    u32 negatesTemperature;
    u32 hasExternalCalibration = 1;
    u32 hasSelfCalibration = 1;
    double currentFactor;
    const char* dataUpdaterClass;
    const u32* hasAttribute10748 = nullptr;          // no board
    const tSensorCalibrationCaps* sensors = nullptr; // no board
};

struct tTimebaseCaps {
    double frequency; // of the master timebase, hertz
    std::span<const u32> divisors;
    std::span<const std::u16string_view> dividedNames; // in the order of the divisors
    u32 hasMasterTimebase = 0;                         // the master timebase is a terminal
    std::span<const std::u16string_view> masterNames;  // no board
    u32 hasReferenceClock;
    u32 exportsTimebase = 0; // the export is the timebase, else the reference clock
    double referenceClockRate;
    std::span<const double> referenceRates;
    std::span<const std::u16string_view> referenceRateNames; // in the order of the rates
    std::u16string_view referenceClock;
    const char* timebaseClass; // timebase sub-expert
    u32 hasExport;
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
    const tAIExtraCaps* ai;
    const double* ao;      // attribute 9039
    const double* counter; // attribute 9042
    const tDigitalExtraCaps* digital;
};

// No board. Boards that sit in a chassis slot.
struct tChassisCaps {
    u32 hasNoSlotTerminals;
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
    std::string_view modelName; // "PCI-Q307 (37-pin)"
    u32 productID;
    std::string_view chipFamily = " dvk";
    std::string_view productFamily = "  uj";
    std::string_view pinoutHelp;
    u32 hasExternalChannels = 0; // no board
    const tAICaps* ai;
    const tAOCaps* ao;
    const tDigitalCaps* digital;
    const tEEPROMCaps* eeprom;
    const tCalibrationCaps* calibration;
    const tTerminalCaps* terminals;
    const tChainEnd* const* const* chain = nullptr;
    const tCorrelatedDigitalCaps* correlatedDigital;
    std::span<const tLineGroupCaps> lineGroups;
    const tSubsystemExtraCaps* extra;
    u32 usesEndpoints = 0; // no board
    const tChassisCaps* chassis = nullptr;
    u32 isLabStation = 0; // no board; calibration data is an EEPROM image
    const tTimebaseCaps* timebase;
    const tBusCaps* bus;
    u32 hasPLL = 1;
    u32 hasFrequencyOutputOnPFI6 = 0; // no board
    u32 hidesSignalKind = 0;          // no board; a timed loop cannot choose its signal
    u32 isUnsupported = 0;            // no board; a model that the driver refuses
    const tRecordFlags* flags;
};

// The record of a product id, compared as a whole word. Null with -223747 when no board has it.
const tDeviceCapabilityRecord* findCapabilityRecord(u32 productID, i32& status);
u32 getCapabilityRecordCount();
std::span<const tDeviceCapabilityRecord> getCapabilityRecords(); // in the order of the table
