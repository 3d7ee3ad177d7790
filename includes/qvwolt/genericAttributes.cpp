#include "includes/qvwolt/genericAttributes.h"

namespace nQVWOLT100 {
namespace {
enum tReportItem : u32 { kContext = 0, kOtherContext = 1, kProperty = 43 };
}

void reportStatusWithPropertyID(i32 propertyID, i32 code, const char* component, const char* file, u32 line,
                                tStatus2& status)
{
    nQVKWAL100::tStatus2Description description;
    tStatus2 scratch;
    description.addReportItem(kProperty, nQVKWAL100::tPropertyIDReportable{propertyID}, scratch);
    if (scratch.code < 0) return status.merge(scratch);
    status.setCodeWithDescription(code, &description, component, file, line);
}

void addErrorContextIfMissing(nQVKWAL100::iStatus2Description* description, const tWString& context)
{
    auto* const items = dynamic_cast<nQVKWAL100::tStatus2Description*>(description);
    if (!items || items->findMatchingUsageType(kContext) || items->findMatchingUsageType(kOtherContext))
        return;
    tStatus2 scratch;
    allocating(scratch.code, [&] { items->addReportItem(kContext, context.str(), scratch); });
}

void addChannelContext(iTask* task, i32 id, const tChannelNames& channels, u32 index, tStatus2& status)
{
    tWString context;
    dropped([&](tStatus2& scratch) {
        getChannelAttributeErrorContext(task, id, channels, index, context, scratch);
    });
    addErrorContextIfMissing(status.getDescription(), context);
}
}
