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

#include "source/qvtarvrlp/analogInputCaps.h"
#include "source/qvtarvrlp/analogOutputCaps.h"

struct tCalInfo;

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

struct tUSBTransferCaps {
    u32 attribute12290 = 0; // 2: the default, and that of attribute 12291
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
    const tUSBTransferCaps* usb = nullptr;    // 15: no board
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

// No board. Buses that move packets have endpoints in place of DMA channels.
struct tPacketCaps {
    u32 word6;           // 6: for the DMA hardware
    const u8* endpoints; // 9: that of analog input stands first
};

struct tBusCaps {
    tBusKind kind;                        // 0
    u32 variant = 0;                      // 1
    u32 hasOutputDMA = 8;                 // 2: and buffered inputs use it by default
    u32 buffersAttribute6284 = 0;         // 4: no board; the attribute is allowed, and 1, with a buffer
    tTerminalNames accessories;           // 6
    const tPacketCaps* packets = nullptr; // 8: no board
    u32 dmaChannelCount;                  // 11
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

// No board.
struct tSensorCalibrationCaps {
    u32 hasAttribute10760; // 6: on the inputs of the board's own temperature sensors
};

struct tCalibrationCaps {
    const char* boardCalibratorClass;           // 0
    const char* aiDataRetrieverClass;           // 1
    const char* aoDataRetrieverClass;           // 2
    const char* pwmSupervisorClass;             // 3
    const tCalRanges* ranges;                   // 5
    const tVoltageReference* externalReference; // 6: what the user may apply
    const char* managerClass;                   // 7
    const tCalInfo* informationTable = nullptr; // 8: no board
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
    const u32* hasAttribute10748 = nullptr;     // no board
    const tSensorCalibrationCaps* sensors = nullptr; // no board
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
    u32 hidesSignalKind = 0;                         // no board; a timed loop cannot choose its signal
    u32 isUnsupported = 0;                           // no board; a model that the driver refuses
    const tRecordFlags* flags;                       // 5, 6, 26, 29, 34, 35, 38
};

// The record of a product id, compared as a whole word. Null with -223747 when no board has it.
const tDeviceCapabilityRecord* findCapabilityRecord(u32 productID, i32& status);
u32 getCapabilityRecordCount();
std::span<const tDeviceCapabilityRecord> getCapabilityRecords(); // in the order of the table
