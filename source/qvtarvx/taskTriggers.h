// The triggers of a task's timing: one starts it, one marks a point in a finite acquisition, one pauses it.
#pragma once

#include "source/qvtarvx/tTriggerExpert.h"

namespace nQVUJX100 {
class tStartTriggerExpert : public tEdgeTriggerExpert {
public:
    tStartTriggerExpert(const tRouteSite& site, bool hasAnalogTrigger, const char16_t* terminal,
                        tStatus2& status);

    struct tDelayLimits {
        f64k sampleRate, tickRate;                // hertz; the delay counts ticks
        tTextAttribute* excludingDelay = nullptr; // a source with which there can be no delay
        u32 minimumTicks, maximumTicks;
    };
    // Answers the delay in ticks; also after an error about the delay, then with the nearest that is allowed.
    u32 verify(const tTriggerRequest& request, const tDelayLimits& limits, tStatus2& status);
    f64k getDelayRate(const f64k& sampleRate, tStatus2& status); // one over the delay; unknown in ticks

private:
    u32 verifyDelay(const tDelayLimits& limits, tStatus2& status);

    tAttribute<double> delay{nQVBEVA100::kStartTriggerDelay};
    tAttributeEnum<nQVBEVA100::tDigitalWidthUnits> delayUnits{nQVBEVA100::kStartTriggerDelayUnits};
};

class tReferenceTriggerExpert : public tEdgeTriggerExpert {
public:
    tReferenceTriggerExpert(const tRouteSite& site, bool hasAnalogTrigger, const char16_t* terminal,
                            tStatus2& status);
    // Answers how many samples are taken before the trigger.
    u64 verify(const tTriggerRequest& request, tAttributeEnum<nQVBEVA100::tAcquisitionType>& acquisitionType,
               tStatus2& status);

private:
    tAttribute<u32> pretriggerSamples{nQVBEVA100::kPretriggerSamples};
};

class tPauseTriggerExpert : public tLevelTriggerExpert {
public:
    tPauseTriggerExpert(const tRouteSite& site, bool hasAnalogTrigger, const char16_t* terminal,
                        tStatus2& status);
    void verify(const tTriggerRequest& request, tStatus2& status);
};
}
