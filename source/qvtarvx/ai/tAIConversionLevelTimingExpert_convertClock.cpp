// The convert clock: how fast the conversions of a scan follow each other, and how long the first one waits.
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "includes/qvhavr/tolerance.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/ai/tAIConversionLevelTimingExpert.h"
#include "source/qvtarvx/tReport.h"

#include <limits>

namespace nQVUJX100 {
using namespace nQVBEVA100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIConversionLevelTimingExpert"};
constexpr double kNanoseconds10 = 1e-8;
constexpr double kNoFrequency = std::numeric_limits<double>::quiet_NaN();

// Scanning with accessories: what multiplexes, and what samples all channels at once.
constexpr u32 kMultiplexing = 1, kSimultaneous = 3;
}

// From the edge of the sample clock to the end of the last conversion.
double tAIConversionLevelTimingExpert::getScanDuration(u32 channelCount, double wait,
                                                       const f64k& convertPeriod) const
{
    const double settling = capabilities->ai->timing->converter->settlingTicks / getMasterFrequency();
    return convertPeriod.valueOr(settling) * (channelCount - 1) + settling + wait;
}

// The convert rate of a task whose user leaves it to the board: slow enough for the signals to settle, fast
// enough for the scan to end before the next one.
f64k tAIConversionLevelTimingExpert::chooseConvertRate(const tPlan& plan, const f64k& scanRate, f64k wait,
                                                       bool isHalved) const
{
    const tAITimingCaps& caps = *capabilities->ai->timing;
    const u32 count = plan.request.channelCount;
    const bool isPrecise = caps.converter->resolutionBits >= 16;
    const double shortest = 1.0 / plan.maximumConvertRate;
    if (plan.synchronousScanning == kSimultaneous) {
        if (count <= 1) return {};
        const double settling = isPrecise ? 2e-05 : 1e-05;
        const double rate = 1.0 / (shortest + (plan.request.minimumConvertPeriod == 0.0 ? 0.0 : settling));
        return scanRate.isKnown() ? std::max(rate, scanRate.valueOr(0.0) * count) : rate;
    }

    const bool settlesLonger = isPrecise && plan.synchronousScanning == kMultiplexing && count > 1;
    const double comfortable = shortest + (settlesLonger ? 2e-05 : 1e-05);
    const bool isCapped =
        plan.request.isConvertRateCapped && count > 1 && caps.frontEnd->filteredConversionRate;
    const double capPeriod = isCapped ? 1.0 / *caps.frontEnd->filteredConversionRate : 0.0;
    if (!scanRate.isKnown()) return 1.0 / std::max(comfortable, capPeriod);

    const double scanPeriod = 1.0 / scanRate.valueOr(0.0);
    const double spacing = scanPeriod / count * (isHalved ? 0.5 : 1.0);
    if (capabilities->ai->divisors->fixedSpacing) return 1.0 / spacing;
    double period = std::min(spacing, isCapped ? capPeriod : comfortable);
    const double master = getMasterFrequency();
    const double first =
        wait.valueOr(getLimits().minimumDelay / master) + caps.converter->settlingTicks / master;
    if (isDefinitelyGreater(first + (count - 1) * period, 1e-12, scanPeriod))
        period = (scanPeriod - first) / (count - 1) * (isHalved ? 0.5 : 1.0);
    period = std::max(period, getLimits().minimumConvertDivisor / master);
    if (plan.synchronousScanning != 0) period = std::max(period, shortest);
    return 1.0 / period;
}

f64k tAIConversionLevelTimingExpert::getConvertTimebaseFrequency(const tPlan& plan, tStatus2& status)
{
    switch (convertTimebaseSource.getCoercedValue(status)) {
    case kMasterTimebase: return plan.masterFrequency;
    case k20MHzTimebase: return 2.0e7;
    case k80MHzTimebase: return 8.0e7;
    case k100MHzTimebase: return 1.0e8;
    default: return plan.sampleTimebaseFrequency;
    }
}

void tAIConversionLevelTimingExpert::reportConvertTimebaseConflict(i32 code, u32 line, tStatus2& status)
{
    const bool isMaster = convertTimebaseSource.getCoercedValue(status) == kMasterTimebase;
    tConflictReport report;
    report.attribute(convertTimebaseSource).value(isMaster ? 5269 : kTimebaseRate, kNoFrequency);
    if (code == -200149) report.attribute(delayUnits);
    kSource.report(status, code, line, report);
}

void tAIConversionLevelTimingExpert::verifyConvertClock(tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    const f64k scanRate = plan.isSampleClocked ? plan.result.sampleRate : f64k();
    const bool isOwnClock = convertClockRoute->isDefaultSource(status);
    const f64k rate =
        isOwnClock ? verifyOwnConvertClock(plan, scanRate, status) : verifyExternalConvertClock(status);
    if (status.code == -200149 || status.code == -200132)
        return; // without a timebase there is no clock to route

    plan.result.convertRate = rate;
    if (rate.isKnown()) {
        checkConvertRate(plan, rate.get(status), scanRate, status);
        convertRate.setCoercedValue(rate.get(status), status);
        if (plan.synchronousScanning != 0 &&
            (convertDivisor.isAttributeValueSet() || convertRate.isAttributeValueSet()))
            plan.maximumScanRate = rate.get(status) / plan.request.channelCount;
        if (scanRate.isKnown()) checkScanFits(plan, rate.get(status), scanRate, status);
    }
    convertClockRoute->specifyInputRouteWithEdge(u"ai/ConvertClock", status);
    convertClockExportRoute.specifyOutputRoute(u"ai/ConvertClock", kPlainSignal, status);
    holdCompleteExportRoute->specifyOutputRouteWithPolarity(u"ai/HoldCompleteEvent", status);
}

