// Sets and reads the attributes of a task, as its user does:
//
//     setTiming(task, kSampleRate, 1000.0, status);
//     setChannels(task, kMaximum, 5.0, {u"Dev1/ai0"}, status); // without names: all of the task
//     task.verify(status);                                     // start does so, too
//     const double rate = getTiming<double>(task, kSampleRate, status); // what the board does
//
// A value has the attribute's own type:
//
//     i32       names from attributeEnums.h: kFinite
//     u32       sizes of buffers, pretrigger samples, divisors; switches: 0u and 1u
//     u64       kSamplesPerChannel
//     double    rates, frequencies, times, limits, levels: 1000.0
//     tWString  terminals and channels; a literal will do: u"PFI0"
//
// Exports and the lines of change detection are lists, even of one name: std::vector<tWString>{u"PFI5"}.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/tTask.h"

namespace nQVTEQ100 {
// ------------------------------------------------------------------------------------------ one attribute

// The observer hears of the change before the task does, and may refuse it.
template <class T, class S>
u32 setObserved(tAttributeObservable<T, S>& attribute, const T& value, tStatus2& status)
{
    tAttributeObservable<T, S> previous;
    if (!allocating(status.code, [&] { previous = attribute; })) return 0;
    u32 isChanged = attribute._setValue(nQVJUV200::kSetByUser, value, status);
    if (isChanged) attribute.observer->onAttributeChanged(&previous, &attribute, status);
    if (attribute.committalStrategy) isChanged = attribute._invokeCommittalStrategy(status);
    if (status.code >= 0) return isChanged;
    dropped([&](tStatus2& scratch) { attribute.restoreFrom(previous, scratch); });
    return 0;
}

template <class T, class S>
void setByUser(tTask& task, tAttribute<T, S>& attribute, const T& value, tStatus2& status)
{
    const bool isSet = attribute.isSetByUser() && attribute.getUserDesiredValue() == value;
    if (status.code < 0 || (isSet && !attribute.committalStrategy)) return;
    auto* const observable = castToAttribute<tAttributeObservable<T, S>>(&attribute);
    const u32 isChanged = observable && observable->observer
                              ? setObserved(*observable, value, status)
                              : attribute.setValue(nQVJUV200::kSetByUser, value, status);
    if (isChanged) task.setNotVerified(status); // or the next run would have the old value
}

// Calls the work with the attribute as what it is: texts are of two kinds.
template <class T, class F> void withTyped(iAttribute* attribute, tStatus2& status, F&& work)
{
    if constexpr (std::is_same_v<T, tWString>)
        if (auto* const name = castToAttribute<tNameAttribute>(attribute)) return work(*name);
    if (auto* const typed = castToAttributeChecked<tAttribute<T>>(attribute, status)) work(*typed);
}
template <class T> void setAttribute(tTask& task, iAttribute* attribute, const T& value, tStatus2& status)
{
    withTyped<T>(attribute, status, [&](auto& typed) { setByUser(task, typed, value, status); });
}
void setAttribute(tTask&, iAttribute*, const char16_t* value, tStatus2&); // a literal
template <class T> T getAttribute(iAttribute* attribute, tStatus2& status)
{
    T value{};
    withTyped<T>(attribute, status, [&](auto& typed) {
        allocating(status.code, [&] { value = typed.getCoercedValue(status); });
    });
    return value;
}

// ------------------------------------------------------------------------------------- those of the task

template <class T> void setTiming(tTask& task, i32 id, const T& value, tStatus2& status)
{
    std::vector<iAttribute*> found;
    task.getTimingAttributes(id, found, status);
    for (iAttribute* attribute : found) setAttribute(task, attribute, value, status);
}
void nameChannel(const tWString& name, tStatus2& status); // in the description of an error
template <class T>
void setChannels(tTask& task, i32 id, const T& value, const std::vector<tWString>& names, tStatus2& status)
{
    std::vector<iAttribute*> found;
    std::vector<iAttributeTransaction*> transactions;
    task.getChannelAttributes(id, names, found, transactions, status);
    for (u32 index = 0; index < found.size() && status.code >= 0; ++index) {
        setAttribute(task, found[index], value, status);
        if (status.code < 0) nameChannel(names.empty() ? task.getChannelName(index) : names[index], status);
    }
}
template <class T> void setDevice(tTask& task, i32 id, const T& value, tStatus2& status)
{
    setAttribute(task, task.getDeviceAttribute(id, status), value, status);
}

template <class T> T getTiming(tTask& task, i32 id, tStatus2& status)
{
    std::vector<iAttribute*> found;
    task.getTimingAttributes(id, found, status);
    return getAttribute<T>(found.empty() ? nullptr : found[0], status);
}
template <class T> T getChannel(tTask& task, i32 id, const tWString& name, tStatus2& status)
{
    std::vector<iAttribute*> found;
    std::vector<iAttributeTransaction*> transactions;
    task.getChannelAttributes(id, {name}, found, transactions, status);
    return getAttribute<T>(found.empty() ? nullptr : found[0], status);
}
template <class T> T getDevice(tTask& task, i32 id, tStatus2& status)
{
    return getAttribute<T>(task.getDeviceAttribute(id, status), status);
}
}
