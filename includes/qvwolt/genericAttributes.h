// Sets an attribute of a task, as its user does:
//
//     setTimingAttributeValue(task, channels, kSampleRate, 1000.0, status);
//     setChannelAttributeValue(task, channels, kMinimum, -5.0, status); // no channels: all of the task
//
// T: i32 (also for enumerations), u32, u64, double, tWString. The task has to be verified again after a
// change.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/iTask.h"

namespace nQVWOLT100 {
using tChannelNames = std::vector<tWString>;

// The code with the attribute's id as report item.
void reportStatusWithPropertyID(i32 propertyID, i32 code, const char* component, const char* file, u32 line,
                                tStatus2& status);
// Says in a report where the error happened, unless it says so already.
void addErrorContextIfMissing(nQVKWAL100::iStatus2Description* description, const tWString& context);
void addChannelContext(iTask* task, i32 id, const tChannelNames& channels, u32 index, tStatus2& status);

// Non-zero: the task has to be verified again. A running task hears of every call, even without a change.
template <class T> u32 setByUser(iAttribute* attribute, const T& value, tStatus2& status)
{
    auto* const typed = castToAttributeChecked<tAttribute<T>>(attribute, status);
    if (!typed) return 0;
    const bool isSet = typed->isSetByUser() && typed->getUserDesiredValue() == value;
    return isSet && !typed->committalStrategy ? 0 : typed->setValue(nQVJUV200::kSetByUser, value, status);
}
// The same, and tells the attribute's observer, which may refuse.
u32 setObservedByUser(iAttribute* attribute, const i32& value, tStatus2& status);

template <class T> void setTimingAttributeValue(iTask* task, const tChannelNames& channels, i32 id,
                                                const T& value, tStatus2& status)
{
    std::vector<iAttribute*> attributes;
    getTimingAttributePtrList(task, channels, id, attributes, status);
    for (iAttribute* attribute : attributes)
        if (setByUser(attribute, value, status)) setAttributeStateNotVerified(task, status);
}

template <class T> void setChannelAttributeValue(iTask* task, const tChannelNames& channels, i32 id,
                                                 const T& value, u32 (*set)(iAttribute*, const T&, tStatus2&),
                                                 tStatus2& status)
{
    std::vector<iAttribute*> attributes;
    std::vector<iAttributeTransaction*> transactions;
    getChannelAttributeList(task, id, channels, attributes, transactions, status);
    beginAttributeTransaction(transactions, id, status);
    tStatus2 transactionStatus = status; // what has begun ends, whatever the channels say

    u32 hasChanged = 0;
    for (u32 index = 0; index < attributes.size() && status.code >= 0; ++index) {
        hasChanged |= set(attributes[index], value, status);
        if (status.code < 0) addChannelContext(task, id, channels, index, status);
    }
    if (hasChanged) merged(status, [&](tStatus2& scratch) { setAttributeStateNotVerified(task, scratch); });

    endAttributeTransaction(transactions, id, transactionStatus);
    status.merge(transactionStatus);
}
template <class T> void setChannelAttributeValue(iTask* task, const tChannelNames& channels, i32 id,
                                                 const T& value, tStatus2& status)
{
    setChannelAttributeValue(task, channels, id, value, setByUser<T>, status);
}

// What all channels have, after a verification of the task. Where they differ: -200657 to -200659.
i32 getCommonChannelAttributeValue(iTask* task, const tChannelNames& channels, i32 id, tStatus2& status);
}
