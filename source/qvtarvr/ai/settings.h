// Settings of the analog-input primitives of which a board has one each. Words that no supervisor reads still
// travel with the object.
#pragma once

#include "source/qvtarvp/ai/runtimeData.h"
#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tAIDeviceFIFOSettings : tSettings<tAIDeviceFIFOSettings> {
    QV_OBJECT(tAIDeviceFIFOSettings, tPrimitiveSettings)

    nQVUJP100::tAIDeviceFIFORuntimeData runtimeData;
    tGeneralIdentifier identifier;

    auto fields(auto&& visit) { return visit(runtimeData, identifier, runtimePrimitiveID); }
};

struct tAIScanningFrontEndSettings : tSettings<tAIScanningFrontEndSettings> {
    QV_OBJECT(tAIScanningFrontEndSettings, tPrimitiveSettings)

    // What the supervisor does besides a task's actions: it changes one entry of the scan list.
    enum tControlCode : u32 { kSetRange = 4103, kSetInputs = 4104 };

    nQVUJP100::tAIScanningFrontEndRuntimeData runtimeData;
    tGeneralIdentifier identifier;
    u32 actionsAllowed = 0; // the supervisor takes commit, arm, disarm and uncommit from the task itself
    u32 word2 = 1;
    u32 word3 = kNotSet;
    u32 word4 = kNotSet;
    u32 word5 = kNotSet;

    auto fields(auto&& visit)
    {
        return visit(runtimeData, identifier, actionsAllowed, word2, word3, word4, word5, runtimePrimitiveID);
    }
};

struct tAISubsystemSettings : tSettings<tAISubsystemSettings> {
    QV_OBJECT(tAISubsystemSettings, tPrimitiveSettings)

    nQVUJP100::tAISubsystemRuntimeData runtimeData;
    tGeneralIdentifier identifier;
    u32 startAllowed = 1; // the supervisor takes a start from the task itself

    auto fields(auto&& visit) { return visit(runtimeData, identifier, startAllowed, runtimePrimitiveID); }
};

struct tAITimingControllerSettings : tSettings<tAITimingControllerSettings> {
    QV_OBJECT(tAITimingControllerSettings, tPrimitiveSettings)

    nQVUJP100::tAITimingControllerRuntimeData runtimeData;
    tGeneralIdentifier identifier;
    u32 schedulerActionSupervisorIndex = kNotSet;
    u32 word2 = kNotSet;
    u32 word3 = kNotSet;
    u32 word4 = kNotSet;
    u32 word5 = 1;

    auto fields(auto&& visit)
    {
        return visit(runtimeData, identifier, schedulerActionSupervisorIndex, word2, word3, word4, word5,
                     runtimePrimitiveID);
    }
};

struct tAI_ADCSettings : tSettings<tAI_ADCSettings> {
    QV_OBJECT(tAI_ADCSettings, tPrimitiveSettings)

    enum tControlCode : u32 { kRuntimeControl = 4102 }; // what the supervisor does besides a task's actions

    tGeneralIdentifier identifier; // the converter itself has nothing to set
    u32 word1 = kNotSet;

    auto fields(auto&& visit) { return visit(identifier, word1, runtimePrimitiveID); }
};

struct tAI_DMATransferSettings : tSettings<tAI_DMATransferSettings> {
    QV_OBJECT(tAI_DMATransferSettings, tPrimitiveSettings)

    nQVUJP100::tAI_DMATransferRuntimeData runtimeData;
    tGeneralIdentifier identifier;
    tGeneralIdentifier endpointIdentifier;
    u32 deviceFIFOSupervisorIndex = kNotSet;
    u32 dmaChannelSupervisorIndex = kNotSet;
    u32 coordinatorSupervisorIndex = kNotSet;
    u32 useAIReadable = 0; // the FIFO moves more bytes at a time than a sample has: the rest is read from it
    u32 doneEvents = 0;
    u32 doneEventsSuppressed = 0;
    u32 bytesPerSample = 0;

    auto fields(auto&& visit)
    {
        return visit(runtimeData, identifier, endpointIdentifier, deviceFIFOSupervisorIndex,
                     dmaChannelSupervisorIndex, coordinatorSupervisorIndex, useAIReadable, doneEvents,
                     doneEventsSuppressed, bytesPerSample, runtimePrimitiveID);
    }
};
}
