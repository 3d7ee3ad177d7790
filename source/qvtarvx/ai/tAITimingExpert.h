// The timing of an analog-input task as its device expert asks for it. The capability record of a board names
// the class.
#pragma once

#include "source/qvtarvx/tTimingExpert.h"

namespace nQVUJX100 {
struct tTriggerSourceChannel;

// How the scans of a task look.
struct tScanRequest {
    u32 channelCount = 1;
    u32 groupSize = 1;                                    // channels of one scan-list entry
    u32 adcTimingMode = 0;                                // only for converters that have several
    bool isConvertRateCapped = false;                     // the input filter is on
    const tTriggerSourceChannel* triggerSource = nullptr; // the channel that the analog trigger watches

    // Accessories that multiplex or hold their signals; times in seconds, 0 for none.
    u32 synchronousScanning = 0; // 0: no such accessory
    double minimumConvertPeriod = 0.0;
    double overhead = 0.0;          // once a scan
    double firstConvertDelay = 0.0; // before the first conversion
};

// What the scan list has to know before the timing can be verified.
struct tSampleRateEstimate {
    i32 sampleTimingType = nQVBEVA100::kOnDemand;
    // Hertz; both only for converters that have several timing modes
    f64k sampleRate;
    double maximumSampleRate = 0.0;
};

// What became of the wishes.
struct tScanTiming {
    i32 sampleTimingType = 0;
    bool isFinite = false;
    bool isHardwareTimedSinglePoint = false;
    f64k sampleRate, convertRate, convertDelay; // hertz, seconds
    double maximumSampleRate = 0.0;
    u64 samplesPerChannel = 0, pretriggerSamples = 0;
    u32 referenceTriggerCode = 0; // for the stream flavour
    u32 signalValue = 0;          // of the timed loop; 0xFFFFFFFF: none
    u32 signalKind = 0;
    u32 transferInterval = 0;
};

class tAITimingExpert : public tTimingExpert {
public:
    QV_CLASS_ID(tAITimingExpert, tTimingExpert)
    virtual void initializeAnalogInput(const tTimingSite& site, tStatus2& status) = 0;

    struct tTriggerSources { // null: the trigger watches none of the task's channels
        tNameAttribute *start = nullptr, *reference = nullptr, *pause = nullptr;
    };
    virtual tTriggerSources getAnalogTriggerSourceAttributes(tStatus2& status) = 0;

    virtual tSampleRateEstimate estimateSampleRate(u32, tStatus2&) { return {}; } // by the channel count
    virtual tScanTiming verifySampleTiming(const tScanRequest& request, tStatus2& status) = 0;
    // `clearSignal`: the transfer waits for the sample clock itself.
    virtual void commitSettings(bool stampProcess, bool clearSignal, tStatus2& status) = 0;
    virtual bool needsStartControlOperation(tStatus2& status) = 0; // no trigger starts the task
    virtual u32 getRuntimeID() const = 0;                          // of the timing engine
};
}
