// The sample clock: its rate, the timebases behind it, and the triggers and counts that belong to it.
//
// Convert and sample clock depend on each other. First a convert timing is sketched from what the user wants
// and the board can do; it bounds the sample rate. Then the sample clock is set, and the convert clock after
// it.
//
// Every step starts from the user's values, never from what the verification before made of them.
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "includes/qvhavr/tolerance.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/ai/tAIConversionLevelTimingExpert.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIConversionLevelTimingExpert"};
constexpr u32 kNoSignal = 0xFFFFFFFF;
constexpr double kSettling =
    2e-05; // seconds that converters of 16 and more bits take after a change of channel

struct tConvertTimebase {
    i32 source;
    const char16_t* terminal;
    double frequency; // 0: by the board
};
constexpr tConvertTimebase kConvertTimebases[] = {
    {kMasterTimebase, u"MasterTimebase", 0.0},   {kSampleClockTimebase, u"ai/SampleClockTimebase", 0.0},
    {k20MHzTimebase, u"20MHzTimebase", 2.0e7},   {k80MHzTimebase, u"80MHzTimebase", 8.0e7},
    {k100MHzTimebase, u"100MHzTimebase", 1.0e8},
};

double smallerOf(const f64k& bound, double value)
{
    return std::min(bound.valueOr(value), value);
}
}

tSampleRateEstimate tAIConversionLevelTimingExpert::estimateSampleRate(u32 channelCount, tStatus2& status)
{
    constexpr u32 kHasTimingModes = 7;
    tSampleRateEstimate estimate;
    if (!isReady(status)) return estimate;
    estimate.sampleTimingType = sampleTimingType.getCoercedValue(status);
    const u32* const frontEndKind = capabilities->ai->frontEndKind;
    if (!frontEndKind || *frontEndKind != kHasTimingModes) return estimate;

    startAnew(status, sampleRate, sampleDivisor);
    const tScanRequest request{.channelCount = channelCount};
    tScanTiming unused;
    tPlan plan{request, unused};
    plan.isSampleClocked = estimate.sampleTimingType != kOnDemand;
    if (!plan.isSampleClocked) reportSoftwareTimedConflict(status);
    plan.maximumConvertRate = getMasterFrequency() / capabilities->ai->timing->minimumConvertPeriod;
    estimate.maximumSampleRate = plan.maximumConvertRate / channelCount;
    estimate.sampleRate = getWantedSampleRate(plan, status);
    return estimate;
}

tScanTiming tAIConversionLevelTimingExpert::verifySampleTiming(const tScanRequest& request, tStatus2& status)
{
    tScanTiming result;
    if (!isReady(status)) return result;
    startAnew(status, sampleRate, sampleDivisor, convertRate, convertDivisor, convertTimebaseSource, delay,
              initialSamples);

    tPlan plan{request, result};
    setTimingMode(plan, status);
    limitRates(plan, status);
    verifyReferenceClock(status);
    if (capabilities->timebase->hasMasterTimebase) plan.masterFrequency = timebase->getNominalFrequency();
    verifyTimebaseExport(status);

    result.sampleRate = getWantedSampleRate(plan, status);
    selectConvertTimebase(plan, status);
    selectSampleTimebase(plan, status);
    if (plan.isSampleClocked) {
        const tAIDivisorCaps& limits = getLimits();
        const tSampleClock clock =
            verifySampleClock({limits.minimumSampleDivisor, limits.maximumSampleDivisor, u"ai/SampleClock",
                               floorToU32WithTolerance, true},
                              status);
        plan.externalSource = clock.externalSource;
        result.sampleRate = clock.rate;
    } else {
        routeTerminal(u"Software", u"ai/SampleClock", status);
    }
    verifyConvertClock(plan, status);
    checkSampleRate(plan, status);
    exportSampleClock(plan, status);
    verifyTriggers(plan, status);
    verifySampleCount(plan, status);

    double maximum = result.maximumSampleRate;
    if (plan.synchronousScanning == 0 && plan.sampleTimebaseFrequency.isKnown()) {
        const double frequency = plan.sampleTimebaseFrequency.get(status);
        const double reachable = std::min(maximum, frequency / getLimits().minimumSampleDivisor);
        maximum = frequency / ceilToU32WithTolerance(frequency / reachable);
    }
    maximumSampleRate.setCoercedValue(maximum, status);
    maximumConvertRate.setCoercedValue(plan.maximumConvertRate, status);
    result.transferInterval = transferInterval.getCoercedValue(status);
    return result;
}

