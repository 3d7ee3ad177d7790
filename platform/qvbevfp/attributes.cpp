/*
 * Names an attribute in error reports and hands a change or a refresh to its strategy, if one is
 * linked. A failed status skips the strategies and makes the id 0.
 */
#include "platform/qvbevfp/attributes.h"

#include "platform/qvkwalp/reportKeys.h"

namespace nQVJUV200 {
i32 tAttributeBase::getID(tStatus2& status) const
{
    return status.code < 0 ? 0 : id;
}

void tAttributeBase::setStatusAndDescription(i32 code, tStatus2& status, const char* component,
                                             const char* file) const
{
    nQVKWAL100::tStatus2Description description;
    dropped([&](tStatus2& scratch) {
        description.addReportItem(nQVKWAL100::kAttributeItem, nQVKWAL100::tPropertyIDReportable{id}, scratch);
    });
    status.setCodeWithDescription(code, &description, component, file, 0);
}

u32 tAttributeBase::_invokeCommittalStrategy(tStatus2& status)
{
    // 0 can mean that nothing needs verifying again, that no strategy is linked or that status had
    // already failed.
    return status.code >= 0 && committalStrategy ? committalStrategy->commit(this, status) : 0;
}

void tAttributeBase::_invokeRetrievalStrategy(tStatus2& status)
{
    if (status.code >= 0 && retrievalStrategy) retrievalStrategy->retrieve(this, status);
}
}
