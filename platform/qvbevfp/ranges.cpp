/*
 * Checks attribute values against descriptors of what is allowed. The type of a descriptor selects
 * one of six shared range objects, and the caller then hands the same descriptor to coerce
 * together with the value. The value passes as it is, is rounded to a member of a list, or is
 * refused with a report that names the attribute, the value and what would have been allowed.
 */
#include "platform/qvbevfp/ranges.h"

#include "platform/qvkwalp/reportKeys.h"

#include <algorithm>

namespace nQVJUV200 {
namespace {
using enum nQVKWAL100::tReportKey;

// Together with the template below this lets refuse treat texts and numbers alike: a text is
// reported as the string it holds, a number as itself. For a tWString the compiler prefers this
// one, as it is no template.
const std::u16string& reportable(const tWString& text)
{
    return text.str();
}
template <class T> const T& reportable(const T& number)
{
    return number;
}

// Each kind of range passes in a function that adds its own items, bounds or a list, after the
// attribute and the value.
template <class Value, class AddBounds>
void refuse(i32 attributeID, const Value& value, AddBounds&& addBounds, tStatus2& status)
{
    nQVKWAL100::tStatus2Description description;
    // The details are gathered under a scratch status, so trouble with them does not replace the
    // -200077 that is set below.
    dropped([&](tStatus2& scratch) {
        allocating(scratch.code, [&] {
            description.addReportItem(kAttributeItem, nQVKWAL100::tPropertyIDReportable{attributeID},
                                      scratch);
            description.addReportItem(kRejectedItem, reportable(value), scratch);
            addBounds(description, scratch);
        });
    });
    status.setCodeWithDescription(-200077, &description, "qvbevfp", "tRange", 0);
}

template <class T> class tContinuousRange : public iRange<T> {
public:
    void coerce(T& value, i32 attributeID, const void* coercionWord, tStatus2& status) const override
    {
        if (status.code < 0) return;
        // The cast cannot be checked. The descriptor has to be the one whose type selected this
        // object in tRangeFactory.
        const auto& range = *static_cast<const tContinuousRangeFlyweight<T>*>(coercionWord);
        // Both bounds belong to the range: from 0 to 10, the value 10 passes and 10.5 is refused.
        if (value >= range.minimum && value <= range.maximum) return; // never true of NaN
        const auto addBounds = [&](auto& description, tStatus2& scratch) {
            description.addReportItem(kMinimumItem, range.minimum, scratch);
            description.addReportItem(kMaximumItem, range.maximum, scratch);
        };
        refuse(attributeID, value, addBounds, status);
    }
};

// Lists of double words exist for numbers and texts only; unsigned lists are reported as signed ones.
template <class T> struct tReportedList {
    using type = std::vector<i32>;
};
template <> struct tReportedList<double> {
    using type = std::vector<double>;
};
template <> struct tReportedList<const char16_t*> {
    using type = std::vector<std::u16string>;
};

// R is the type of the value and T that of the stored members. They differ for texts, where the
// list holds plain character pointers.
template <class R, class T> class tDiscreteRange : public iRange<R> {
public:
    void coerce(R& value, i32 attributeID, const void* coercionWord, tStatus2& status) const override
    {
        if (status.code < 0) return;
        const auto& range = *static_cast<const tDiscreteRangeFlyweight<T>*>(coercionWord);
        const T* const end = range.values + range.count;
        // R(member) turns a stored text into a tWString, so contents are compared and not
        // addresses.
        if (std::any_of(range.values, end, [&](const T& member) { return value == R(member); })) return;
        // Only numbers can be rounded. With `if constexpr`, round is not even instantiated for
        // texts.
        if constexpr (std::is_arithmetic_v<R>) {
            // Equal b and c mean members only. The second test is false for NaN alone: round would
            // skip no member for it and so put the smallest or the largest in its place.
            if (range.b != range.c && value == value) return round(value, range);
        }
        const auto addList = [&](auto& description, tStatus2& scratch) {
            description.addReportItem(kAllowedValuesItem, typename tReportedList<T>::type(range.values, end),
                                      scratch);
        };
        refuse(attributeID, value, addList, status);
    }

private:
    static void round(R& value, const tDiscreteRangeFlyweight<T>& range)
    {
        // (0, 2, 1) has b above c and rounds up.
        const bool up = range.b > range.c;
        const T* nearest = nullptr;
        for (const T* member = range.values; member != range.values + range.count; ++member) {
            // Skips the members on the wrong side of the value. With 1, 5 and 10, the value 3
            // becomes 5 when rounding up and 1 when rounding down. The whole list is searched, so
            // it needs no order.
            if (up ? *member < value : *member > value) continue;
            if (!nearest || (up ? *member < *nearest : *member > *nearest)) nearest = member;
        }
        // Rounding 12 up in that list finds no member, so the value stays 12.
        if (nearest) value = *nearest;
    }
};

// These hold no data, so one object of each kind serves all attributes.
const tContinuousRange<u32> kContinuousU32;
const tContinuousRange<double> kContinuousDouble;
const tDiscreteRange<i32, i32> kDiscreteI32;
const tDiscreteRange<u32, u32> kDiscreteU32;
const tDiscreteRange<double, double> kDiscreteDouble;
const tDiscreteRange<tWString, const char16_t*> kDiscreteText;

template <class R> iRange<R>* unlessFailed(const iRange<R>& range, const tStatus2& status)
{
    // The cast only fits the pointer to the factory's signature: coerce is const and changes
    // nothing in the object. The objects are static, so a caller must not delete what it gets.
    return status.code < 0 ? nullptr : const_cast<iRange<R>*>(&range);
}
}

// The descriptor has no name because only its type counts, to choose the overload. Its bounds are
// first read in coerce.
iRange<u32>* tRangeFactory::getRangeInstancePtr(const tContinuousRangeFlyweight<u32>&, tStatus2& status)
{
    return unlessFailed<u32>(kContinuousU32, status);
}
iRange<double>* tRangeFactory::getRangeInstancePtr(const tContinuousRangeFlyweight<double>&, tStatus2& status)
{
    return unlessFailed<double>(kContinuousDouble, status);
}
iRange<i32>* tRangeFactory::getRangeInstancePtr(const tDiscreteRangeFlyweight<i32>&, tStatus2& status)
{
    return unlessFailed<i32>(kDiscreteI32, status);
}
iRange<u32>* tRangeFactory::getRangeInstancePtr(const tDiscreteRangeFlyweight<u32>&, tStatus2& status)
{
    return unlessFailed<u32>(kDiscreteU32, status);
}
iRange<double>* tRangeFactory::getRangeInstancePtr(const tDiscreteRangeFlyweight<double>&, tStatus2& status)
{
    return unlessFailed<double>(kDiscreteDouble, status);
}
iRange<tWString>* tRangeFactory::getRangeInstancePtr(const tDiscreteRangeFlyweight<const char16_t*>&,
                                                     tStatus2& status)
{
    return unlessFailed<tWString>(kDiscreteText, status);
}
}
