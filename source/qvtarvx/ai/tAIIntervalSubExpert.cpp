/*
 * Picks one of the front end's input ranges for a channel and derives the coerced limits and the
 * gain from it. verify stores the measurement, turns the user's interval into front end units,
 * lets selectInterval weigh the candidates and writes the result to the attributes. Two unit
 * systems meet here: low and high belong to the front end, minimum and maximum to the channel, and
 * the excitation factors lead from one to the other. Once verify has installed this object as
 * committal strategy, commit and reprogram change the range of a committed task. initialize must
 * come first, as the other methods rely on site and channel.
 */
#include "source/qvtarvx/ai/tAIIntervalSubExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvrlp/rangeComparisons.h"
#include "source/qvtarvrlp/tAIFrontEndIntervalConstraintAlgorithm.h"
#include "source/qvtarvx/ai/iCommittedAttributeChangeHandler.h"
#include "source/qvtarvx/ai/tAIChannelExpert.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIIntervalSubExpert"};

// Serves as tolerance when ranges are sorted and as the threshold that a range's coverage must
// exceed to count as a fit.
constexpr double kSmallest = std::numeric_limits<double>::epsilon();

double lowOf(const tScaledRange* range)
{
    return scaleByPowerOfTenExponent(range->low);
}
double highOf(const tScaledRange* range)
{
    return scaleByPowerOfTenExponent(range->high);
}
}

void tAIIntervalSubExpert::initialize(const tAIChannelSite& newSite, tAIChannelExpert& newChannel,
                                      tTARVAttributeMap& map, tStatus2& status)
{
    // Just the addresses are kept, so both objects must outlive this one.
    site = &newSite;
    channel = &newChannel;
    addAttributes(map, status, minimum, maximum, units, lowestMinimum, highestMaximum, low, high,
                  resolutionType, resolution);
}

bool tAIIntervalSubExpert::isVerified(const tAIMeasurement& newMeasurement) const
{
    // verify marks seven of these attributes itself. The terminal name, the resolution type and
    // the resolution it leaves alone, so while one of them is unverified, verify runs through in
    // full again.
    return measurement == newMeasurement && channel->terminal.terminalName.verified && minimum.verified &&
           maximum.verified && units.verified && lowestMinimum.verified && highestMaximum.verified &&
           low.verified && high.verified && resolutionType.verified && resolution.verified;
}

bool tAIIntervalSubExpert::hasSameInterval(tAIIntervalSubExpert& other, tStatus2& status)
{
    const auto isSame = [&](auto& a, auto& b) {
        return a.getCoercedValue(status) == b.getCoercedValue(status);
    };
    // The chain stops at the first difference. A status that has already failed counts as
    // different.
    return status.code >= 0 && isSame(minimum, other.minimum) && isSame(maximum, other.maximum) &&
           isSame(units, other.units) && isSame(low, other.low) && isSame(high, other.high);
}

// --------------------------------------------------------------------------------- what the channel can do

bool tAIIntervalSubExpert::measuresBridgeInOhms() const
{
    constexpr u32 kQuarterBridge = 2;
    // Reads the bridge capabilities without a check, so a caller must first make sure that the
    // front end has them, as getChannelUnit and getAbsoluteLimits do.
    return site->getFrontEnd().bridge->measuresQuarterBridgesInOhms &&
           measurement.bridgeConfiguration == kQuarterBridge;
}

u16 tAIIntervalSubExpert::getChannelUnit() const
{
    const tAIFrontEndCaps& frontEnd = site->getFrontEnd();
    // A current whose capabilities carry a range is handled in volts, and getAbsoluteLimits then
    // falls through to the front end's general limits. The two methods must keep making the same
    // distinction, or limits and ranges would be in different units.
    if (measurement.kind == kCurrentMeasurement && frontEnd.current)
        return frontEnd.current->range ? kVolts : kAmperes;
    if (measurement.kind == kResistanceMeasurement && frontEnd.resistance) return kOhms;
    if (measurement.kind == kBridgeMeasurement && frontEnd.bridge)
        return measuresBridgeInOhms() ? kOhms : kVoltsPerVolt;
    return kVolts;
}

