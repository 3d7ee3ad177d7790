// Settings of the frequency output, of change detection and of the analog trigger.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tDravikFREQOUTPrimitiveSettings : tSettings<tDravikFREQOUTPrimitiveSettings> {
    QV_OBJECT(tDravikFREQOUTPrimitiveSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 timebaseSelect = 0; // 0 timebase / 2, else timebase / 200
    u16 divisor = 1;        // 1 to 15; 0 stands for 16

    auto fields(auto&& visit) { return visit(runtimePrimitiveID, identifier, timebaseSelect, divisor); }
};

struct tChangeDetectionSettings : tSettings<tChangeDetectionSettings> {
    QV_OBJECT(tChangeDetectionSettings, tPrimitiveSettings)

    // What the supervisor does besides a task's actions.
    enum tControlCode : u32 { kHasMissed = 256 }; // changes since it was last asked; answers 4 bytes

    tGeneralIdentifier identifier;
    u32 readableKey = kNotSet;
    u32 transferKey = kNotSet;
    u32 schedulerKey = kNotSet;
    u32 risingEdges = 0; // masks of lines
    u32 fallingEdges = 0;
    u32 withoutBuffer = 0; // the samples go through DMA
    u32 sampleSize = 0;    // bytes
    u32 stopAfterLimit = 0;
    u64 sampleLimit = 0;

    auto fields(auto&& visit)
    {
        return visit(readableKey, transferKey, schedulerKey, identifier, risingEdges, fallingEdges,
                     withoutBuffer, sampleSize, stopAfterLimit, sampleLimit, runtimePrimitiveID);
    }
};

struct tAnalogTriggerSettings : tSettings<tAnalogTriggerSettings> {
    QV_OBJECT(tAnalogTriggerSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    i32 triggerSource = 0; // 1 a channel of the task, 2 "APFI0", 3 "APFI1"
    i32 triggerMode = 0;   // 0 below, 1 above, 2 inside the window, 3 above and 4 below with hysteresis
    u32 levelA = 0;        // high
    u32 levelB = 0;        // low
    u32 settingsValue = 0; // of the source channel
    i32 coupledAC = 0;
    u32 word7 = kNotSet;
    u32 word8 = kNotSet;
    u32 word9 = kNotSet;

    auto fields(auto&& visit)
    {
        return visit(triggerSource, triggerMode, levelA, levelB, coupledAC, settingsValue, word7, word8,
                     word9, identifier, runtimePrimitiveID);
    }
};
}
