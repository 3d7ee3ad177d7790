// The timing of a task's analog outputs: the clock that updates them, the triggers, and how many samples come
// out.
#pragma once

#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvx/tTimingExpert.h"
#include "source/qvtarvx/tUpdateRateCommittalStrategy.h"
#include "source/qvtarvx/taskTriggers.h"

struct tAOCaps;

namespace nQVUJX100 {
class tAOTimingExpert : public tTimingExpert {
public:
    QV_OBJECT(tAOTimingExpert, tTimingExpert)

    void initializeAnalogOutput(const tTimingSite& newSite, tStatus2& status);
    iAttribute* getAttribute(i32 id, tStatus2& status) override;

    struct tTiming {
        bool isHardwareTimed = false; // the timing engine runs
        bool updatesTogether = false; // all outputs change at the end of each write
    };
    // `bufferSamples` counts those of all channels; 0: no buffer.
    tTiming verifyTiming(u32 bufferSamples, tStatus2& status);

    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addArmControlOperations(tControlOperations& to, tStatus2& status) override;
    const tSettingsManagerBase& getEngine() const { return engine; } // for its start and stop

    tAttribute<u64> samplesPerChannel{nQVBEVA100::kSamplesPerChannel};
    tAttributeEnum<nQVBEVA100::tAcquisitionType> acquisitionType{nQVBEVA100::kAcquisitionType};
    tAttributeEnum<nQVBEVA100::tSampleTimingType> sampleTimingType{nQVBEVA100::kSampleTimingType};
    tAttribute<u32> transferInterval{
        nQVBEVA100::kOutputTransferInterval}; // samples a channel; 0: as the buffer decides

private:
    const tAOCaps& getCaps() const;
    void raiseRate(tStatus2& status);
    void chooseTiming(tStatus2& status);
    void selectTimebase(tStatus2& status);
    tTextAttribute* verifyClock(tStatus2& status); // answers the source of a clock from outside
    void verifyUpdateRate(tStatus2& status);
    void verifyTriggers(tTextAttribute* externalSource, tStatus2& status);
    void refuseTriggers(tStatus2& status);
    void countSamples(u32 bufferSamples, tStatus2& status);
    void commitEngine(u32 bufferSamples, tStatus2& status);

    tTiming timing;
    tSettingsManager<nQVUJR100::tAOTimingControllerSettings> engine;
    std::unique_ptr<tAnalogTriggerSubExpert> analogTrigger;
    std::unique_ptr<tStartTriggerExpert> startTrigger;
    std::unique_ptr<tPauseTriggerExpert> pauseTrigger;
    tOutputRouteExpert sampleClockExportRoute;
    std::unique_ptr<tUpdateRateCommittalStrategy> updateRateStrategy; // of the own clock

    tAttribute<double> maximumRate{nQVBEVA100::kMaximumSampleRate};
    tAttribute<u32> updatesTogether{nQVBEVA100::kUpdatesTogether}; // on-demand tasks only
    // Hardware-timed single points
    tAttribute<u32> initialSamples{nQVBEVA100::kInitialSamples}; // before a late sample counts
    tAttribute<u32> lateIsWarning{nQVBEVA100::kLateIsWarning};
    tAttributeEnum<nQVBEVA100::tWaitMode> waitMode{nQVBEVA100::kClockWaitMode};
    // For the framework
    tAttribute<u32> attribute12540{12540};
};
}