auto tAIIntervalSubExpert::getAbsoluteLimits() const -> tInterval
{
    constexpr double kLargest = std::numeric_limits<double>::max();
    const tAIFrontEndCaps& frontEnd = site->getFrontEnd();
    // A bridge measured in ohms gets limits that bind nothing, so that in selectInterval the
    // widest range alone decides.
    if (measurement.kind == kBridgeMeasurement && frontEnd.bridge)
        return measuresBridgeInOhms() ? tInterval{-kLargest, kLargest}
                                      : tInterval{frontEnd.bridge->low, frontEnd.bridge->high};
    if (measurement.kind == kCurrentMeasurement && frontEnd.current && !frontEnd.current->range)
        return {frontEnd.current->low, frontEnd.current->high};
    if (measurement.kind == kResistanceMeasurement && frontEnd.resistance)
        return {frontEnd.resistance->low, frontEnd.resistance->high};
    return {frontEnd.low, frontEnd.high};
}

// The ranges of the front end that this channel may use, the widest first.
auto tAIIntervalSubExpert::getCandidates(tStatus2& status) const -> tCandidates
{
    tAIFrontEndIntervalConstraintAlgorithm algorithm(site->getFrontEnd().intervals);
    if (measurement.channel) algorithm.setChannel(*measurement.channel);
    algorithm.bridgeConfiguration = measurement.bridgeConfiguration;
    algorithm.terminalConfiguration = measurement.terminalConfiguration;
    algorithm.usageType = measurement.usageType;
    algorithm.externalChannelName = channel->terminal.terminalName.getCoercedValue(status).str();
    tCandidates candidates = algorithm.evaluate(status);
    // selectInterval and reportNoRange take the front element for the widest range and rely on
    // this order.
    sortRangesByCoverage(candidates, 0.0, kSmallest, getChannelUnit());
    return candidates;
}

// ------------------------------------------------------------------------------------------------- choice

auto tAIIntervalSubExpert::selectInterval(tInterval request, tInterval limits, tStatus2& status) const
    -> tSelection
{
    const tCandidates candidates = getCandidates(status);
    if (status.code < 0) return {};
    if (candidates.empty()) {
        kSource.report(status, -50150, 524);
        return {};
    }
    const auto getCoverage = [&](const tScaledRange* candidate) {
        return rangeCoverageFraction(request.low, request.high, getChannelUnit(), *candidate, status.code);
    };
    // The comparison is strict, so among ranges of equal coverage the earlier one in the sorted
    // list stays.
    const tScaledRange* best = candidates.front();
    for (const tScaledRange* candidate : candidates)
        if (status.code >= 0 && getCoverage(best) < getCoverage(candidate)) best = candidate;

    // The limits come from the widest range and not from the chosen one, because they tell what
    // the channel can measure at all. With a widest range of -10 to 10 and absolute limits of -5
    // to 20 they are -5 to 10.
    const tScaledRange* const widest = candidates.front();
    tSelection selection{best, {std::max(lowOf(widest), limits.low), std::min(highOf(widest), limits.high)}};
    if (getCoverage(best) > kSmallest && status.code >= 0) return selection;
    // The limits are still returned without a range, so that verify can check the user's
    // expectation against them before it reports that nothing fits.
    selection.range = nullptr;
    reportNoRange(candidates, request, status);
    return selection;
}

