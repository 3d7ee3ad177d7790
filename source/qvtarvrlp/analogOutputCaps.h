// Analog output of a board, as part of the capability record, whose header tells how to read it.
#pragma once

#include "source/qvtarvrlp/channelCaps.h"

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
