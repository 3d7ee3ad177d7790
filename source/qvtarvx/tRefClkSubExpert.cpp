#include "source/qvtarvx/tRefClkSubExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tolerance.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/tRefClkSubExpert"};

// The rate's attribute is registered before the source's.
const tRouteSite& registered(const tRouteSite& site, iAttribute& attribute, tStatus2& status)
{
    site.attributes->add(attribute, status);
    return site;
}
}

tRefClkSubExpert::tRefClkSubExpert(const tRouteSite& site, const tTimebaseCaps& caps, tStatus2& status)
    : terminals(site.terminals),
      device(site.device),
      caps(caps),
      sourceRoute(registered(site, rate, status), nQVBEVA100::kReferenceClockSource, tOnboardDefault::refused,
                  status)
{
    rateRoute.initialize(site, status);
}

bool tRefClkSubExpert::isSource(const char16_t* terminal, tStatus2& status) const
{
    const tWString& source = sourceRoute.sourceAttribute.getUserDesiredValue();
    return terminals->isSameTerminal(source, terminal, *device, status) != 0;
}

void tRefClkSubExpert::selectFixedRate(double frequency, u32 line, tStatus2& status)
{
    if (rate.isSetByUser() && !isNearlyEqual(rate.getUserDesiredValue(), kTolerance, frequency))
        reportConflict(kSource, status, -200744, line, sourceRoute.sourceAttribute, rate);
    rate.setCoercedValue(frequency, status);
}

void tRefClkSubExpert::verify(tStatus2& status)
{
    if (status.code < 0) return;
    tTextAttribute& source = sourceRoute.sourceAttribute;
    const tWString& wanted = source.getUserDesiredValue();
    const bool isUsed = !isSource(u"None", status);
    startAnew(status, rate);
    if (isUsed && (wanted.empty() || wanted == u"OnboardClock")) {
        selectFixedRate(1.0e7, 135, status);
        source.setCoercedValue(u"10MHzRefClock", status);
    } else if (isUsed && (isSource(u"PXI_Clk10", status) || isSource(u"10MHzRefClock", status))) {
        selectFixedRate(1.0e7, 146, status);
    } else if (isUsed && isSource(u"20MHzRefClock", status)) {
        selectFixedRate(2.0e7, 155, status);
    } else if (isUsed && rate.isDefaultValueInEffect()) {
        rate.setCoercedValue(0.0, status);
        reportConflict(kSource, status, -200735, 164, source, rate);
    }

    sourceRoute.specifyInputRoute(u"RefClock", kPlainSignal, status);
    if (isUsed)
        routeRateSetting(status);
    else
        rateRoute.releaseRoute(status);
}

// A rate without a setting leaves the route as it is.
void tRefClkSubExpert::routeRateSetting(tStatus2& status)
{
    if (status.code < 0) return;
    const double frequency = rate.getCoercedValue(status);
    for (std::size_t i = 0; i < caps.referenceRates.size() && i < caps.referenceRateNames.size(); ++i) {
        if (!isNearlyEqual(frequency, kTolerance, caps.referenceRates[i])) continue;
        const std::u16string name(caps.referenceRateNames[i]);
        return rateRoute.specifySingleRoute(name, u"RefClockRate", kPlainSignal, status);
    }
}

void tRefClkSubExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    rateRoute.addCommitControlOperations(to, status);
    sourceRoute.addCommitControlOperations(to, status);
}

void tRefClkSubExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    sourceRoute.addUncommitControlOperations(to, status);
    rateRoute.addUncommitControlOperations(to, status);
}
}
