/*
 * Checks the settings of a task's start, reference and pause triggers and turns them into what the
 * timing needs: a start delay in whole ticks and a number of pretrigger samples. The constructors
 * hand a table of attribute ids to the base class, and the start and reference triggers then add
 * attributes of their own to the site's map. Each verify tests the trigger type, leaves the shared
 * settings to the base's verifyTrigger, and only then turns to what is special to its trigger. The
 * caller's status runs through all of it: a verify called with a negative code does no checking.
 */
#include "source/qvtarvx/taskTriggers.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;

namespace {
// Each error is reported with one of these paths and a number written out in the call, so moving
// code within this file changes neither.
constexpr tErrorSource kStartSource{"source/qvtarvx/tStartTriggerExpert"};
constexpr tErrorSource kReferenceSource{"source/qvtarvx/tReferenceTriggerExpert"};
constexpr tErrorSource kPauseSource{"source/qvtarvx/tPauseTriggerExpert"};

constexpr tTriggerIDs kStartIDs{.type = kStartTriggerType,
                                .exports = kStartTriggerExport,
                                .digitalSource = kStartTriggerDigitalSource,
                                .digitalPolarity = kStartTriggerDigitalEdge,
                                .source = kStartTriggerAnalogSource,
                                .slope = kStartTriggerSlope,
                                .level = kStartTriggerLevel,
                                .hysteresis = kStartTriggerHysteresis,
                                .coupling = kStartTriggerCoupling,
                                .windowSource = kStartTriggerWindowSource,
                                .windowCondition = kStartTriggerWindowCondition,
                                .windowTop = kStartTriggerWindowTop,
                                .windowBottom = kStartTriggerWindowBottom,
                                .windowCoupling = kStartTriggerWindowCoupling,
                                .terminal = kStartTriggerTerminal};
constexpr tTriggerIDs kReferenceIDs{.type = kReferenceTriggerType,
                                    .exports = kReferenceTriggerExport,
                                    .digitalSource = kReferenceTriggerDigitalSource,
                                    .digitalPolarity = kReferenceTriggerDigitalEdge,
                                    .source = kReferenceTriggerAnalogSource,
                                    .slope = kReferenceTriggerSlope,
                                    .level = kReferenceTriggerLevel,
                                    .hysteresis = kReferenceTriggerHysteresis,
                                    .coupling = kReferenceTriggerCoupling,
                                    .windowSource = kReferenceTriggerWindowSource,
                                    .windowCondition = kReferenceTriggerWindowCondition,
                                    .windowTop = kReferenceTriggerWindowTop,
                                    .windowBottom = kReferenceTriggerWindowBottom,
                                    .windowCoupling = kReferenceTriggerWindowCoupling,
                                    .terminal = kReferenceTriggerTerminal};
// The pause trigger follows a level, not an edge, so digitalPolarity holds the id of its digital
// level here. The other two tables put the id of a digital edge there.
constexpr tTriggerIDs kPauseIDs{.type = kPauseTriggerType,
                                .exports = kPauseTriggerExport,
                                .digitalSource = kPauseTriggerDigitalSource,
                                .digitalPolarity = kPauseTriggerDigitalLevel,
                                .source = kPauseTriggerAnalogSource,
                                .slope = kPauseTriggerSlope,
                                .level = kPauseTriggerLevel,
                                .hysteresis = kPauseTriggerHysteresis,
                                .coupling = kPauseTriggerCoupling,
                                .windowSource = kPauseTriggerWindowSource,
                                .windowCondition = kPauseTriggerWindowCondition,
                                .windowTop = kPauseTriggerWindowTop,
                                .windowBottom = kPauseTriggerWindowBottom,
                                .windowCoupling = kPauseTriggerWindowCoupling,
                                .terminal = kPauseTriggerTerminal};

// Is the type one that any trigger can have, with this kind of digital signal?
bool isKnownType(i32 type, i32 digitalType)
{
    // Only the digital type differs between triggers: a pause trigger passes kDigitalLevel, the
    // others kDigitalEdge. kNone counts as known, since a task may do without the trigger.
    return type == kAnalogEdge || type == kAnalogLevel || type == kAnalogWindow || type == digitalType ||
           type == kNone;
}
}

