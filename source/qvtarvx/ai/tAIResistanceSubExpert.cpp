/*
 * Checks the user's wire configuration against those that the front end offers for the usage type.
 * initialize fetches the front end's capabilities and must run first, since without them the
 * answer is 0.
 */
#include "source/qvtarvx/ai/tAIResistanceSubExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
static constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIResistanceSubExpert"};

void tAIResistanceSubExpert::initialize(const tAIChannelSite& site, tTARVAttributeMap& map, tStatus2& status)
{
    caps = site.getFrontEnd().resistance;
    addAttributes(map, status, configuration);
}

i32 tAIResistanceSubExpert::getResistanceConfiguration(const tAIMeasurement& measurement, i32 usageType,
                                                       tStatus2& status)
{
    // The 0 here is no error by itself; callers tell it from a refused configuration by the
    // status.
    if (status.code < 0 || !caps || measurement.kind != kResistanceMeasurement) return 0;
    std::span<const i32> allowed;
    if (usageType == nQVBEVA100::kResistance)
        allowed = caps->configurations;
    else if (usageType == nQVBEVA100::kResistanceThermometer)
        allowed = caps->rtdConfigurations;
    else {
        kSource.report(status, -50150, 79);
        return 0;
    }

    // The wanted value is returned unchanged or refused with the list of allowed ones. It is not
    // replaced by a similar configuration.
    const i32 wanted = configuration.getUserDesiredValue();
    if (std::ranges::find(allowed, wanted) != allowed.end()) return wanted;
    reportNotAllowed(kSource, status, 102, configuration.id, wanted,
                     std::vector<i32>(allowed.begin(), allowed.end()));
    return 0;
}
}
