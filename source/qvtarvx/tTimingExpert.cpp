/*
 * Builds a board's clock chain from its capability record: reference clock, timebase, sample clock
 * route and an optional export. The timebase must be verified before the sample clock, because
 * that step records whether the sample clock is external and fixes the frequency to be divided. An
 * own clock then gets a divisor and a rate that fits it; for an external one just the user's
 * statements count. The parts share one attribute map, through which their attributes are found by
 * id.
 */
#include "source/qvtarvx/tTimingExpert.h"

#include "includes/qvhavr/createAs.h"
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "includes/qvhavr/tolerance.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/onboardTimebases.h"
#include "source/qvtarvx/tReport.h"

#include <algorithm>

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/tTimingExpert"};

// The largest allowed one that is not above the wanted one.
u32 chooseQuotient(u32 wanted, std::span<const u32> allowed)
{
    // An empty list allows any quotient but 0, since the result becomes part of a divisor.
    if (allowed.empty()) return std::max(wanted, 1u);
    // Needs ascending order. From {2, 4, 8}, 5 gives 4 and 8 gives 8, while 1 lies below them all
    // and gives 2.
    const auto above = std::ranges::upper_bound(allowed, wanted);
    return above == allowed.begin() ? allowed.front() : *std::prev(above);
}
}

tTimingExpert::~tTimingExpert() = default;

iAttribute* tTimingExpert::getAttribute(i32 id, tStatus2& status)
{
    return attributes.getAttributePtr(id, status);
}

void tTimingExpert::exportUserDesiredValues(iObjectWriter& writer, tStatus2& status)
{
    attributes.exportUserDesiredValues(writer, status);
}

tRouteSite tTimingExpert::getRouteSite()
{
    // Points into this expert's own members, so the routes made from it must not outlive the
    // expert.
    return {site.task, site.terminals, &site.device, &routeStrategy, &attributes};
}

void tTimingExpert::initializeTiming(const tTimingSite& newSite, const tAttributeHash& hash,
                                     const char16_t* sampleClock, tStatus2& status)
{
    if (status.code < 0) return;
    site = newSite;
    attributes.initialize(site.task, hash, status);
    // Registered before the returns below, so that an expert without a device still has these
    // attributes.
    addAttributes(attributes, status, sampleRate, sampleDivisor, sampleClockTerminal);
    if (!site.capabilities) return kSource.report(status, -50150, 120);
    capabilities = site.capabilities;
    isAlternateDevice = site.configuration.getU32Property(kHolqIsAlternateDevice, status);
    // Without a device there are no clocks or routes; this is no error here, but verifying the
    // timebase or sample clock later gives -50256.
    if (site.device == tGUID{}) return;

    const tRouteSite routes = getRouteSite();
    const tTimebaseCaps& caps = *capabilities->timebase;
    timebaseDivisors = caps.divisors;
    if (status.code >= 0 && caps.hasReferenceClock)
        referenceClock = std::make_unique<tRefClkSubExpert>(routes, caps, status);
    createTimebase(routes, status);
    if (status.code < 0) return;
    sampleClockRoute = std::make_unique<tEdgeInvertibleInputRouteExpert>(
        routes, nQVBEVA100::kSampleClockSource, nQVBEVA100::kSampleClockEdge, tOnboardDefault::allowed,
        status);
    tWString fullName;
    site.terminals->resolveTerminalName(sampleClock, site.device, fullName, status);
    // The default is the full terminal name, which depends on the device and so cannot be set
    // earlier.
    sampleClockTerminal.setDefaultValue(fullName, status);
    createExport(routes, status);
}

void tTimingExpert::createTimebase(const tRouteSite& routes, tStatus2& status)
{
    const tTimebaseCaps& caps = *capabilities->timebase;
    // A board may have no timebase class; the pointer then stays null and the verifying methods
    // test it.
    if (status.code < 0 || !caps.timebaseClass) return;
    timebase = createAs<tTimebaseSubExpert>(caps.timebaseClass, status);
    if (timebase) timebase->initialize(routes, caps, status);
}

void tTimingExpert::createExport(const tRouteSite& routes, tStatus2& status)
{
    const tTimebaseCaps& caps = *capabilities->timebase;
    if (status.code < 0 || !caps.hasExport || (!caps.exportsTimebase && !caps.hasReferenceClock)) return;
    // Where a board could export both signals, the timebase wins.
    exportTerminal = caps.exportsTimebase ? u"20MHzTimebase" : u"10MHzRefClock";
    exportRoute = std::make_unique<tOutputRouteExpert>();
    exportRoute->initializeOutputRoute(
        routes, caps.exportsTimebase ? 5719 : nQVBEVA100::kReferenceClockExport, status);
}

void tTimingExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (exportRoute) exportRoute->addCommitControlOperations(to, status);
    if (referenceClock) referenceClock->addCommitControlOperations(to, status);
    if (timebase) timebase->addCommitControlOperations(to, status);
    if (sampleClockRoute) sampleClockRoute->addCommitControlOperations(to, status);
}

// The reverse of the commit order, so the sample clock goes before the timebase and the timebase
// before the reference clock that were set up ahead of it.
void tTimingExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (sampleClockRoute) sampleClockRoute->addUncommitControlOperations(to, status);
    if (timebase) timebase->addUncommitControlOperations(to, status);
    if (referenceClock) referenceClock->addUncommitControlOperations(to, status);
    if (exportRoute) exportRoute->addUncommitControlOperations(to, status);
}

void tTimingExpert::routeTerminal(const tWString& terminal, const tWString& target, tStatus2& status)
{
    if (status.code >= 0 && !sampleClockRoute) status.code = -50004;
    if (status.code < 0) return;
    // An empty name means the source and edge of the sample clock attributes; a given terminal is
    // routed directly, without inversion.
    if (terminal.empty())
        sampleClockRoute->specifyInputRouteWithEdge(target, status);
    else
        sampleClockRoute->specifySingleRoute(terminal, target, kPlainSignal, status);
}

void tTimingExpert::verifyReferenceClock(tStatus2& status)
{
    if (referenceClock) referenceClock->verify(status);
}

void tTimingExpert::verifyTimebaseExport(tStatus2& status)
{
    if (exportRoute) exportRoute->specifyOutputRoute(exportTerminal, kPlainSignal, status);
}

f64k tTimingExpert::verifyTimebase(tTimebaseSubExpert::tRequest request, bool ignoreExternal,
                                   tStatus2& status)
{
    if (status.code < 0) return {};
    if (!timebase || !sampleClockRoute) {
        kSource.report(status, -50256, 359);
        return {};
    }
    // Remembered for verifySampleClock. Ignoring an external clock changes just the request to the
    // timebase, not this flag.
    isClockExternal = !sampleClockRoute->isDefaultSource(status);
    request.external = isClockExternal && !ignoreExternal;
    timebase->verify(request, status);
    return timebase->getVerifiedFrequency(status);
}

// Narrows the divisors to those whose timebase can reach the rate with a further factor within the
// limits, and returns the first. An empty list on entry stands for all of the board's divisors; 0
// means there are none.
u32 tTimingExpert::findTimebaseDivisorRange(const f64k& rate, u32 minimumFactor, u32 maximumFactor,
                                            tDivisors& divisors, tStatus2& status)
{
    if (status.code < 0) return 0;
    if (!timebase) {
        kSource.report(status, -50256, 599);
        return 0;
    }
    if (divisors.empty()) divisors = timebaseDivisors;
    if (divisors.empty()) return 0;
    const double wanted = rate.valueOr(0.0); // an external clock of unknown rate has 0
    if (!(wanted > 0.0)) return divisors.front();

    const f64k frequency = timebase->getNominalFrequency();
    // The list must ascend, so its front is the fastest timebase. With 20 MHz, divisors {1, 200}
    // and factors 2 to 1000, divisor 1 reaches 20 kHz to 10 MHz and divisor 200 reaches 100 Hz to
    // 50 kHz. Thus 30 kHz keeps both and returns 1, while 1 kHz keeps 200 alone.
    const auto fastest = [&](u32 divisor) { return frequency.valueOr(0.0) / divisor / minimumFactor; };
    const auto slowest = [&](u32 divisor) { return frequency.valueOr(0.0) / divisor / maximumFactor; };
    const auto reaches = [&](u32 divisor) {
        return approxLessOrEqual(slowest(divisor), kTolerance, wanted) &&
               approxLessOrEqual(wanted, kTolerance, fastest(divisor));
    };
    // A rate beyond either end of the whole range is left with the nearest divisor; no error is
    // raised here.
    if (!frequency.isKnown() || isDefinitelyLess(fastest(divisors.front()), kTolerance, wanted)) {
        divisors = divisors.first(1);
    } else if (isDefinitelyLess(wanted, kTolerance, slowest(divisors.back()))) {
        divisors = divisors.last(1);
    } else if (const auto first = std::find_if(divisors.begin(), divisors.end(), reaches);
               first != divisors.end()) {
        // The base of the reverse search lies one past the last match, which makes it the end of
        // the new range.
        const auto last = std::find_if(divisors.rbegin(), divisors.rend(), reaches).base();
        divisors = {first, last};
    }
    // A rate in a gap between the timebases' ranges leaves the list whole.
    return divisors.front();
}