void tAIConversionLevelTimingExpert::setTimingMode(tPlan& plan, tStatus2& status)
{
    tScanTiming& result = plan.result;
    result.sampleTimingType = sampleTimingType.getCoercedValue(status);
    plan.isSampleClocked = result.sampleTimingType != kOnDemand;
    const bool isSinglePoint = acquisitionType.getCoercedValue(status) == kHardwareTimedSinglePoint;
    if (!plan.isSampleClocked) reportSoftwareTimedConflict(status);
    result.isHardwareTimedSinglePoint = isSinglePoint && plan.isSampleClocked;

    result.signalValue = signalValue.getCoercedValue(status);
    const i32 kind = signalKind.getCoercedValue(status);
    if (result.signalValue != kNoSignal && kind == kSampleStart)
        result.signalKind = nQVUJP100::kScanStartLoop;
    if (result.signalValue != kNoSignal && kind == kSampleEnd) result.signalKind = nQVUJP100::kScanEndLoop;

    settings->setTimingMode({plan.isSampleClocked, plan.request.groupSize, result.signalValue,
                             result.signalKind, timeoutSeconds.getCoercedValue(status)},
                            status);
}

void tAIConversionLevelTimingExpert::reportSoftwareTimedConflict(tStatus2& status)
{
    if (acquisitionType.getCoercedValue(status) != kHardwareTimedSinglePoint) return;
    kSource.report(status, -200997, 2579,
                   tReport()
                       .enumConflict(sampleTimingType.id, kOnDemand)
                       .newLine()
                       .enumConflict(acquisitionType.id, kHardwareTimedSinglePoint));
}

// What the converter can do, and what accessories that hold or multiplex the signals leave of it.
void tAIConversionLevelTimingExpert::limitRates(tPlan& plan, tStatus2& status) const
{
    if (status.code < 0) return;
    const tAITimingCaps& caps = *capabilities->ai->timing;
    const tScanRequest& request = plan.request;
    const double frequency = getMasterFrequency(), count = request.channelCount;
    u32 ticks = request.channelCount > 1 ? caps.minimumMultiChannelConvertPeriod : caps.minimumConvertPeriod;
    if (!caps.converter->timingModes.empty()) {
        const auto* const mode = caps.converter->findADCTimingModeByCode(request.adcTimingMode, status.code);
        if (!mode) return;
        ticks = mode->ticks;
    }
    plan.maximumOneChannelRate = frequency / caps.converter->minimumSamplePeriod;
    plan.maximumConvertRate = frequency / ticks;
    plan.result.maximumSampleRate = frequency / (ticks * count);

    const double held = request.overhead + request.firstConvertDelay;
    if (request.channelCount <= 1 && held == 0.0) return;
    plan.synchronousScanning = request.synchronousScanning;
    if (plan.synchronousScanning == 0) return;
    if (request.firstConvertDelay != 0.0) plan.delay = request.firstConvertDelay;
    const double period = std::max(request.minimumConvertPeriod, 1.0 / plan.maximumConvertRate);
    plan.maximumConvertRate = 1.0 / period;
    plan.maximumScanRate = 1.0 / (count * period);
    const bool settles = caps.converter->resolutionBits >= 16 && request.channelCount > 1;
    if (settles && request.minimumConvertPeriod != 0.0)
        plan.result.maximumSampleRate = 1.0 / ((period + kSettling) * count);
    else if (held != 0.0)
        plan.result.maximumSampleRate = 1.0 / ((count - 1) * period + held);
    else
        plan.result.maximumSampleRate = 1.0 / (count * period);
}

