// What a board publishes about its analog inputs.
#include "source/qvtarvr/tAttributeRequest.h"
#include "source/qvtarvrlp/rangeComparisons.h"
#include "source/qvtarvrlp/tAIFrontEndIntervalConstraintAlgorithm.h"

#include <set>

namespace nQVUJR100 {
using namespace nQVBEVA100;

using tRequest = tAttributeRequest;
using tRanges = std::vector<const tScaledRange*>;

// ------------------------------------------------------------------------------------------------- ranges

static const tAIFrontEndCaps* frontEndOf(const tRequest& request)
{
    // Null when the board has no timing record or that record has no front end, so callers test
    // the result.
    return request.record.ai->timing ? request.record.ai->timing->frontEnd : nullptr;
}

// Ranges are told apart by how much of them this interval fills, that is, by their widths.
static constexpr double kTinyInterval = 1e-15;

// The current range that a voltage range becomes on the board's resistor, when it is one of the usual ones.
static const tScaledRange* currentRangeOf(const tScaledRange& voltage, const tAICurrentCaps& current)
{
    // Static storage keeps the returned pointer valid after the return. Each end is a number, a
    // power of ten and a unit: 25 with -3 is 0.025 A.
    static constexpr tScaledRange kUsual[] = {{{-1, 0, kAmperes}, {1, 0, kAmperes}},
                                              {{-25, -3, kAmperes}, {25, -3, kAmperes}},
                                              {{-20, -3, kAmperes}, {20, -3, kAmperes}}};
    // Ohm's law on both ends: -10 V to 10 V across 10 ohms gives -1 A to 1 A, the first entry. The
    // match below is exact, with no tolerance, and the caller has already ruled out 0 ohms.
    const double low = scaleByPowerOfTenExponent(voltage.low) / current.ohms;
    const double high = scaleByPowerOfTenExponent(voltage.high) / current.ohms;
    for (const tScaledRange& usual : kUsual)
        if (low == scaleByPowerOfTenExponent(usual.low) && high == scaleByPowerOfTenExponent(usual.high))
            return &usual;
    return nullptr;
}

// The ranges that any channel may use for a usage type, in a unit: those from zero first, then the others,
// each from the narrowest to the widest.
static tRanges findRanges(const tRequest& request, const tAIFrontEndCaps& frontEnd, u32 unit, u32 usageType)
{
    // The set merges what several channels offer: a range that its order ranks equal to one
    // already there is not added again.
    std::set<const tScaledRange*, tRangeOrderNegativeFirst> offered(
        tRangeOrderNegativeFirst{{0.0, kTinyInterval, unit}});
    for (const tAIChannelCaps& channel : request.record.terminals->aiChannels) {
        tAIFrontEndIntervalConstraintAlgorithm algorithm(frontEnd.intervals);
        algorithm.setChannel(channel);
        algorithm.usageType = usageType;
        const tRanges& candidates = algorithm.evaluate(request.status);
        // A failure ends the search but not the method: ranges from earlier channels are still
        // converted, sorted and returned, while the error stays in the status.
        if (request.status.code < 0) break;
        offered.insert(candidates.begin(), candidates.end());
    }

    // The test for 0 ohms protects the division in currentRangeOf.
    const bool convertsVolts = unit == kAmperes && request.record.chipFamily == kDravikChips &&
                               frontEnd.current && frontEnd.current->ohms != 0.0;
    tRanges ranges;
    for (const tScaledRange* range : offered) {
        // Only the loop's own pointer changes, not the set. A voltage range without a usual
        // current range becomes null, and the next test drops it along with ranges in other units.
        if (convertsVolts && range->low.unit == kVolts) range = currentRangeOf(*range, *frontEnd.current);
        if (range && range->low.unit == unit) ranges.push_back(range);
    }
    // Coverage falls as width grows: the tiny interval fills 1e-16 of 0 to 10 V but only 5e-17 of
    // -10 V to 10 V. The reversal below puts the narrow ranges ahead, so the two calls belong
    // together.
    sortRangesByCoverage(ranges, 0.0, kTinyInterval, unit);
    std::ranges::reverse(ranges);
    return ranges;
}

// Plain numbers with the power of ten already applied, so they compare directly with scaled range
// ends.
struct tLimits {
    double low, high;
};

static tLimits limitsOf(const tAIFrontEndCaps& frontEnd, u32 unit)
{
    if (unit == kVolts) return {frontEnd.low, frontEnd.high};
    if (unit == kAmperes && frontEnd.current) return {frontEnd.current->low, frontEnd.current->high};
    if (unit == kOhms && frontEnd.resistance) return {frontEnd.resistance->low, frontEnd.resistance->high};
    // Bridge ratios, and units whose part of the front end is absent, get the whole span of a
    // double, so the clamp in publishRanges changes nothing for them.
    return {std::numeric_limits<double>::lowest(), std::numeric_limits<double>::max()};
}

// Publishes low, high, low, high and so on.
template <u32 unit, u32 usageType> static bool publishRanges(tRequest& request)
{
    // False leaves the attribute unhandled. Past this point the answer is true, even when the list
    // is empty.
    if (!anySupports(request.record.terminals->aiChannels, usageType)) return false;
    const tAIFrontEndCaps* frontEnd = frontEndOf(request);
    std::vector<double> bounds;
    // findRanges dereferences the front end and hands its intervals on, so both are checked first.
    // Otherwise an error is reported and an empty list published.
    if (frontEnd && frontEnd->intervals && !frontEnd->intervals->codes.empty()) {
        const tLimits limits = limitsOf(*frontEnd, unit);
        for (const tScaledRange* range : findRanges(request, *frontEnd, unit, usageType)) {
            // With limits of -10 and 10, a range of -10.5 to 10.5 is published as -10, 10.
            // Clamping comes after sorting, so it does not affect the order.
            bounds.push_back(std::clamp(scaleByPowerOfTenExponent(range->low), limits.low, limits.high));
            bounds.push_back(std::clamp(scaleByPowerOfTenExponent(range->high), limits.low, limits.high));
        }
    } else {
        kReflectorSource.report(request.status, -50002, 1484);
    }
    return request.publish(std::move(bounds));
}

// An unknown name is reported as not reflected and gives null, after which the callers still
// publish an empty list.
static const tAIChannelCaps* findChannel(tRequest& request)
{
    const tAIChannelCaps* channel =
        request.record.terminals->findInAnyList(request.channelName.str(), request.status.code);
    if (!channel) request.notReflected(1907);
    return channel;
}

// One end of each range that the named channel may use.
template <tScaledValue tScaledRange::*end> static bool publishChannelRanges(tRequest& request)
{
    std::vector<double> ends;
    const tAIChannelCaps* channel = findChannel(request);
    const tAIFrontEndCaps* frontEnd = frontEndOf(request);
    if (channel && frontEnd) {
        tAIFrontEndIntervalConstraintAlgorithm algorithm(frontEnd->intervals);
        algorithm.setChannel(*channel);
        // With external channels the configuration follows the positive input: 0 means
        // differential, any other number referenced single-ended. Otherwise the algorithm keeps
        // its own setting.
        if (request.record.hasExternalChannels)
            algorithm.terminalConfiguration =
                channel->positiveInput == 0 ? kDifferential : kReferencedSingleEnded;
        // The ends go out in the algorithm's order, unsorted and unclamped. Upper and lower ends
        // are separate attributes answered by these same steps, so entry n of one belongs with
        // entry n of the other.
        for (const tScaledRange* range : algorithm.evaluate(request.status))
            ends.push_back(scaleByPowerOfTenExponent(range->*end));
    }
    return request.publish(std::move(ends));
}

// -------------------------------------------------------------------------------------------------- rates

static double alternateRate(const tRequest& request, u32 divisor)
{
    // A 20 MHz timebase with prescaler 4 and divisor 100 gives 20e6 / 400 = 50 kHz. The cast makes
    // the product a double, so it cannot wrap round as an integer.
    return request.timebaseRate(1) /
           (static_cast<double>(request.record.ai->divisors->alternate->prescaler) * divisor);
}

// Publishes the rate that a convert period gives. Without a timebase or a period there is nothing to publish.
static bool publishMaximumRate(tRequest& request, u32 tAITimingCaps::*period)
{
    const tAICaps& ai = *request.record.ai;
    // True without publishing: the attribute counts as handled and a value stored earlier stays.
    // The row for attribute 9021 relies on this.
    if (!request.record.timebase) return true;
    // Alternate divisors take precedence over the convert period. The first is used here and the
    // last in publishMinimumRate, so the list has to run from smallest to largest.
    if (ai.divisors && ai.divisors->alternate)
        return request.publish(alternateRate(request, ai.divisors->alternate->divisors.front()));
    // A period of 0 counts as none, which also avoids dividing by 0. At 20 MHz, a period of 80
    // gives 250 kHz.
    if (ai.timing && ai.timing->*period) return request.publish(request.timebaseRate(ai.timing->*period));
    return true;
}

static bool publishSingleChannelRate(tRequest& request)
{
    constexpr u32 kFixedRateFrontEnd = 7;
    const tAICaps& ai = *request.record.ai;
    const bool hasAlternate = request.record.timebase && ai.divisors && ai.divisors->alternate;
    // Alternate divisors win over the fixed 100.0, but only with a timebase; without one, a front
    // end of this kind still gets 100.0.
    if (!hasAlternate && ai.frontEndKind && *ai.frontEndKind == kFixedRateFrontEnd)
        return request.publish(100.0);
    return publishMaximumRate(request, &tAITimingCaps::minimumConvertPeriod);
}

static bool publishMinimumRate(tRequest& request)
{
    const tAICaps& ai = *request.record.ai;
    if (!ai.divisors || !request.record.timebase) return true;
    if (ai.divisors->alternate)
        return request.publish(alternateRate(request, ai.divisors->alternate->divisors.back()));
    const double timebase = request.slowestTimebase();
    double rate = timebase / ai.divisors->maximumSampleDivisor;
    // With several converters the converter's longest sample period is a second bound, and the
    // higher rate wins. At 100 kHz, a largest divisor of 1,000,000 gives 0.1 Hz and a longest
    // period of 1000 gives 100 Hz, so 100 Hz is published.
    if (ai.converterCount > 1 && ai.timing && ai.timing->converter)
        rate = std::max(rate, timebase / ai.timing->converter->maximumSamplePeriod);
    return request.publish(rate);
}

// ----------------------------------------------------------------------------------------- channels, lists

static bool publishTerminalConfigurations(tRequest& request)
{
    // The entries follow the fixed order of the loop, and each index is turned into its published
    // value.
    std::vector<i32> configurations;
    if (const tAIChannelCaps* channel = findChannel(request))
        for (u32 index :
             {kReferencedSingleEnded, kNonReferencedSingleEnded, kDifferential, kPseudoDifferential})
            if (channel->terminalConfigurations->contains(index))
                configurations.push_back(terminalConfigurationFromIndex(index, request.status.code));
    return request.publish(std::move(configurations));
}

// Combines the coupling bits of all channels, so the list tells what at least one channel can do,
// not what each can.
static bool publishCouplings(tRequest& request)
{
    u32 couplings = 0;
    for (const tAIChannelCaps& channel : request.record.terminals->aiChannels) couplings |= channel.couplings;
    std::vector<i32> values;
    // Channels with 1 and 3 combine to 3, which publishes AC, then DC.
    if (couplings & 2) values.push_back(kCouplingAC);
    if (couplings & 1) values.push_back(kCouplingDC);
    if (couplings & 4) values.push_back(kCouplingGround);
    return request.publish(std::move(values));
}

static bool publishTransferMechanisms(tRequest& request)
{
    const tAITransferCaps* transfers = request.record.ai->transfers;
    if (!transfers) return false;
    std::vector<i32> values;
    // On USB, DMA support is published under a different value. A board without a bus record is
    // treated as not USB.
    if (transfers->dma)
        values.push_back(request.record.bus && request.record.bus->kind == kBusUSB ? kTransferAsDMA
                                                                                   : kTransferByDMA);
    if (transfers->interrupt) values.push_back(kTransferByInterrupt);
    if (transfers->immediate) values.push_back(kTransferImmediate);
    return request.publish(std::move(values));
}

static bool publishTriggerUsages(tRequest& request)
{
    const tAICaps& ai = *request.record.ai;
    const std::string_view family = request.record.chipFamily;
    std::vector<i32> values;
    if (family == kDravikChips || family == "nzqb") {
        if (ai.hasPauseTrigger) values.push_back(kPauseTrigger);
        if (ai.hasReferenceTrigger) values.push_back(kReferenceTrigger);
        if (ai.hasStartTrigger) values.push_back(kStartTrigger);
    } else if (family == "uzqb" && ai.hasTerminals) {
        // Here terminals alone grant the start trigger, and external channels add the other two.
        // Without terminals the last branch answers false.
        values.push_back(kStartTrigger);
        if (request.record.hasExternalChannels)
            values.insert(values.end(), {kPauseTrigger, kReferenceTrigger});
    } else {
        return false;
    }
    return request.publish(std::move(values));
}

// The excitation values of a unit, ascending.
template <u32 unit> static bool publishExcitation(tRequest& request)
{
    const tAIFrontEndCaps* frontEnd = frontEndOf(request);
    if (!frontEnd || !frontEnd->excitation || frontEnd->excitation->candidates.empty()) return false;
    const auto candidates = frontEnd->excitation->candidates;
    // A first candidate equal to a default tagged value makes the attribute unhandled, whatever
    // follows it.
    if (taggedValueEquals(*candidates.front(), tTaggedValue(), request.status.code)) return false;
    std::vector<double> values;
    for (const tTaggedValue* candidate : candidates) {
        // Kind 1 counts only in the requested unit; kind 3 adds 0 for either unit. For volts,
        // candidates of 10 V, kind 3 and 2.5 V end up as 0, 2.5, 10.
        if (candidate->kind == 1 && candidate->value.unit == unit)
            values.push_back(scaleByPowerOfTenExponent(candidate->value));
        if (candidate->kind == 3) values.push_back(0.0);
    }
    std::ranges::sort(values);
    return request.publish(std::move(values));
}

static bool publishNamedInputs(tRequest& request)
{
    const tAIFrontEndCaps* frontEnd = frontEndOf(request);
    if (!frontEnd || frontEnd->namedInputs.empty()) return false;
    std::vector<tWString> names;
    for (const tNamedInput& input : frontEnd->namedInputs) names.emplace_back(std::u16string(input.name));
    return request.publish(std::move(names));
}

// Related boards whose sample clock can only come from one terminal.
static bool isBoundToOneTerminal(const tRequest& request)
{
    constexpr u32 kBound[] = {0x717A, 0x71D6, 0x71DD, 0x717B, 0x71D7, 0x71D8};
    return std::ranges::count(kBound, request.record.productID) != 0;
}

static const tAIExtraCaps* extraOf(const tRequest& request)
{
    return request.record.extra ? request.record.extra->ai : nullptr;
}

// The lambdas capture nothing, which lets them convert to the plain function pointer of a row. In
// a chain of &&, the first missing record ends it with false and nothing is published.
static constexpr tAttributeRow kAttributes[] = {
    {9016 /* extra values */,
     [](auto& request) {
         const tAIExtraCaps* extra = extraOf(request);
         return extra && !extra->attribute9016.empty() && request.publish(extra->attribute9016);
     }},
    {9017 /* samples in the FIFO */,
     [](auto& request) {
         const tAISampleCaps* samples = request.record.ai->samples;
         return samples && request.publish(double(samples->fifoSize));
     }},
    {9018 /* names its clock terminals */,
     [](auto& request) {
         return request.publish(u32(request.record.productFamily != "  pv" || isBoundToOneTerminal(request)));
     }},
    {9019 /* those terminals */,
     [](auto& request) {
         // The truth value is the element count: one PFI0 for a bound board, otherwise an empty
         // list.
         return request.publish(std::vector<tWString>(isBoundToOneTerminal(request), u"PFI0"));
     }},
    {9021 /* highest convert rate */,
     [](auto& request) {
         // Stored first because publishMaximumRate may answer true without publishing; a board
         // without a timebase then shows 0.
         request.publish(0.0);
         return publishMaximumRate(request, &tAITimingCaps::minimumConvertPeriod);
     }},
    {9022 /* upper ends of ranges */, publishChannelRanges<&tScaledRange::high>},
    {9023 /* lower ends of ranges */, publishChannelRanges<&tScaledRange::low>},
    {9025 /* resolution */,
     [](auto& request) {
         const tAITimingCaps* timing = request.record.ai->timing;
         const bool isKnown = request.record.timebase && timing && timing->converter;
         return request.publish(isKnown ? i32(timing->converter->resolutionBits) : 0);
     }},
    {9026 /* terminal configurations */, publishTerminalConfigurations},
    {9038 /* extra value */,
     [](auto& request) {
         const tAIExtraCaps* extra = extraOf(request);
         return extra && extra->attribute9038 != 0.0 && request.publish(extra->attribute9038);
     }},
    {9043 /* transfer mechanisms */, publishTransferMechanisms},
    {9047 /* longest scan list */,
     [](auto& request) {
         const tAIFrontEndCaps* frontEnd = frontEndOf(request);
         return request.publish(frontEnd && frontEnd->layout ? frontEnd->layout->maximumScanListLength : 0);
     }},
    {10630 /* uses of triggers */, publishTriggerUsages},
    {10636 /* highest rate, one channel */, publishSingleChannelRate},
    {10637 /* highest rate, several channels */,
     [](auto& request) {
         return publishMaximumRate(request, &tAITimingCaps::minimumMultiChannelConvertPeriod);
     }},
    {10638 /* lowest rate */, publishMinimumRate},
    {10639 /* converts channels together */,
     [](auto& request) { return request.publish(u32(request.record.ai->converterCount > 1)); }},
    {10640 /* voltage ranges */, publishRanges<kVolts, kVoltageInput>},
    {10641 /* current ranges */, publishRanges<kAmperes, kCurrentInput>},
    {10644 /* couplings */, publishCouplings},
    {10645 /* filters */,
     [](auto& request) {
         const tAIFrontEndCaps* frontEnd = frontEndOf(request);
         return frontEnd && !frontEnd->filters.empty() && request.publish(frontEnd->filters);
     }},
    {10697 /* voltage excitations */, publishExcitation<kVolts>},
    {10699 /* current excitations */, publishExcitation<kAmperes>},
    {10773 /* resistance ranges */,
     [](auto& request) {
         const tAIFrontEndCaps* frontEnd = frontEndOf(request);
         // The resistance test comes first, so a board without that part is left unhandled instead
         // of reaching the error in publishRanges.
         return frontEnd && frontEnd->resistance && publishRanges<kOhms, kResistanceInput>(request);
     }},
    {10774 /* bridge ranges */, publishRanges<kVoltsPerVolt, kBridgeInput>},
    {12240 /* bridge voltage ranges */, publishRanges<kVoltsPerVolt, kBridgeVoltageInput>},
    {12248 /* special inputs */, publishNamedInputs},
    {12252 /* acquisition types */,
     [](auto& request) {
         if (!request.record.ai->divisors) return false;
         return request.publishAcquisitionTypes(request.record.ai->hasHardwareTimedSinglePoint);
     }},
};

std::span<const tAttributeRow> getAIAttributes()
{
    return kAttributes;
}
}