tStartTriggerExpert::tStartTriggerExpert(const tRouteSite& site, bool hasAnalogTrigger,
                                         const char16_t* terminal, tStatus2& status)
    : tEdgeTriggerExpert(site, kStartIDs, hasAnalogTrigger, terminal, status)
{
    // When the base could not be set up, the two delay attributes stay out of the map.
    if (status.code >= 0) addAttributes(*site.attributes, status, delay, delayUnits);
}

u32 tStartTriggerExpert::verify(const tTriggerRequest& request, const tDelayLimits& limits, tStatus2& status)
{
    if (status.code < 0) return limits.minimumTicks;
    // An unknown type does not end the method, unlike in the other two triggers: the caller still
    // gets a tick count from verifyDelay.
    if (!isKnownType(triggerType.getCoercedValue(status), kDigitalEdge))
        kStartSource.report(status, -50150, 151);
    verifyTrigger(request, u"Software", status);
    return verifyDelay(limits, status);
}

u32 tStartTriggerExpert::verifyDelay(const tDelayLimits& limits, tStatus2& status)
{
    if (status.code < 0) return limits.minimumTicks;
    // Setting either attribute counts as asking for a delay, even the units alone. The report
    // names the attribute that rules the delay out and then just those that the user did set.
    if (limits.excludingDelay && (delayUnits.isAttributeValueSet() || delay.isAttributeValueSet())) {
        tReport report;
        report.attribute(*limits.excludingDelay);
        if (delay.isAttributeValueSet()) report.attribute(delay);
        if (delayUnits.isAttributeValueSet()) report.attribute(delayUnits);
        kStartSource.report(status, -200436, 178, report);
        return limits.minimumTicks;
    }

    const i32 units = delayUnits.getCoercedValue(status);
    // With both rates left at 1, a delay in ticks passes through the formula below unchanged. For
    // seconds only the tick rate is filled in, for sample periods both are.
    double ticksPerSecond = 1.0, unitsPerSecond = 1.0;
    if (units == kWidthInSamplePeriods || units == kWidthInSeconds) {
        // Ticks need no rate, but a time or a number of sample periods cannot be converted without
        // the tick rate.
        if (!limits.tickRate.isKnown()) {
            kStartSource.report(status, -200149, units == kWidthInSamplePeriods ? 189 : 204);
            return limits.minimumTicks;
        }
        ticksPerSecond = limits.tickRate.get(status);
        if (units == kWidthInSamplePeriods) unitsPerSecond = limits.sampleRate.get(status);
    } else if (units != kWidthInTicks) {
        kStartSource.report(status, -50003, 220);
    }
    // Catches a failure to read the units or a rate, and unknown units, before the rates are used
    // in a division.
    if (status.code < 0) return limits.minimumTicks;

    // The inverse of the conversion to ticks below. It puts the limits in the error reports, and
    // the coerced delay, into the units the user chose.
    const auto toUnits = [&](double ticks) { return ticks * unitsPerSecond / ticksPerSecond; };
    // Starts from what the user asked for, not from the coerced value written at the end, so that
    // verifying again does not round a delay that was rounded before.
    const double wanted = delay.getUserDesiredValue();
    const tReport report = tReport().value(delay.id, wanted);
    // For example, 2 sample periods at 1 kHz with a tick rate of 100 MHz are 100e6 * 2 / 1000 =
    // 200000 ticks.
    double ticks = ticksPerSecond * wanted / unitsPerSecond;
    // The negation matters: NaN fails every comparison, so a plain less-than would let it past
    // both limits and on to the conversion to u32. This way it becomes the minimum.
    if (!(ticks >= limits.minimumTicks)) { // or it is no number
        kStartSource.report(status, -200333, 238,
                            tReport(report).item(kMinimumItem, toUnits(limits.minimumTicks)));
        ticks = limits.minimumTicks;
    } else if (ticks > limits.maximumTicks) {
        kStartSource.report(status, -200334, 249,
                            tReport(report).item(kMaximumItem, toUnits(limits.maximumTicks)));
        // After the report the method goes on with the nearest limit, so the value converted to
        // u32 below lies within the limits.
        ticks = limits.maximumTicks;
    }

    // A time rounds up to whole ticks, but not for the last digits of a computed one.
    constexpr double kNoise = 1e-8;
    // Cutting to a multiple of 1e-8 first keeps the ceiling from adding a tick for rounding noise:
    // 200.000000001 ticks become 200, while 200.3 become 201. The other units do not round up.
    const u32 wholeTicks = units == kWidthInSeconds ? ceilToU32(std::floor(ticks / kNoise) * kNoise)
                                                    : floorToU32WithTolerance(ticks);
    // The user reads back the delay that really results: 200 ticks at 100 MHz are 2e-6 s.
    delay.setCoercedValue(toUnits(wholeTicks), status);
    return wholeTicks;
}