f64k tAIConversionLevelTimingExpert::getWantedSampleRate(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return {};
    if (plan.isSampleClocked) {
        const bool isOwnClock = sampleClockRoute->isDefaultSource(status);
        if (isOwnClock && sampleDivisor.isAttributeValueSet()) {
            const f64k frequency = timebase->getSourceFrequency(status);
            if (frequency.isKnown()) return frequency.get(status) / sampleDivisor.getCoercedValue(status);
        } else if (isOwnClock || sampleRate.isAttributeValueSet()) {
            return sampleRate.getCoercedValue(status);
        }
    }
    return getRateFromConvertTiming(plan, status);
}

// The delay before the first conversion, as far as it is known without a timebase.
f64k tAIConversionLevelTimingExpert::getDelaySeconds(const f64k& otherwise, tStatus2& status)
{
    if (delay.isDefaultValueInEffect()) return otherwise;
    if (delayUnits.getCoercedValue(status) == kWidthInSeconds) return delay.getUserDesiredValue();
    return {};
}

double tAIConversionLevelTimingExpert::getRateFromConvertTiming(const tPlan& plan, tStatus2& status)
{
    const double period = 1.0 / plan.maximumConvertRate, count = plan.request.channelCount;
    const double wait =
        getDelaySeconds(plan.delay, status).valueOr(getLimits().minimumDelay / getMasterFrequency());
    return 1.0 / (count * period + (isDefinitelyGreater(wait, kTolerance, period) ? wait : 0.0));
}

double tAIConversionLevelTimingExpert::routeExternalConvertClock(tStatus2& status)
{
    const tTimebaseCaps& caps = *capabilities->timebase;
    const tWString terminal = caps.hasMasterTimebase ? tWString(u"MasterTimebase")
                                                     : tWString(std::u16string(caps.dividedNames.front()));
    convertTimebaseRoute.specifySingleRoute(terminal, u"ai/ConvertClockTimebase", kPlainSignal, status);
    return caps.frequency / caps.divisors.front();
}

i32 tAIConversionLevelTimingExpert::routeConvertTimebase(tDivisors divisors, tStatus2& status)
{
    const tTimebaseCaps& caps = *capabilities->timebase;
    if (convertTimebaseSource.isDefaultValueInEffect()) {
        i32 source = divisors.front() == 1 ? kMasterTimebase : kSampleClockTimebase;
        for (const tConvertTimebase& row : kConvertTimebases)
            if (source == kMasterTimebase && !caps.hasMasterTimebase &&
                isNearlyEqual(row.frequency, kTolerance, caps.frequency))
                source = row.source;
        convertTimebaseSource.setCoercedValue(source, status);
    }
    const i32 source = convertTimebaseSource.getCoercedValue(status);
    for (const tConvertTimebase& row : kConvertTimebases)
        if (row.source == source)
            convertTimebaseRoute.specifySingleRoute(row.terminal, u"ai/ConvertClockTimebase", kPlainSignal,
                                                    status);
    return source;
}