void tAIIntervalSubExpert::reportNoRange(const tCandidates& candidates, tInterval request,
                                         tStatus2& status) const
{
    const auto getBounds = [&](auto boundOf) {
        std::vector<double> bounds;
        for (const tScaledRange* candidate : candidates) bounds.push_back(boundOf(candidate));
        return bounds;
    };
    // Speaks up just for a bound that the user set himself and that even the widest range does not
    // reach. In other cases the status stays as it is, and verify reports the failure in its own
    // words. The list of candidates must not be empty.
    if (high.isSetByUser() && highOf(candidates.front()) < request.high)
        reportNotAllowed(kSource, status, 648, high.id, request.high, getBounds(highOf));
    if (low.isSetByUser() && lowOf(candidates.front()) > request.low)
        reportNotAllowed(kSource, status, 666, low.id, request.low, getBounds(lowOf));
}

void tAIIntervalSubExpert::verify(const tAIMeasurement& newMeasurement, const tExcitationFactors& excitation,
                                  tStatus2& status)
{
    if (status.code < 0 || isVerified(newMeasurement)) return;
    measurement = newMeasurement;
    // The new measurement is already stored at this point. Without this line a verification that
    // fails further down could leave isVerified true, with a range that belongs to the measurement
    // before.
    minimum.verified = 0; // also when only the measurement is new, and no range fits it

    tAttribute<double>&from = getMinimumSource(), &to = getMaximumSource();
    tInterval request{from.getUserDesiredValue(), to.getUserDesiredValue()};
    // Written as a negation so that NaN is refused too, along with equal bounds such as 5 to 5.
    if (!(request.low < request.high))
        return kSource.report(status, -200082, 185,
                              tReport().value(from.id, request.low).value(to.id, request.high));
    // A bound taken from low or high is in front end units already, hence the test of where it
    // came from. With a requested excitation of 2.5, a maximum of 5 becomes 2.
    if (excitation.isApplied && &from == &minimum) request.low /= excitation.requested;
    if (excitation.isApplied && &to == &maximum) request.high /= excitation.requested;
    // A negative excitation turns the interval round: -1 to 4 divided by -2 gives 0.5 to -2, which
    // becomes -2 to 0.5.
    if (request.high < request.low) std::swap(request.low, request.high);

    const tSelection selection = selectInterval(request, getAbsoluteLimits(), status);
    if (status.code < 0) return;
    // Comes before the test for a missing range, so that an expectation beyond the limits is
    // reported with the attribute at fault and not with the general error below.
    checkLimits(selection.limits, excitation, status);
    if (status.code < 0) return;
    if (!selection.range)
        return kSource.report(status, -200082, 264,
                              tReport()
                                  .value(minimum.id, minimum.getUserDesiredValue())
                                  .value(maximum.id, maximum.getUserDesiredValue()));

    range = selection.range;
    const tInterval chosen{lowOf(range), highOf(range)};
    low.setCoercedValue(chosen.low, status);
    high.setCoercedValue(chosen.high, status);
    // What remains of the chosen range within the limits, converted with the actual excitation.
    // The request was divided by the requested one, so the coerced values can differ from what the
    // user asked for.
    const tInterval usable =
        toChannel({std::max(chosen.low, selection.limits.low), std::min(chosen.high, selection.limits.high)},
                  excitation, excitation.actual);
    minimum.setCoercedValue(usable.low, status);
    maximum.setCoercedValue(usable.high, status);

    // With 16 bits there are 65536 codes, so a range of -10 to 10 gives a gain of 20 / 65536,
    // about 0.000305. An alternate device has two codes fewer, 65534.
    const double codes = std::exp2(site->getConverter().resolutionBits) - (site->isAlternateDevice ? 2 : 0);
    gain = (chosen.high - chosen.low) / codes;
    for (iAttribute* attribute : std::initializer_list<iAttribute*>{&low, &high, &minimum, &maximum, &units,
                                                                    &lowestMinimum, &highestMaximum})
        attribute->verified = 1;
    // reprogram uses the change handler without a check and depends on this condition.
    if (site->board->ai->commitsRanges && site->changeHandler)
        low.committalStrategy = high.committalStrategy = this;
}

