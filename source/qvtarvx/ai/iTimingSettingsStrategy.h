// How the timing of an analog-input task becomes settings of the board's timing engine.
#pragma once

#include "source/qvtarvx/tSettingsManager.h"

namespace nQVUJX100 {
struct tTimingMode {
    bool isSampleClocked;
    u32 groupSize; // channels of one scan-list entry
    u32 signalValue, signalKind;
    double timeoutSeconds; // of the timed loop
};

struct tAcquisition {
    bool isFinite;
    u32 startDelay; // ticks of the sample clock's timebase
    u64 posttriggerSamples, pretriggerSamples;
};

// A verification sets what it has decided; the task gets it with `commit`.
class iTimingSettingsStrategy {
public:
    virtual ~iTimingSettingsStrategy() = default;
    virtual void initialize(const tSettingsPlace& place, const char* supervisorClass, tStatus2& status) = 0;
    virtual u32 getRuntimeID() const = 0;

    virtual void setTimingMode(const tTimingMode& mode, tStatus2& status) = 0;
    virtual void setConvertTiming(u32 divisor, u32 delayTicks, tStatus2& status) = 0;
    virtual void setConvertPeriodMicroseconds(u32 period, tStatus2& status) = 0; // 0: no timed loop needs it
    virtual void setSampleClockDivisor(u32 divisor, tStatus2& status) = 0;
    virtual void setAcquisition(const tAcquisition& acquisition, tStatus2& status) = 0;
    virtual void setField16(u32 value, tStatus2& status) = 0; // word15 of the engine

    // `clearSignal`: the transfer tells the timed loop, not the engine.
    virtual void prepareCommit(bool stampProcess, bool clearSignal, tStatus2& status) = 0;
    virtual void commit(tStatus2& status) = 0;
};
}
