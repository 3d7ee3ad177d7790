// The timing of boards whose converter steps through the channels of a scan: a sample clock starts each scan,
// a convert clock spaces the conversions in it.
#pragma once

#include "platform/qvbevfp/iDeviceExpert.h"
#include "source/qvtarvx/ai/tAITimingExpert.h"
#include "source/qvtarvx/ai/tAITimingSettingsStrategy.h"
#include "source/qvtarvx/taskTriggers.h"

// Only a reference to it is returned below, so the declaration is enough.
struct tAIDivisorCaps;

namespace nQVUJX100 {
// A new object has its attributes and its settings strategy, but the triggers and three of the
// routes are null until initializeAnalogInput has run. Methods that use them must check for that
// first, through isComplete or isReady.
class tAIConversionLevelTimingExpert : public tAITimingExpert, public nQVJUV200::iSupportedSyncStrategies {
public:
    QV_OBJECT(tAIConversionLevelTimingExpert, tAITimingExpert, nQVJUV200::iSupportedSyncStrategies)

    iAttribute* getAttribute(i32 id, tStatus2& status) override;
    void initializeAnalogInput(const tTimingSite& site, tStatus2& status) override;
    tTriggerSources getAnalogTriggerSourceAttributes(tStatus2& status) override;
    tSampleRateEstimate estimateSampleRate(u32 channelCount, tStatus2& status) override;
    tScanTiming verifySampleTiming(const tScanRequest& request, tStatus2& status) override;
    void commitSettings(bool stampProcess, bool clearSignal, tStatus2& status) override;
    bool needsStartControlOperation(tStatus2& status) override;
    // Works before initialization too, as the settings are created together with the object.
    u32 getRuntimeID() const override { return settings->getRuntimeID(); }

    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addArmControlOperations(tControlOperations& to, tStatus2& status) override;
    void getSupportedSyncStrategies(iItemAdder<std::string>& classNames, tStatus2& status) override;

private:
    // One verification: the request, and what its steps find out.
    struct tPlan {
        // Request and result are references, so a plan must not outlive the call that it serves.
        // What a step writes to the result lands directly in the object that the plan was made
        // with.
        const tScanRequest& request;
        tScanTiming& result;
        bool isSampleClocked = false;
        u32 synchronousScanning = 0;
        double maximumConvertRate = 0.0;
        double maximumOneChannelRate = 0.0;
        f64k delay{};           // of the first conversion, seconds, where accessories ask for one
        f64k maximumScanRate{}; // what the convert timing leaves for the sample clock
        f64k evenScanRate{}; // the same with equal pauses between all conversions, where the user sets them
        f64k masterFrequency{}, sampleTimebaseFrequency{};
        // Starts empty; the steps that pick a timebase take the divisors by value, so they can
        // narrow down their own copy without changing the plan.
        tDivisors timebaseDivisors{};             // that fit the convert clock too
        tTextAttribute* externalSource = nullptr; // of the sample clock
        u32 startDelay = 0;
    };

    // Sample clock
    void setTimingMode(tPlan& plan, tStatus2& status);
    void reportSoftwareTimedConflict(tStatus2& status);
    // Const, so its findings can go into the plan only; the attributes stay as they are.
    void limitRates(tPlan& plan, tStatus2& status) const;
    f64k getWantedSampleRate(const tPlan& plan, tStatus2& status);
    f64k getDelaySeconds(const f64k& otherwise, tStatus2& status);
    double getRateFromConvertTiming(const tPlan& plan, tStatus2& status);
    void selectConvertTimebase(tPlan& plan, tStatus2& status);
    double routeExternalConvertClock(tStatus2& status); // answers the frequency of the timebase behind it
    i32 routeConvertTimebase(tDivisors divisors, tStatus2& status); // answers the source
    void selectSampleTimebase(tPlan& plan, tStatus2& status);
    void checkSampleRate(tPlan& plan, tStatus2& status);
    void exportSampleClock(const tPlan& plan, tStatus2& status);
    void verifyTriggers(tPlan& plan, tStatus2& status);
    void verifySampleCount(tPlan& plan, tStatus2& status);
    void checkSampleCount(const tPlan& plan, tStatus2& status);
    void checkSamplesAroundTrigger(const tScanTiming& timing, tStatus2& status);

    // Convert clock
    f64k chooseConvertRate(const tPlan& plan, const f64k& sampleRate, f64k delay, bool isHalved) const;
    // Depends on its arguments and changes no attribute, so it can be asked about several convert
    // periods in turn.
    double getScanDuration(u32 channelCount, double delay, const f64k& convertPeriod) const;
    f64k getConvertTimebaseFrequency(const tPlan& plan, tStatus2& status);
    void verifyConvertClock(tPlan& plan, tStatus2& status);
    f64k verifyOwnConvertClock(tPlan& plan, const f64k& sampleRate, tStatus2& status);
    f64k verifyExternalConvertClock(tStatus2& status);
    u32 verifyDelay(const tPlan& plan, const f64k& frequency, tStatus2& status);
    u32 chooseConvertDivisor(const tPlan& plan, double frequency, u32 delayTicks, const f64k& sampleRate,
                             tStatus2& status);
    void checkConvertRate(const tPlan& plan, double convertRate, const f64k& sampleRate, tStatus2& status);
    void checkScanFits(tPlan& plan, double convertRate, const f64k& sampleRate, tStatus2& status);
    void reportConvertTimebaseConflict(i32 code, u32 line, tStatus2& status);

