#include "source/qvtarvx/ai/tAIFilterSubExpert.h"

#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
static constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIFilterSubExpert"};

void tAIFilterSubExpert::initialize(const tAIChannelSite& site, tTARVAttributeMap& map, tStatus2& status)
{
    frontEnd = &site.getFrontEnd();
    addAttributes(map, status, enable, frequency);
}

u32 tAIFilterSubExpert::getFilterIndex(tStatus2& status)
{
    if (status.code < 0 || !enable.getCoercedValue(status)) return 0;
    const double wanted = frequency.getCoercedValue(status);
    const auto fitting =
        std::ranges::find_if(frontEnd->filters, [=](double filter) { return wanted <= filter; });
    return fitting == frontEnd->filters.end() ? 0 : static_cast<u32>(fitting - frontEnd->filters.begin()) + 1;
}

void tAIFilterSubExpert::checkFilterEnable(bool isFirst, u32& shared, tStatus2& status)
{
    if (status.code < 0 || !frontEnd->hasScanList) return;
    const u32 wanted = enable.getCoercedValue(status);
    if (isFirst)
        shared = wanted;
    else if (wanted != shared)
        reportDisagreement(kSource, status, 147, enable.id, wanted);
}
}
