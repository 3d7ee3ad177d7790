// Keys of the items in error reports, beyond those of tReport.h.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvx/tReport.h"

#include <limits>

namespace nQVUJX100 {
enum tReportItem : u32 {
    kDeviceItem = 1,
    kAllowedValuesItem = 19,
    kPhysicalChannelItem = 30,
    kNewChannelItem = 31,
    kValidNamesItem = 42,
    kChannelCountItem = 51,
    kEntryCountItem = 67,
    kMaximumEntryCountItem = 68,
    kSharedPhysicalChannelItem = 108,
    kMeasuringChannelItem = 148,
    kConflictItem = 166, // an attribute that takes part in a conflict
    kUsageTypeItem = 238,
};
enum tReportHeader : u32 { kConflictHeader = 86, kChannelConflictHeader = 304 };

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

// An attribute that takes part in a conflict, on a line of its own.
inline tReport& addConflict(tReport& report, i32 attributeID, const auto& value)
{
    return report.newLine().property(attributeID, kConflictItem).item(kValueItem, value);
}
template <class E> tReport& addConflict(tReport& report, const tAttributeEnum<E>& attribute)
{
    return addConflict(report, attribute.id,
                       nQVKWAL100::tEnumPropertyReportable{attribute.id, attribute.getUserDesiredValue()});
}
}
