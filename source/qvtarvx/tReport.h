// Builds the description of an error, item by item:
//
//     kSource.report(status, -200262, 83, tReport().attribute(triggerType).attribute(sampleTimingType));
//
// An attribute gives its id and its value. A failure to add an item stays out of the status.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvjuv/tAttribute.h"
#include "platform/qvkwalp/reportKeys.h"

#include <limits>

namespace nQVUJX100 {
using enum nQVKWAL100::tReportKey;
enum tReportHeader : u32 { kConflictHeader = 86, kChannelConflictHeader = 304 };

class tReport : public nQVKWAL100::tStatus2Description {
public:
    tReport() = default;

    template <class Value> tReport& item(u32 key, const Value& value)
    {
        allocating(scratch.code, [&] {
            if constexpr (std::is_same_v<Value, tWString>)
                addReportItem(key, value.str(), scratch);
            else
                addReportItem(key, value, scratch);
        });
        return *this;
    }
    tReport& property(i32 attributeID, u32 key = kAttributeItem)
    {
        return item(key, nQVKWAL100::tPropertyIDReportable{attributeID});
    }
    tReport& value(i32 attributeID, const auto& value) { return property(attributeID).item(valueKey, value); }
    tReport& enumeration(i32 attributeID, i32 value)
    {
        return property(attributeID).item(valueKey, nQVKWAL100::tEnumPropertyReportable{attributeID, value});
    }

    // An attribute that takes part in a conflict.
    tReport& conflict(i32 attributeID, const auto& value)
    {
        return property(attributeID, kConflictItem).item(kValueItem, value);
    }
    tReport& enumConflict(i32 attributeID, i32 value)
    {
        return conflict(attributeID, nQVKWAL100::tEnumPropertyReportable{attributeID, value});
    }

    // A value outside its bounds.
    template <class Value>
    tReport& outside(i32 attributeID, const Value& value, const Value& minimum, const Value& maximum)
    {
        return property(attributeID)
            .item(kRejectedItem, value)
            .item(kMinimumItem, minimum)
            .item(kMaximumItem, maximum);
    }

    // The coerced value.
    template <class T, class S> tReport& attribute(tAttribute<T, S>& attribute)
    {
        const auto read = [&](tStatus2& reading) -> const T& { return attribute.getCoercedValue(reading); };
        return value(attribute.id, dropped(read));
    }
    template <class E> tReport& attribute(tAttributeEnum<E>& attribute)
    {
        const auto read = [&](tStatus2& reading) { return attribute.getCoercedValue(reading); };
        return enumeration(attribute.id, dropped(read));
    }

    tReport& header(u32 number)
    {
        allocating(scratch.code, [&] { addHeader(number, scratch); });
        return *this;
    }
    tReport& newLine()
    {
        allocating(scratch.code, [&] { addNewLine(scratch); });
        return *this;
    }

protected:
    explicit tReport(u32 valueKey) : valueKey(valueKey) {}

private:
    u32 valueKey = kValueItem;
    tStatus2 scratch;
};

// Attributes whose values contradict each other.
class tConflictReport : public tReport {
public:
    tConflictReport() : tReport(kConflictingValueItem) {}
};

// One line for the common case: the values of these attributes contradict each other.
template <class... Attributes> void reportConflict(const tErrorSource& source, tStatus2& status, i32 code,
                                                   u32 line, Attributes&... attributes)
{
    tConflictReport report;
    (report.attribute(attributes), ...);
    source.report(status, code, line, report);
}

// A value that differs from the one of the task's first channel.
inline void reportDisagreement(const tErrorSource& source, tStatus2& status, u32 line, i32 attributeID,
                               u32 value)
{
    if (value > static_cast<u32>(std::numeric_limits<i32>::max()))
        return source.report(status, -200106, line, tReport().value(attributeID, value));
    source.report(status, -200106, line, tReport().enumeration(attributeID, static_cast<i32>(value)));
}

// A value that is none of the allowed ones.
template <class T> void reportNotAllowed(const tErrorSource& source, tStatus2& status, u32 line,
                                         i32 attributeID, const T& value, const std::vector<T>& allowed)
{
    tReport report;
    report.property(attributeID);
    if constexpr (std::is_same_v<T, i32>)
        report.item(kRejectedItem, nQVKWAL100::tEnumPropertyReportable{attributeID, value});
    else
        report.item(kRejectedItem, value);
    source.report(status, -200077, line, report.item(kAllowedValuesItem, allowed));
}
}
