#include "includes/qvwolt/genericAttributes.h"

#include "platform/qvkwalp/reportKeys.h"

#include <algorithm>
#include <optional>

namespace nQVWOLT100 {
using enum nQVKWAL100::tReportKey;

void reportStatusWithPropertyID(i32 propertyID, i32 code, const char* component, const char* file, u32 line,
                                tStatus2& status)
{
    nQVKWAL100::tStatus2Description description;
    tStatus2 scratch;
    description.addReportItem(kAttributeItem, nQVKWAL100::tPropertyIDReportable{propertyID}, scratch);
    if (scratch.code < 0) return status.merge(scratch);
    status.setCodeWithDescription(code, &description, component, file, line);
}

void addErrorContextIfMissing(nQVKWAL100::iStatus2Description* description, const tWString& context)
{
    auto* const items = dynamic_cast<nQVKWAL100::tStatus2Description*>(description);
    if (!items || items->findMatchingUsageType(kChannelItem) || items->findMatchingUsageType(kDeviceItem))
        return;
    tStatus2 scratch;
    allocating(scratch.code, [&] { items->addReportItem(kChannelItem, context.str(), scratch); });
}

void addChannelContext(iTask* task, i32 id, const tChannelNames& channels, u32 index, tStatus2& status)
{
    tWString context;
    dropped([&](tStatus2& scratch) {
        getChannelAttributeErrorContext(task, id, channels, index, context, scratch);
    });
    addErrorContextIfMissing(status.getDescription(), context);
}

u32 setObservedByUser(iAttribute* attribute, const i32& value, tStatus2& status)
{
    auto* const observable = castToAttribute<tAttributeObservable<i32>>(attribute);
    if (!observable || !observable->observer) return setByUser(attribute, value, status);
    const tAttributeObservable<i32> previous = *observable;
    u32 hasChanged = observable->_setValue(nQVJUV200::kSetByUser, value, status);
    if (hasChanged) observable->observer->onAttributeChanged(&previous, observable, status);
    if (status.code >= 0 && observable->committalStrategy)
        hasChanged = observable->_invokeCommittalStrategy(status);
    if (status.code >= 0) return hasChanged;
    merged(status, [&](tStatus2& scratch) { observable->restoreFrom(previous, scratch); });
    return 0;
}

i32 getCommonChannelAttributeValue(iTask* task, const tChannelNames& channels, i32 id, tStatus2& status)
{
    constexpr struct {
        i32 code;
        u32 line;
    } kDiffer[] = {{-200658, 200}, {-200659, 206}, {-200657, 212}}; // by the number of names: 0, 1, more
    std::vector<iAttribute*> attributes;
    std::vector<iAttributeTransaction*> transactions;
    verifyAttributes(task, status);
    getChannelAttributeList(task, id, channels, attributes, transactions, status);

    std::optional<i32> common;
    for (iAttribute* attribute : attributes) {
        auto* const typed = castToAttributeChecked<tAttribute<i32>>(attribute, status);
        const i32 value = typed ? typed->getCoercedValue(status) : 0;
        if (status.code < 0) return 0;
        if (value != common.value_or(value)) {
            const auto& [code, line] = kDiffer[std::min<std::size_t>(channels.size(), 2)];
            reportStatusWithPropertyID(id, code, "qvujrp", "includes/qvwolt/genericAttributes", line, status);
            return 0;
        }
        common = value;
    }
    return common.value_or(0);
}
}