void tAIConversionLevelTimingExpert::selectConvertTimebase(tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    const tAIDivisorCaps& limits = getLimits();
    const auto bound = [&](double delayRate, const f64k& rate) {
        const f64k period = rate.isKnown() ? f64k(1.0 / rate.get(status)) : f64k();
        const double scan = getScanDuration(plan.request.channelCount, 1.0 / delayRate, period);
        plan.maximumScanRate = smallerOf(plan.maximumScanRate, 1.0 / scan);
    };
    if (!convertClockRoute->isDefaultSource(status))
        return bound(routeExternalConvertClock(status) / limits.minimumDelay, {});

    plan.delay = getDelaySeconds(plan.delay, status);
    const f64k delayRate = plan.delay.isKnown() ? f64k(1.0 / plan.delay.get(status)) : f64k();
    f64k rate;
    if (convertDivisor.isDefaultValueInEffect())
        rate = convertRate.isDefaultValueInEffect()
                   ? chooseConvertRate(plan, plan.result.sampleRate, plan.delay,
                                       plan.result.isHardwareTimedSinglePoint)
                   : f64k(convertRate.getUserDesiredValue());
    tDivisors divisors;
    findTimebaseDivisorRange(rate, limits.minimumConvertDivisor, limits.maximumConvertDivisor, divisors,
                             status);
    findTimebaseDivisorRange(delayRate, limits.minimumDelay, limits.maximumDelay, divisors, status);
    if (status.code < 0 || divisors.empty()) return;

    if (routeConvertTimebase(divisors, status) == kSampleClockTimebase) plan.timebaseDivisors = divisors;

    const double frequency = capabilities->timebase->frequency / divisors.front();
    if (convertDivisor.isAttributeValueSet())
        rate = frequency / convertDivisor.getCoercedValue(status);
    else if (convertRate.isDefaultValueInEffect())
        rate = {};
    double firstRate = delayRate.valueOr(frequency / limits.minimumDelay);
    if (!delayRate.isKnown() && delay.isAttributeValueSet())
        firstRate = frequency / delay.getUserDesiredValue(); // in ticks
    bound(firstRate, rate);
    if (rate.isKnown() && plan.request.channelCount > 1)
        plan.evenScanRate = rate.get(status) / plan.request.channelCount;
}

void tAIConversionLevelTimingExpert::selectSampleTimebase(tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    f64k rate;
    if (sampleDivisor.isDefaultValueInEffect()) {
        if (sampleRate.isDefaultValueInEffect()) { // no wish: it gives way to a slow convert clock
            const double possible = smallerOf(plan.maximumScanRate, sampleRate.getCoercedValue(status));
            sampleRate.setCoercedValue(smallerOf(plan.evenScanRate, possible), status);
        }
        rate = sampleRate.getCoercedValue(status);
    }
    const tAIDivisorCaps& limits = getLimits();
    const f64k delayRate = startTrigger->getDelayRate(rate, status);
    findTimebaseDivisorRange(rate, limits.minimumSampleDivisor, limits.maximumSampleDivisor,
                             plan.timebaseDivisors, status);
    const u32 divisor = findTimebaseDivisorRange(delayRate, limits.minimumStartDivisor,
                                                 limits.maximumStartDivisor, plan.timebaseDivisors, status);
    const bool servesConvertClock = convertTimebaseSource.getCoercedValue(status) == kSampleClockTimebase;
    plan.sampleTimebaseFrequency =
        verifyTimebase({divisor, u"ai/SampleClockTimebase"}, servesConvertClock, status);
}

void tAIConversionLevelTimingExpert::checkSampleRate(tPlan& plan, tStatus2& status)
{
    if (status.code < 0 || !plan.isSampleClocked) return;
    if (plan.result.sampleRate.isKnown()) {
        const double rate = plan.result.sampleRate.get(status);
        const double bound = plan.maximumScanRate.valueOr(0.0);
        if (plan.maximumScanRate.isKnown() && !isDefinitelyGreater(rate, kTolerance, bound)) {
            if (isDefinitelyGreater(rate, kTolerance, plan.result.maximumSampleRate))
                kSource.report(status, 200011, 2182);
        } else if (plan.synchronousScanning != 0) {
            const double wanted = sampleRate.getUserDesiredValue();
            kSource.report(status, -200332, 2175,
                           tReport().value(sampleRate.id, wanted).item(kMaximumItem, bound));
        } else {
            kSource.report(status, 200012, 2178);
        }
    }
    settings->setSampleClockDivisor(sampleDivisor.getCoercedValue(status), status);
}

void tAIConversionLevelTimingExpert::exportSampleClock(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    sampleCompleteRoute.specifySingleRoute(u"ai/SampleEnd", u"ai/SampleStop", kPlainSignal, status);
    const i32 action = sampleClockExportAction.getCoercedValue(status);
    if (action != kExportLevel && action != kExportPulse) return;
    const tWString* const source =
        plan.externalSource ? &plan.externalSource->getCoercedValue(status) : nullptr;
    const char16_t* const signal = action == kExportLevel ? u"ai/ScanInProgress" : u"ai/SampleStart";
    sampleClockExportRoute->specifyOutputRoute(signal, kPlainSignal, status, source);
}