    // getAttribute asks this for each id. A board's restriction on what users may see belongs
    // here, not in the list of attributes.
    bool isHidden(i32 attributeID) const;
    const tAIDivisorCaps& getLimits() const;
    double getMasterFrequency() const;

    // The pointer is const: the strategy is made with the object and cannot be exchanged later.
    // commitSettings and getRuntimeID reach it through the interface.
    const std::unique_ptr<iTimingSettingsStrategy> settings = std::make_unique<tAITimingSettingsStrategy>();
    // Declared before the three triggers and so destroyed after them. They are handed this object
    // when they look up the attribute for their source channel.
    std::unique_ptr<tAnalogTriggerSubExpert> analogTrigger;
    // This trigger and the next two are told only at creation whether an analog trigger is
    // available, so they cannot be made before the capabilities are known.
    std::unique_ptr<tStartTriggerExpert> startTrigger;
    std::unique_ptr<tReferenceTriggerExpert> referenceTrigger;
    std::unique_ptr<tPauseTriggerExpert> pauseTrigger;

    // This and the other attributes below are registered with the collection in
    // initializeAnalogInput; declaring a member does not do that.
    tAttributeEnum<nQVBEVA100::tAcquisitionType> acquisitionType{nQVBEVA100::kAcquisitionType};
    tAttribute<u64> samplesPerChannel{nQVBEVA100::kSamplesPerChannel};
    tAttributeEnum<nQVBEVA100::tSampleTimingType> sampleTimingType{nQVBEVA100::kSampleTimingType};
    tAttribute<double> maximumSampleRate{nQVBEVA100::kMaximumSampleRate};
    tAttributeEnum<nQVBEVA100::tExportAction> sampleClockExportAction{nQVBEVA100::kSampleClockExportAction};
    // A plain member, as its class is the same on all boards; the export route below is a pointer
    // because the capabilities choose its class.
    tRouteExpert sampleCompleteRoute;
    std::unique_ptr<tOutputRouteExpert> sampleClockExportRoute;

    tAttribute<u32> convertDivisor{nQVBEVA100::kConvertDivisor};
    tAttribute<double> convertRate{nQVBEVA100::kConvertRate};
    tAttribute<double> maximumConvertRate{nQVBEVA100::kMaximumConvertRate};
    tAttributeEnum<nQVBEVA100::tConvertTimebase> convertTimebaseSource{nQVBEVA100::kConvertTimebaseSource};
    // Says in which unit the number in delay is given, so the two have to be read together.
    tAttributeEnum<nQVBEVA100::tDigitalWidthUnits> delayUnits{nQVBEVA100::kConvertDelayUnits};
    tAttribute<double> delay{nQVBEVA100::kConvertDelay}; // from the sample clock to the first conversion
    tRouteExpert convertTimebaseRoute;
    // A pointer because the constructor needs the route site, which is not known until
    // initialization. The convert timebase route above can be a plain member, since it is
    // initialized in a separate call.
    std::unique_ptr<tEdgeInvertibleInputRouteExpert> convertClockRoute;
    tOutputRouteExpert convertClockExportRoute;
    // Built on the ids of the accessory advance export and its polarity, so those are the
    // attributes that steer it.
    std::unique_ptr<tInvertibleOutputRouteExpert> holdCompleteExportRoute;

    // The timed loop
    tAttribute<u32> signalValue{nQVBEVA100::kSignalValue};
    // Registered on all boards, but getAttribute answers null for it where the capabilities ask
    // for that.
    tAttributeEnum<nQVBEVA100::tSignal> signalKind{nQVBEVA100::kSignalKind};
    tAttribute<double> timeoutSeconds{nQVBEVA100::kTimeoutSeconds};

    // For the device expert, which finds them by their ids
    tAttribute<u32> transferInterval{nQVBEVA100::kInputTransferInterval},
        initialSamples{nQVBEVA100::kInitialSamples}, lateIsWarning{nQVBEVA100::kLateIsWarning};
    // Hidden together with initialSamples and lateIsWarning, depending on the bus.
    // transferInterval stays visible on all boards.
    tAttributeEnum<nQVBEVA100::tWaitMode> waitMode{nQVBEVA100::kClockWaitMode};
    // For the framework
    tAttribute<i32> attribute10592{10592};
    // Has no symbolic id, so the number has to stay the same as the one by which it is looked up.
    tAttributeEnum<nQVBEVA100::tPolarity> attribute5768{5768};
};
}
