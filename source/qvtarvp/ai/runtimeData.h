// Records that configure the analog-input primitives. A settings class carries one to the supervisor, which
// hands it to its primitive. In signed fields -1 stands for "not set", in others 0xFFFFFFFF.
#pragma once

#include "source/qvtarvp/ai/tAIScanEntry.h"

namespace nQVUJP100 {
struct tAIDeviceFIFORuntimeData {
    i32 conditionSelect = 0;
    i32 thresholdSelect = 0; // 0 nothing, 1 half the FIFO, 2 the full FIFO
    u32 interruptThreshold = 1;
    u32 requestLevel = 0;
    u32 conditionCapability = 0;
    u32 bytesPerSample = 0xFFFFFFFF; // not set: the board's

    auto fields(auto&& visit)
    {
        return visit(conditionSelect, thresholdSelect, interruptThreshold, requestLevel, conditionCapability,
                     bytesPerSample);
    }
};

enum tAITimingMode : i32 { kSingleSample = 1, kSoftwareTimed = 2, kSampleClocked = 3 };
constexpr bool hasStart(i32 timingMode) // of its own; others keep that of the mode before
{
    return timingMode >= kSingleSample && timingMode <= kSampleClocked;
}
enum tAITimedLoopSignal : i32 { kNoTimedLoop = 0, kScanStartLoop = 1, kScanEndLoop = 2 };
enum tAIAcquisitionMode : i32 { kContinuousAcquisition = 1, kFiniteAcquisition = 2 };

// What the timing engine counts.
struct tAITimingRecord {
    u64 processID = 0;
    i32 timingMode = 0;
    u32 softwareTimed = 0;
    u32 retriggered = 0; // 0: the engine stops for good after one record
    i32 word4 = 0;
    i32 timedLoopSignal = kNoTimedLoop;
    u32 conversionDelay = 0;
    u32 conversionDivisor = 0;
    u32 conversionPeriod = 0; // microseconds, for the timed loop
    u32 pacesConversions = 1; // the engine's own counter spaces the conversions of a scan
    u32 startDelay = 0;
    u32 sampleClockDivisor = 0;
    u32 word12 = 0;
    i32 grouped = 0; // 1 exactly when a group has more than one scan
    u32 groupSize = 1;
    u32 word15 = 0;
    u32 timedLoopTimeout = 0;
    i32 acquisitionMode = kContinuousAcquisition;
    u32 pretriggerSamples = 0;
    u32 posttriggerSamples = 0;
    u32 word20 = 0;
    u32 word21 = 0;
    u32 word22 = 0;
    u16 word23 = 0;

    auto fields(auto&& visit)
    {
        return visit(processID, timingMode, softwareTimed, retriggered, word4, timedLoopSignal,
                     conversionDelay, conversionDivisor, conversionPeriod, pacesConversions, startDelay,
                     sampleClockDivisor, word12, grouped, groupSize, word15, timedLoopTimeout,
                     acquisitionMode, pretriggerSamples, posttriggerSamples, word20, word21, word22, word23);
    }
};

// Where the timing engine takes a signal from, and how it looks at it.
struct tAISignal {
    i32 source = 0; // 0: made by the engine itself
    i32 inverted = -1;

    auto fields(auto&& visit) { return visit(source, inverted); }
};
struct tAITrigger {
    i32 source = 0;
    i32 inverted = -1;
    i32 edge = -1; // 0: the level counts
    i32 synchronized = -1;

    auto fields(auto&& visit) { return visit(source, inverted, edge, synchronized); }
};

// The 24 words that the routes and the settings give to the timing engine, in their order.
inline constexpr i32 kKeptConvertTimer = 0x7FFF0000; // convert clock: the timer with the periods that it has
inline constexpr i32 kLastOfGroup = 19;              // source of a scan end: the entry marked last
struct tAITriggerRecord {
    tAISignal convertClock;
    i32 fastConvertTimebase = 0;
    tAITrigger sampleClock;
    tAITrigger scanEnd;
    tAISignal sampleClockTimebase;
    tAISignal pauseTrigger;
    i32 internalSampleClock = 1;
    tAITrigger startTrigger;
    tAITrigger referenceTrigger;

    auto fields(auto&& visit)
    {
        return visit(convertClock, fastConvertTimebase, sampleClock, scanEnd, sampleClockTimebase,
                     pauseTrigger, internalSampleClock, startTrigger, referenceTrigger);
    }
};

struct tAITimingControllerRuntimeData {
    tAITimingRecord timing;
    u32 applyTriggers = 0; // 0: the triggers stay as the routes set them
    tAITriggerRecord triggers;

    auto fields(auto&& visit) { return visit(timing, applyTriggers, triggers); }
};

struct tAIScanningFrontEndRuntimeData {
    tAIScanList scanList;
    i32 adcTimingMode = 0;
    u32 settleTime = 0; // nanoseconds
    u32 word3 = 0;
    u32 word4 = 0;

    auto fields(auto&& visit) { return visit(scanList, adcTimingMode, settleTime, word3, word4); }
};

enum tAITransferMechanism : i32 {
    kNoTransfer = -1, // the samples stay in the FIFO
    kImmediateTransfer = 0,
    kInterruptTransfer = 1,
    kImmediateDMATransfer = 2,
    kDMATransfer = 3,
};

struct tAISubsystemRuntimeData {
    i32 transferMechanism = kNoTransfer;

    auto fields(auto&& visit) { return visit(transferMechanism); }
};

struct tAI_DMATransferRuntimeData {
    u32 attribute12288 = 0;

    auto fields(auto&& visit) { return visit(attribute12288); }
};
}