void tAIConversionLevelTimingExpert::verifyTriggers(tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    const tAIDivisorCaps& limits = getLimits();
    const tTriggerRequest request{sampleTimingType, *analogTrigger, plan.request.triggerSource};
    analogTrigger->reset();
    plan.startDelay =
        startTrigger->verify(request,
                             {plan.result.sampleRate.valueOr(0.0), plan.sampleTimebaseFrequency,
                              plan.externalSource, limits.minimumStartDivisor, limits.maximumStartDivisor},
                             status);
    plan.result.pretriggerSamples = referenceTrigger->verify(request, acquisitionType, status);
    pauseTrigger->verify(request, status);
    analogTrigger->verify(status);
}

void tAIConversionLevelTimingExpert::verifySampleCount(tPlan& plan, tStatus2& status)
{
    tScanTiming& result = plan.result;
    result.isFinite = acquisitionType.getCoercedValue(status) == kFinite;
    result.samplesPerChannel = samplesPerChannel.getCoercedValue(status);
    checkSampleCount(plan, status);
    if (status.code < 0 || !plan.isSampleClocked) return;

    settings->setAcquisition({result.isFinite, plan.startDelay,
                              result.samplesPerChannel - result.pretriggerSamples, result.pretriggerSamples},
                             status);
    const bool hasReference = referenceTrigger->triggerType.getCoercedValue(status) != kNone;
    result.referenceTriggerCode = hasReference ? kOneReferenceTrigger : kNoReferenceTrigger;
}

void tAIConversionLevelTimingExpert::checkSampleCount(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    const tScanTiming& timing = plan.result;
    if (timing.isFinite) {
        const tAIDivisorCaps& limits = getLimits();
        const tAITimingCaps& caps = *capabilities->ai->timing;
        u64 maximum = u64{limits.maximumSamples} + limits.extraSamples;
        if (!caps.frontEnd->hasScanList) maximum -= caps.converter->extraSamples;
        if (timing.samplesPerChannel < limits.minimumSamples || timing.samplesPerChannel > maximum)
            return kSource.report(status, -200077, 2304,
                                  tReport().outside(samplesPerChannel.id,
                                                    samplesPerChannel.getUserDesiredValue(),
                                                    u64{limits.minimumSamples}, maximum));
    }
    if (!plan.isSampleClocked) return;
    if (timing.isHardwareTimedSinglePoint && !capabilities->ai->hasHardwareTimedSinglePoint)
        return reportConflict(kSource, status, -200821, 2322, acquisitionType);
    if (timing.isFinite) checkSamplesAroundTrigger(timing, status);
}

void tAIConversionLevelTimingExpert::checkSamplesAroundTrigger(const tScanTiming& timing, tStatus2& status)
{
    const tAIDivisorCaps& limits = getLimits();
    const u64 count = timing.samplesPerChannel, before = timing.pretriggerSamples;
    tReport report;
    if (before + limits.minimumSamples > count)
        return kSource.report(status, -200213, 2335,
                              report.value(kPretriggerSamples, before)
                                  .value(samplesPerChannel.id, count)
                                  .item(kMinimumSamplesItem, limits.minimumSamples));
    if (count - before <= limits.maximumSamples) return;
    if (before != 0)
        return kSource.report(status, -200575, 2350,
                              report.value(kPretriggerSamples, before)
                                  .item(kMaximumAfterTriggerItem, limits.maximumSamples)
                                  .value(samplesPerChannel.id, count)
                                  .item(kMaximumSamplesItem, limits.maximumSamples + before));
    kSource.report(
        status, -200306, 2357,
        report.value(samplesPerChannel.id, count).item(kMaximumSamplesItem, limits.maximumSamples));
}
}