f64k tStartTriggerExpert::getDelayRate(const f64k& sampleRate, tStatus2& status)
{
    if (status.code < 0) return {};
    // Uses the delay as asked, without the rounding to whole ticks and the limits that verifyDelay
    // applies.
    const double wanted = delay.getUserDesiredValue();
    const i32 units = delayUnits.getCoercedValue(status);
    if (units == kWidthInSeconds) return 1.0 / wanted;
    // A delay of 4 sample periods at 1 kHz gives 1000 / 4 = 250 Hz. Without a known sample rate
    // the answer is unknown, as it is for ticks.
    if (units == kWidthInSamplePeriods && sampleRate.isKnown()) return sampleRate.get(status) / wanted;
    return {};
}

tReferenceTriggerExpert::tReferenceTriggerExpert(const tRouteSite& site, bool hasAnalogTrigger,
                                                 const char16_t* terminal, tStatus2& status)
    : tEdgeTriggerExpert(site, kReferenceIDs, hasAnalogTrigger, terminal, status)
{
    if (status.code >= 0) site.attributes->add(pretriggerSamples, status);
}

u64 tReferenceTriggerExpert::verify(const tTriggerRequest& request,
                                    tAttributeEnum<tAcquisitionType>& acquisitionType, tStatus2& status)
{
    if (status.code < 0) return 0;
    const i32 type = triggerType.getCoercedValue(status);
    if (!isKnownType(type, kDigitalEdge)) {
        kReferenceSource.report(status, -50150, 116);
        // Stops before verifyTrigger, which therefore sees only known types here.
        return 0;
    }
    verifyTrigger(request, u"Software", status);
    // Without a trigger nothing comes before it: the pretrigger samples are ignored, and the
    // acquisition need not be finite.
    if (type == kNone) return 0;
    // This error does not change the answer, which is still the number of pretrigger samples.
    if (acquisitionType.getCoercedValue(status) != kFinite) {
        const tReport report = tReport().enumeration(triggerType.id, type).attribute(acquisitionType);
        kReferenceSource.report(status, -200358, 132, report);
    }
    return pretriggerSamples.getCoercedValue(status);
}

tPauseTriggerExpert::tPauseTriggerExpert(const tRouteSite& site, bool hasAnalogTrigger,
                                         const char16_t* terminal, tStatus2& status)
    : tLevelTriggerExpert(site, kPauseIDs, hasAnalogTrigger, terminal, status)
{
}

void tPauseTriggerExpert::verify(const tTriggerRequest& request, tStatus2& status)
{
    if (status.code < 0) return;
    // An edge type is refused here, because the pause trigger passes the level as its digital
    // type.
    if (!isKnownType(triggerType.getCoercedValue(status), kDigitalLevel))
        return kPauseSource.report(status, -50150, 112);
    verifyTrigger(request, u"High", status);
}
}