f64k tAIConversionLevelTimingExpert::verifyOwnConvertClock(tPlan& plan, const f64k& scanRate,
                                                           tStatus2& status)
{
    const f64k frequency = getConvertTimebaseFrequency(plan, status);
    const u32 delayTicks = verifyDelay(plan, frequency, status);
    if (status.code < 0 && !frequency.isKnown()) return {};

    u32 divisor = convertDivisor.getCoercedValue(status);
    if (convertDivisor.isDefaultValueInEffect()) {
        if (!frequency.isKnown()) {
            reportConvertTimebaseConflict(-200132, 1778, status);
            return {};
        }
        divisor = chooseConvertDivisor(plan, frequency.valueOr(0.0), delayTicks, scanRate, status);
        convertDivisor.setCoercedValue(divisor, status);
    }
    f64k rate;
    if (frequency.isKnown()) {
        rate = frequency.valueOr(0.0) / divisor;
        plan.result.convertDelay = delayTicks / frequency.valueOr(0.0);
    }
    if (status.code < 0) return rate;

    settings->setConvertTiming(divisor, delayTicks, status);
    u32 period = 0;
    if (plan.request.channelCount > 1 && plan.result.signalKind == nQVUJP100::kScanEndLoop) {
        if (rate.isKnown())
            period = floorToU32(1.0e6 / rate.valueOr(0.0));
        else
            reportConvertTimebaseConflict(-201096, 1908, status);
    }
    settings->setConvertPeriodMicroseconds(period, status);
    return rate;
}

f64k tAIConversionLevelTimingExpert::verifyExternalConvertClock(tStatus2& status)
{
    settings->setConvertPeriodMicroseconds(0, status);
    if (delay.isAttributeValueSet() || delayUnits.isAttributeValueSet()) {
        tReport report;
        report.attribute(convertClockRoute->sourceAttribute);
        if (delay.isAttributeValueSet()) report.attribute(delay);
        if (delayUnits.isAttributeValueSet()) report.attribute(delayUnits);
        kSource.report(status, -200435, 1949, report);
    }
    return convertRate.isAttributeValueSet() ? f64k(convertRate.getUserDesiredValue()) : f64k();
}

// Answers the delay of the first conversion in ticks of the convert timebase. Out of range, it is the nearest
// that the board can do.
u32 tAIConversionLevelTimingExpert::verifyDelay(const tPlan& plan, const f64k& frequency, tStatus2& status)
{
    const tAIDivisorCaps& limits = getLimits();
    const bool isInSeconds = delayUnits.getCoercedValue(status) == kWidthInSeconds;
    const double ticksPerSecond = frequency.valueOr(kNoFrequency);
    if (isInSeconds && !frequency.isKnown()) {
        reportConvertTimebaseConflict(-200149, 1670, status);
        return limits.minimumDelay;
    }

    double wanted = delay.getUserDesiredValue();
    if (delay.isDefaultValueInEffect()) {
        if (plan.delay.isKnown())
            wanted = plan.delay.valueOr(0.0) * (isInSeconds ? 1.0 : ticksPerSecond);
        else if (isInSeconds)
            wanted /= ticksPerSecond; // the default counts ticks
    }
    double ticks = std::floor(wanted + kWholeNumberTolerance);
    if (isInSeconds) {
        const double seconds = std::floor(wanted / kNanoseconds10) * kNanoseconds10;
        ticks = std::ceil(seconds * ticksPerSecond - kNanoseconds10);
    }

    const auto refuse = [&](i32 code, u32 line, u32 item, u32 bound) {
        if (!delay.isAttributeValueSet()) return;
        tReport report;
        report.value(delay.id, wanted);
        if (isInSeconds)
            report.item(item, bound / ticksPerSecond);
        else
            report.item(item, bound);
        kSource.report(status, code, line, report);
    };
    if (!(ticks >= limits.minimumDelay)) { // or nobody knows the timebase
        refuse(-200336, 1710, kMinimumItem, limits.minimumDelay);
        ticks = limits.minimumDelay;
    } else if (ticks > limits.maximumDelay) {
        refuse(-200337, 1737, kMaximumItem, limits.maximumDelay);
        ticks = limits.maximumDelay;
    }
    delay.setCoercedValue(isInSeconds ? ticks / ticksPerSecond : ticks, status);
    return saturated<u32>(ticks);
}

