// Analog output of a board, as part of the capability record, whose header tells how to read it.
#pragma once

#include "source/qvtarvrlp/channelCaps.h"

// Outputs that drive a current.
struct tAOCurrentCaps {
    u32 enabled;
    double upperBound;
    double low, high; // amperes
};

struct tAOClasses {
    const char* dac;
    const char* fifo;
    const char* groundReference;
    const char* memoryMapped; // a name only
    const char* timingController;
    const char* dacTransfer;
    const char* timingExpert;
};

struct tAOCaps {
    u32 resolutionBits = 16;
    u32 fifoDepth; // samples
    u32 sampleGranularity;
    u32 channelCount;
    u32 hasUnsignedCodes; // the outputs are pulse-width modulators
    u32 isUnipolar;
    double unipolarHigh, unipolarLow;
    u32 isBipolar;                      // 0 on current outputs
    double high, low;                   // of the bipolar range
    std::span<const double> references; // volts, ascending
    u32 hasExternalReference;
    double externalReferenceHigh, externalReferenceLow;
    tTerminalNames externalReferences; // "APFI0", "ao1"
    std::span<const double> offsets;   // volts
    double externalOffsetHigh, externalOffsetLow;
    tTerminalNames externalOffsets;
    u32 capsFullScale = 0; // no board
    const tAOCurrentCaps* current;
    u32 maximumChunkCount;
    u32 minimumSamples;
    u32 maximumChunk;                         // samples
    u32 minimumStartDelay, maximumStartDelay; // ticks
    u32 minimumUpdateDivisor;                 // 0: no hardware-timed output
    u32 hasBufferedTransfers;                 // not 0: by interrupt, and by DMA where the bus has it
    u32 minimumUpdatePeriod;                  // ticks, all channels
    u32 maximumUpdateDivisor;
    u32 minimumOneChannelPeriod; // ticks; 0: the same as for all channels
    u32 hasGroundReference = 1;
    u32 userModeStream;
    const tAOClasses* classes;
    u32 usesUpperStaticControl; // the chip's upper analog-input control elements
    u32 hasHardwareTimedSinglePoint = 1;
    u32 dacMode;
};
