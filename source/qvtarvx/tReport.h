// Builds the description of an error, item by item:
//
//     kSource.report(status, -200262, 83, tReport().attribute(triggerType).attribute(sampleTimingType));
//
// An attribute gives its id (43) and its value (83). A failure to add an item stays out of the status.
#pragma once

#include "includes/qvjuv/tAttribute.h"

namespace nQVUJX100 {
enum tReportKey : u32 {
    kChannelItem = 0,
    kSourceItem = 5,
    kConflictingValueItem = 25,
    kRejectedItem = 36,
    kAttributeItem = 43,
    kRateItem = 81,
    kValueItem = 83,
    kMaximumItem = 115,
    kMinimumItem = 116,
};

class tReport : public nQVKWAL100::tStatus2Description {
public:
    tReport() = default;
    std::unique_ptr<iStatus2Description> copy() const override { return std::make_unique<tReport>(*this); }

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
        const auto read = [&](tStatus2& status) -> const T& { return attribute.getCoercedValue(status); };
        return value(attribute.id, dropped(read));
    }
    template <class E> tReport& attribute(tAttributeEnum<E>& attribute)
    {
        const auto read = [&](tStatus2& status) { return attribute.getCoercedValue(status); };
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

// Attributes whose values contradict each other (43 and 25).
class tConflictReport : public tReport {
public:
    tConflictReport() : tReport(kConflictingValueItem) {}
};

// One line for the common case: the values of these attributes contradict each other.
template <class Source, class... Attributes>
void reportConflict(const Source& source, tStatus2& status, i32 code, u32 line, Attributes&... attributes)
{
    tConflictReport report;
    (report.attribute(attributes), ...);
    source.report(status, code, line, report);
}
}
