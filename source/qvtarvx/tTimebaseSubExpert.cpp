/*
 * Settles which timebase terminal feeds the target and at what rate. A verification resets source
 * and rate to the user's wishes, derives one from the other where it can, and then specifies the
 * route. The frequency that results can be asked for afterwards, unless the source is a foreign
 * terminal of unstated rate. Commit and uncommit pass through to the same route.
 */
#include "source/qvtarvx/tTimebaseSubExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "includes/qvhavr/tolerance.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/tFixedFreqTimebaseSubExpert"};

tWString wide(std::u16string_view text)
{
    return std::u16string(text);
}
}

void tTimebaseSubExpert::initialize(const tRouteSite& site, const tTimebaseCaps& newCaps, tStatus2& status)
{
    if (status.code < 0) return;
    terminals = site.terminals;
    device = site.device;
    // Kept by address, so the capability record must outlive this object.
    caps = &newCaps;
}

u32 tTimebaseSubExpert::divisorForSourceName(const tWString& source, tStatus2& status) const
{
    // Divisors and names are parallel lists: entry i of one belongs to entry i of the other, and
    // the shorter one ends the search.
    for (std::size_t i = 0; i < caps->divisors.size() && i < caps->dividedNames.size(); ++i)
        if (terminals->isSameTerminal(source, wide(caps->dividedNames[i]), *device, status))
            return caps->divisors[i];
    return 0;
}

tWString tTimebaseSubExpert::nameForDivisor(u32 divisor) const
{
    // Needs an exact match; a divisor that no terminal offers gives an empty name, which
    // selectSource reports as a conflict.
    for (std::size_t i = 0; i < caps->divisors.size() && i < caps->dividedNames.size(); ++i)
        if (caps->divisors[i] == divisor) return wide(caps->dividedNames[i]);
    return {};
}

void tFixedFreqTimebaseSubExpert::initialize(const tRouteSite& site, const tTimebaseCaps& newCaps,
                                             tStatus2& status)
{
    if (status.code < 0) return;
    tTimebaseSubExpert::initialize(site, newCaps, status);
    site.attributes->add(rate, status);
    route = std::make_unique<tEdgeInvertibleInputRouteExpert>(
        site, nQVBEVA100::kTimebaseSource, nQVBEVA100::kTimebaseEdge, tOnboardDefault::allowed, status);
}

f64k tFixedFreqTimebaseSubExpert::getNominalFrequency() const
{
    return caps->frequency;
}

f64k tFixedFreqTimebaseSubExpert::getSourceFrequency(tStatus2& status)
{
    if (status.code < 0 || !route) return {};
    const tTextAttribute& source = route->sourceAttribute;
    // With a rate but no source from the user, the default source says nothing about the
    // frequency, so the rate decides.
    const bool isChosenByRate = source.isDefaultValueInEffect() && rate.isAttributeValueSet();
    const u32 divisor = isChosenByRate ? 0 : divisorForSourceName(source.getUserDesiredValue(), status);
    // A named divided timebase takes precedence over a given rate; a mismatch is reported only by
    // selectSource during verification. For example, 20 MHz with divisor 200 gives 100 kHz.
    if (divisor != 0) return caps->frequency / divisor;
    if (rate.isAttributeValueSet()) return rate.getUserDesiredValue();
    return {};
}

f64k tFixedFreqTimebaseSubExpert::getVerifiedFrequency(tStatus2& status)
{
    if (status.code < 0 || !isRateKnown) return {};
    return rate.getCoercedValue(status);
}

void tFixedFreqTimebaseSubExpert::verify(const tRequest& request, tStatus2& status)
{
    if (status.code >= 0 && !route) status.code = -50004;
    if (status.code < 0) return;
    if (request.releaseOnly) return route->releaseRoute(status);

    // Assumed until selectSource meets a foreign source without a rate.
    isRateKnown = true;
    tTextAttribute& source = route->sourceAttribute;
    startAnew(status, rate, source);
    if (request.external) {
        rate.setCoercedValue(caps->frequency, status);
        // The first name is paired with the undivided frequency, so the list must not be empty and
        // must start with the undivided terminal.
        source.setCoercedValue(wide(caps->dividedNames.front()), status);
    } else if (request.lowSource) {
        // Bypasses the source attribute and its edge, as a constant level has neither.
        return route->specifySingleRoute(u"Low", request.target, kPlainSignal, status);
    } else {
        selectSource(request.defaultDivisor, status);
    }
    route->specifyInputRouteWithEdge(request.target, status);
}

// Three cases: a named divided timebase fixes the rate; a default source is chosen from the rate
// or the default divisor; a foreign source leaves the rate to the user.
void tFixedFreqTimebaseSubExpert::selectSource(u32 defaultDivisor, tStatus2& status)
{
    tTextAttribute& source = route->sourceAttribute;
    const bool isNamed = source.isAttributeValueSet();
    const u32 named = isNamed ? divisorForSourceName(source.getCoercedValue(status), status) : 0;
    if (named != 0) {
        const double frequency = caps->frequency / named;
        // At 20 MHz, the terminal of divisor 200 accepts a given rate of 100 kHz but conflicts
        // with 1 MHz.
        if (rate.isAttributeValueSet() && !isNearlyEqual(rate.getCoercedValue(status), kTolerance, frequency))
            return reportConflict(kSource, status, -200308, 170, source, rate);
        rate.setCoercedValue(frequency, status);
    } else if (route->isDefaultSource(status)) {
        const u32 divisor = rate.isAttributeValueSet()
                                ? roundToU32(caps->frequency / rate.getCoercedValue(status))
                                : defaultDivisor;
        const tWString name = nameForDivisor(divisor);
        if (name.empty()) return reportConflict(kSource, status, -200308, 189, source, rate);
        // The rate becomes what the chosen terminal really gives: at 20 MHz a wish of 99,999 Hz
        // has the ratio 200.002, rounds to divisor 200 and turns into 100 kHz.
        rate.setCoercedValue(caps->frequency / divisor, status);
        source.setCoercedValue(name, status);
    } else if (rate.isDefaultValueInEffect()) {
        isRateKnown = false;
    }
}

void tFixedFreqTimebaseSubExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (route) route->addCommitControlOperations(to, status);
}

void tFixedFreqTimebaseSubExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (route) route->addUncommitControlOperations(to, status);
}
}
