// Settings of the analog-output FIFO and timing engine, of memory-mapped output and of the calibration PWM.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tAO_FIFOSettings : tSettings<tAO_FIFOSettings> {
    QV_OBJECT(tAO_FIFOSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    std::vector<u32> channels; // physical channel of each channel of the task
    u32 fifoDepth = 0;
    i32 conditionMode = 0;
    i32 transferMode = 0; // 0 DMA, 1 the FIFO asks for data at interrupt time, 2 the caller writes it
    u32 regeneration = 0; // the FIFO repeats what it holds
    u32 regenerationAllowed = 1;
    u32 dmaChannelKey = kNotSet;
    u32 sourceKey = kNotSet; // of the transfer coordinator, or of the buffer in transfer mode 1
    u32 secondKey = kNotSet;
    u32 writeSize = 1;
    u64 totalSamples = 0;
    u32 singlePoint = 0;

    auto fields(auto&& visit)
    {
        return visit(fifoDepth, conditionMode, transferMode, regenerationAllowed, regeneration, singlePoint,
                     writeSize, totalSamples, sourceKey, secondKey, dmaChannelKey, channels, identifier,
                     runtimePrimitiveID);
    }
};

struct tAOTimingControllerSettings : tSettings<tAOTimingControllerSettings> {
    QV_OBJECT(tAOTimingControllerSettings, tPrimitiveSettings)

    // What the supervisor does besides a task's actions. Arguments and answers take 4 bytes, unless it says
    // more.
    enum tControlCode : u32 {
        kRearmForEnd = 257,
        kRearmForGenerationEnd = 258,
        kStopNow = 259,
        kPause = 260,
        kResume = 261,
        kSetPeriod = 262, // answers whether there was a run to change
        kIsCommitted = 263,
        kIsArmed = 264,
        kIsRunning = 265,
        kIsPaused = 266,
        kGetPosition = 267, // answers 8 bytes, then the status of the question
    };

    tGeneralIdentifier identifier;
    u32 appliesRoutes = 1; // 1: the update clock and start trigger of these settings hold, else the routes
    i32 updateSelectA = 0;
    i32 updateSelectAFlag = 0;
    i32 updateSelectB = 0;
    i32 updateSelectBFlag = 0;
    u32 period = 50000;
    i32 periodFlag = 0;
    u32 firstPassSamples = 400;
    u32 laterPassSamples = 400;
    u32 passCount = 5;
    i32 sampleMode = 0; // 0 finite, 1 continuous, 2 single point
    i32 startTriggerSelect = 0;
    i32 startTriggerFlag = 0;
    i32 startOptionA = 1;
    i32 startOptionB = 1;
    i32 startOptionC = 0;
    u32 initialDelay = 2;
    i32 startEnable = 1;
    i32 triggerOptionD = 0;
    i32 triggerOptionE = 0;
    i32 triggerOptionF = 0;
    i32 triggerOptionG = 0;
    u32 withoutFIFO = 0;
    u32 initialSamples = 100;
    u32 lateIsWarning = 0;
    u32 polling = 1;
    u32 exportA = 0;
    u32 withoutHardware = 0; // the supervisor answers from its own state

    auto fields(auto&& visit)
    {
        return visit(appliesRoutes, updateSelectA, updateSelectAFlag, updateSelectB, updateSelectBFlag,
                     period, periodFlag, firstPassSamples, laterPassSamples, passCount, sampleMode,
                     startTriggerSelect, startTriggerFlag, startOptionA, startOptionB, startOptionC,
                     initialDelay, startEnable, triggerOptionD, triggerOptionE, triggerOptionF,
                     triggerOptionG, withoutFIFO, initialSamples, lateIsWarning, polling, exportA,
                     withoutHardware, identifier, runtimePrimitiveID);
    }
};

struct tAOMemoryMappedSettings : tSettings<tAOMemoryMappedSettings> {
    QV_OBJECT(tAOMemoryMappedSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 channel = 0;
    u32 word2 = 0;
    u32 memoryMapped = 0;

    auto fields(auto&& visit) { return visit(channel, word2, memoryMapped, identifier, runtimePrimitiveID); }
};

struct tCalPWMSettings : tSettings<tCalPWMSettings> {
    QV_OBJECT(tCalPWMSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;

    auto fields(auto&& visit) { return visit(identifier, runtimePrimitiveID); }
};
}
