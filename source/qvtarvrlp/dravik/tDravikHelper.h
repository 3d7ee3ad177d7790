// Register sequences of the timing engines that several primitives need. The order of the writes is what the
// chip expects. Nothing happens on an error status, and an error ends a sequence where it occurs.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}

class tDravikHelper {
public:
    explicit tDravikHelper(nDravik::tDravik& chip) : chip(chip) {}

    // Analog input
    void resetAI(tStatus2& status);
    void setAIOutputControl(u32 convertOutput, u32 bits8to9, u32 option, tStatus2& status);
    void rewindScanList(tStatus2& status); // back to the first entry of the scan list
    void convertNowAtomic(tStatus2& status);

    // The timers take two values in turn, delay and period: `periodFirst` says which one is loaded now,
    // `reload` how they go on.
    void loadAIScanTimer(u32 delay, u32 period, bool periodFirst, u32 reload, tStatus2& status);
    void loadAIConvertTimer(u32 delay, u32 period, bool periodFirst, u32 reload, tStatus2& status);
    void loadAIRepeatCounter(u32 repeats, tStatus2& status);

    // Analog output. The names are those of the timing controller's settings.
    struct tAODefaults {
        u32 exportSelect, option6, option5, option12, fromFIFO;
    };
    struct tAOStart {
        u32 startTriggerSelect, startTriggerFlag, startOptionA, startOptionB, startOptionC, startEnable,
            triggerOptionD;
    };
    struct tAOUpdateInterval {
        u32 updateSelectA, updateSelectAFlag, updateSelectB, updateSelectBFlag, period, periodFlag,
            initialDelay;
    };
    void resetAO(tStatus2& status);
    void setAODefaults(const tAODefaults& defaults, tStatus2& status);
    void programAOUpdateSource(const tAOStart& start, tStatus2& status);
    void programAOCounts(bool continuous, u32 firstPassSamples, u32 laterPassSamples, u32 passCount,
                         tStatus2& status);
    void programAOUpdateInterval(const tAOUpdateInterval& interval, tStatus2& status);
    void programAOFIFOMode(u32 usesFIFO, u32 lastChannel, tStatus2& status);
    void programAOTriggerOptions(u32 optionE, u32 optionF, u32 optionG, tStatus2& status);
    void programAOFIFOCondition(u32 condition, u32 regenerate, tStatus2& status);

    // With `waitForIdle` and `pulse` the engine is told first, and must be ready within a millisecond
    // (-50400).
    void armAO(bool waitForIdle, bool pulse, tStatus2& status);
    void stopAOAtomic(tStatus2& status);

private:
    struct tAITimer;
    void loadAITimer(const tAITimer& timer, u32 delay, u32 period, bool periodFirst, u32 reload,
                     tStatus2& status);

    nDravik::tDravik& chip;
};
}