u32 tAIConversionLevelTimingExpert::chooseConvertDivisor(const tPlan& plan, double frequency, u32 delayTicks,
                                                         const f64k& scanRate, tStatus2& status)
{
    const tAIDivisorCaps& limits = getLimits();
    if (convertRate.isAttributeValueSet()) {
        const double wanted = convertRate.getUserDesiredValue(), ratio = frequency / wanted;
        const u32 divisor = floorToU32WithTolerance(ratio);
        if (divisor < limits.minimumConvertDivisor) {
            const double fastest = frequency / limits.minimumConvertDivisor;
            kSource.report(status, -200335, 1856,
                           tReport().value(convertRate.id, wanted).item(kMaximumItem, fastest));
            return limits.minimumConvertDivisor;
        }
        if (ratio > limits.maximumConvertDivisor) {
            kSource.report(status, 200018, 1863);
            return limits.maximumConvertDivisor;
        }
        return divisor;
    }

    const double wait = delayTicks / frequency;
    const double shortestScan = wait + plan.request.channelCount / plan.maximumConvertRate;
    const bool isSinglePoint = plan.result.isHardwareTimedSinglePoint;
    const bool isHalved =
        isSinglePoint &&
        (!scanRate.isKnown() || isDefinitelyGreater(shortestScan, kTolerance, 1.0 / scanRate.valueOr(0.0)));
    double rate = chooseConvertRate(plan, scanRate, wait, isHalved).valueOr(plan.maximumConvertRate);
    if (isHalved || !scanRate.isKnown()) rate = std::min(rate, plan.maximumConvertRate);
    return std::clamp(floorToU32WithTolerance(frequency / rate), limits.minimumConvertDivisor,
                      limits.maximumConvertDivisor);
}

// Warns of conversions that are faster than the converter follows with full accuracy.
void tAIConversionLevelTimingExpert::checkConvertRate(const tPlan& plan, double rate, const f64k& scanRate,
                                                      tStatus2& status)
{
    const tAITimingCaps& caps = *capabilities->ai->timing;
    const u32 count = plan.request.channelCount;
    const double left =
        scanRate.isKnown() ? 1.0 / scanRate.valueOr(0.0) - (count - 1) / rate : 1.0 / plan.maximumConvertRate;
    if (caps.converter->minimumSamplePeriod != caps.converter->maximumSamplePeriod) {
        if (isDefinitelyGreater(rate, kTolerance, plan.maximumOneChannelRate))
            kSource.report(status, 200012, 1980);
        else if (isDefinitelyLess(left, kTolerance, 1.0 / plan.maximumOneChannelRate))
            kSource.report(status, 200012, 1983);
        else if (isDefinitelyGreater(rate, kTolerance, plan.maximumConvertRate))
            kSource.report(status, 200011, 1986);
        else if (isDefinitelyLess(left, kTolerance, 1.0 / plan.maximumConvertRate))
            kSource.report(status, 200011, 1989);
    }
    const double* const cap = caps.frontEnd->filteredConversionRate;
    if (!cap) return;
    if (caps.frontEnd->filters.size() != 1) return kSource.report(status, -50150, 2001);
    if (plan.request.isConvertRateCapped && count > 1 && isDefinitelyGreater(rate, kTolerance, *cap))
        kSource.report(status, 200038, 2009);
}

void tAIConversionLevelTimingExpert::checkScanFits(tPlan& plan, double rate, const f64k& scanRate,
                                                   tStatus2& status)
{
    const u32 count = plan.request.channelCount;
    const double wanted = scanRate.valueOr(0.0);
    double fastest = 1.0 / getScanDuration(count, plan.result.convertDelay.valueOr(0.0), 1.0 / rate);
    if (plan.sampleTimebaseFrequency.isKnown()) {
        const double frequency = plan.sampleTimebaseFrequency.valueOr(0.0);
        fastest = frequency / std::ceil(frequency / fastest - kWholeNumberTolerance);
    }
    fastest = std::floor(fastest / 1e-9) * 1e-9;
    if (plan.synchronousScanning != 0 &&
        (!plan.maximumScanRate.isKnown() ||
         approxLessOrEqual(plan.maximumScanRate.valueOr(0.0), kTolerance, fastest)))
        return;

    const tAIDivisorCaps& limits = getLimits();
    tReport report;
    report.item(kChannelCountItem, count);
    if (limits.minimumDelay == limits.maximumDelay && limits.maximumStartDivisor == 0 &&
        wanted > plan.result.maximumSampleRate)
        return kSource.report(
            status, -200081, 2092,
            report.item(kRateItem, wanted).item(kMaximumRateItem, plan.result.maximumSampleRate));
    if (!isDefinitelyLess(fastest, kTolerance, wanted)) return;
    kSource.report(status, -200081, 2120,
                   report.item(kRateItem, sampleRate.getUserDesiredValue())
                       .item(kMaximumRateItem, fastest)
                       .enumeration(delayUnits.id, delayUnits.getUserDesiredValue())
                       .value(delay.id, delay.getUserDesiredValue())
                       .header(208)
                       .item(kMaximumRateItem, plan.maximumOneChannelRate / count)
                       .header(209)
                       .item(kMaximumRateItem, plan.result.maximumSampleRate));
}
}