auto tTimingExpert::verifySampleClock(const tSampleClockRequest& request, tStatus2& status) -> tSampleClock
{
    if (status.code < 0) return {};
    if (!timebase || !sampleClockRoute) {
        kSource.report(status, -50256, 397);
        return {};
    }
    if (request.releaseOnly) {
        sampleClockRoute->releaseRoute(status);
        return {};
    }

    routeTerminal({}, request.target, status);
    if (!isClockExternal) {
        const u32 quotient = coerceOwnRate(request, status);
        // A null source tells the caller that the clock is the expert's own. The quotient is 0
        // when the user gave the divisor or the request has no divisor step.
        return {nullptr, sampleRate.getCoercedValue(status), quotient};
    }

    // The own clock may have coerced the rate before; of another one, only the user knows it.
    startAnew(status, sampleRate, sampleDivisor);
    if (request.needsRate) {
        if (sampleRate.isDefaultValueInEffect())
            sampleRate.setCoercedValue(0.0, status);
        else
            checkOnboardSource(status);
    }
    return {&sampleClockRoute->sourceAttribute, sampleRate.getCoercedValue(status)};
}

u32 tTimingExpert::coerceOwnRate(const tSampleClockRequest& request, tStatus2& status)
{
    const f64k frequency = timebase->getVerifiedFrequency(status);
    u32 quotient = 0;
    // A divisor from the user takes precedence over the rate, which is then merely derived from
    // it.
    if (sampleDivisor.isDefaultValueInEffect()) {
        u32 divisor = chooseSampleDivisor(request, frequency, status);
        // After an error the divisor can be 0, which must not reach the division below.
        if (status.code < 0) return 0;
        if (request.divisorStep != 0) {
            // Rounds down to an allowed multiple of the step: divisor 1050 with step 100 and
            // quotients {2, 4, 8} gives 10, then 8, hence divisor 800 and a faster clock.
            quotient = chooseQuotient(divisor / request.divisorStep, request.quotients);
            divisor = quotient * request.divisorStep;
        }
        sampleDivisor.setCoercedValue(divisor, status);
    }
    // Stores the rate really produced, such as 25 kHz for 20 MHz and divisor 800. With a user's
    // divisor and an unknown timebase frequency it is 0.
    sampleRate.setCoercedValue(frequency.valueOr(0.0) / sampleDivisor.getCoercedValue(status), status);
    return quotient;
}

u32 tTimingExpert::chooseSampleDivisor(const tSampleClockRequest& request, const f64k& frequency,
                                       tStatus2& status)
{
    if (!frequency.isKnown()) {
        tConflictReport report;
        // The timebase rate belongs to the timebase object, so it is fetched through the shared
        // map and left out of the report if not registered.
        if (auto* rate = castToAttribute<tAttribute<double>>(
                attributes.getAttributePtr(nQVBEVA100::kTimebaseRate, status)))
            report.attribute(*rate);
        report.attribute(sampleRate).value(sampleDivisor.id, tWString(u"-"));
        kSource.report(status, -200132, 449, report);
        return 0;
    }
    // A default rate is no wish: where the expert has lowered it, the clock stays at or below it.
    const double given = sampleRate.getUserDesiredValue();
    const bool isLowered = sampleRate.isDefaultValueInEffect() && sampleRate.getCoercedValue(status) < given;
    const double wanted = isLowered ? sampleRate.getCoercedValue(status) : given;
    const double ratio = frequency.valueOr(0.0) / wanted;
    // Rounding up keeps the clock below the limit: 20 MHz for at most 30 kHz has the ratio 666.67,
    // and 667 gives about 29,985 Hz where 666 would give 30,030 Hz. Otherwise the request decides
    // how to round.
    const u32 divisor = isLowered ? ceilToU32WithTolerance(ratio) : request.toDivisor(ratio);
    if (divisor < request.minimumDivisor) {
        const double fastest = frequency.valueOr(0.0) / request.minimumDivisor;
        kSource.report(status, -200332, 461,
                       tReport().value(sampleRate.id, wanted).item(kMaximumItem, fastest));
    } else if (ratio > request.maximumDivisor) {
        // A positive code is a warning and does not stop the verification; the clock then runs
        // faster than wanted. Requests with a divisor step are limited silently.
        if (request.divisorStep == 0) kSource.report(status, 200017, 478);
        return request.maximumDivisor;
    }
    return divisor;
}

void tTimingExpert::checkOnboardSource(tStatus2& status)
{
    const tWString& source = sampleClockRoute->sourceAttribute.getUserDesiredValue();
    const double rate = sampleRate.getCoercedValue(status);
    // An external source can still be one of the board's own timebases, whose frequency is fixed,
    // so a rate from the user that contradicts it is refused.
    if (contradictsTimebase(source, rate))
        kSource.report(status, -201002, 546, tReport().item(kRateItem, rate).item(kSourceItem, source));
}
}
