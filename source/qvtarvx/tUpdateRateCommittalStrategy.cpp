/*
 * Applies a new sample rate by sending a new divisor to the running timing engine. commit filters
 * out what needs no change, change checks the rate against the timebase's range, and tellEngine
 * sends the divisor. The settings, the attributes and committedRate follow only after the engine
 * has taken it.
 */
#include "source/qvtarvx/tUpdateRateCommittalStrategy.h"

#include "includes/qvhavr/toInteger.h"
#include "platform/qvbevfp/attributeIDs.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
constexpr tErrorSource kSource{"source/qvtarvx/tUpdateRateCommittalStrategy"};

// The rate is read from the site member, as newSite has been moved from by then; this relies on
// site being declared before committedRate.
tUpdateRateCommittalStrategy::tUpdateRateCommittalStrategy(tUpdateRateSite newSite, tStatus2& status)
    : site(std::move(newSite)), committedRate(site.rate)
{
    const double timebase = site.timebaseRate->getCoercedValue(status);
    // The largest divisor gives the lowest rate: a timebase of 1000000 with divisors 2 to 1000
    // allows 1000 to 500000.
    if (status.code >= 0) rates = {timebase / site.maximumDivisor, timebase / site.minimumDivisor};
}

// While nothing runs, the next verification may choose another timebase: only a running engine is bound to
// the rates of this one.
u32 tUpdateRateCommittalStrategy::commit(iAttribute* attribute, tStatus2& status)
{
    if (status.code < 0 || attribute->id != nQVBEVA100::kSampleRate) return 0;
    auto* const rate = castToAttributeChecked<tAttribute<double>>(attribute, status);
    const double wanted = rate ? rate->getCoercedValue(status) : 0.0;
    if (status.code < 0 || wanted == committedRate) return 0;
    if (!site.task->isRunning(status)) return 1;
    return change(*rate, wanted, status);
}

u32 tUpdateRateCommittalStrategy::change(tAttribute<double>& rate, double wanted, tStatus2& status)
{
    const double minimum = rates.getMinimum(status), maximum = rates.getMaximum(status);
    if (status.code < 0) return 1;
    const auto report = [&](i32 code, u32 line) {
        kSource.report(status, code, line,
                       tReport()
                           .attribute(*site.timebaseRate)
                           .item(kRateItem, wanted)
                           .item(kLowestItem, minimum)
                           .item(kHighestItem, maximum));
    };
    // Written as a negation so that a NaN is refused as well.
    if (!(wanted <= maximum)) {
        report(-200490, 113);
        return 1;
    }
    if (wanted < minimum) {
        // Reported before the assignment, because the lambda reads the rate by reference and
        // should show the requested one.
        report(200027, 120);
        wanted = minimum;
    }
    if (wanted == committedRate) {
        rate.setCoercedValue(wanted, status);
        return 0;
    }

    const double timebase = site.timebaseRate->getCoercedValue(status);
    // With a timebase of 1000000, a wanted rate of 30000 gives 33.3, so divisor 33 and a true rate
    // of about 30303.
    const u32 divisor = roundToU32(timebase / wanted);
    if (!tellEngine(divisor, status)) return 1;
    site.keepDivisor(divisor, status);
    if (status.code < 0) return 1; // the next try tells the engine again
    site.divisor->setCoercedValue(divisor, status);
    committedRate = timebase / divisor;
    rate.setCoercedValue(committedRate, status);
    return 0;
}

bool tUpdateRateCommittalStrategy::tellEngine(u32 divisor, tStatus2& status)
{
    u32 input = 0, output = 0;
    nQVDOSK100::tFixedSizeControlParameterBlock in(&input, sizeof input), out(&output, sizeof output);
    in.writeU32(divisor, status);
    site.task->control({site.engine, nQVUJR100::tAOTimingControllerSettings::kSetPeriod}, &in, &out, status);
    // The engine can also refuse without an error, by answering 0.
    return status.code >= 0 && out.readU32(status) != 0;
}
}