// From the front end's units to those of the channel. A negative factor turns the interval round.
auto tAIIntervalSubExpert::toChannel(tInterval interval, const tExcitationFactors& excitation, double factor)
    -> tInterval
{
    const auto [a, b] =
        tInterval{excitation.scale(interval.low, factor), excitation.scale(interval.high, factor)};
    return {std::min(a, b), std::max(a, b)};
}

// Reports an expectation that no range of the channel fulfils.
void tAIIntervalSubExpert::checkLimits(tInterval limits, const tExcitationFactors& excitation,
                                       tStatus2& status)
{
    // Set before the checks, so the possible limits are already coerced when an expectation is
    // refused.
    const tInterval possible = toChannel(limits, excitation, excitation.actual);
    lowestMinimum.setCoercedValue(possible.low, status);
    highestMaximum.setCoercedValue(possible.high, status);

    // The tolerance is that of the front end.
    const tInterval allowed = toChannel(limits, excitation, excitation.requested);
    // Moves both limits inwards by the tolerance and converts them; the distance to the converted
    // limits is the tolerance in channel units. Where the conversion halves the numbers the
    // tolerance is halved as well, and where it doubles them the minimum below keeps it at
    // kTolerance.
    const tInterval inner =
        toChannel({limits.low + kTolerance, limits.high - kTolerance}, excitation, excitation.requested);
    const auto check = [&](tAttribute<double>& limit, double tolerance, i32 oppositeID) {
        channel->verifyLimitAttribute(limit, {allowed.low, allowed.high}, std::min(kTolerance, tolerance),
                                      oppositeID, true, status);
    };
    check(minimum, std::abs(inner.low - allowed.low), maximum.id);
    check(maximum, std::abs(inner.high - allowed.high), minimum.id);
}

// ------------------------------------------------------------------------------------------- committed tasks

u32 tAIIntervalSubExpert::commit(nQVJUV200::tAttributeBase* attribute, tStatus2& status)
{
    // A result other than 0 stands for a failure or for a changed range.
    if (status.code < 0) return 1;
    const tScaledRange* const before = range;
    allocating(status.code, [&] {
        if (site->task->isRunning(status))
            return kSource.report(status, -200557, 386, tReport().property(attribute->id));
        // The bound that changed goes in with its coerced value; the opposite one comes from its
        // usual source, a set range bound or else the expected interval.
        if (attribute == &high)
            reprogram({getMinimumSource().getUserDesiredValue(), high.getCoercedValue(status)}, status);
        if (attribute == &low)
            reprogram({low.getCoercedValue(status), getMaximumSource().getUserDesiredValue()}, status);
    });
    channel->addChannelNameToStatus(status);
    return status.code < 0 || range != before; // gain and polynomial of the new range are still to come
}

void tAIIntervalSubExpert::reprogram(tInterval request, tStatus2& status)
{
    const tAIFrontEndCaps& frontEnd = site->getFrontEnd();
    // Just the range of the selection is used here, so the limits passed in do not influence the
    // outcome.
    const tScaledRange* const chosen = selectInterval(request, {frontEnd.low, frontEnd.high}, status).range;
    const f64k newLow = chosen ? lowOf(chosen) : f64k{}, newHigh = chosen ? highOf(chosen) : f64k{};
    const tInterval bounds{newLow.get(status), newHigh.get(status)};
    if (status.code < 0) return;
    // The handler is called when the range really changes, and not for an alternate device.
    // Attributes and range follow after it, so a failure reported before this point leaves them
    // untouched.
    if (chosen != range && !site->isAlternateDevice)
        site->changeHandler->handleRangeChange(channel->getName(), *chosen, status);
    low.setCoercedValue(bounds.low, status);
    high.setCoercedValue(bounds.high, status);
    // Assigned last and on success, because commit compares it with the range from before to see
    // whether something changed.
    if (status.code >= 0) range = chosen;
}
}
