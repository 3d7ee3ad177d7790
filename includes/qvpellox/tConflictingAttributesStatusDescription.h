// Lists the attributes of a task whose values contradict each other, each with its value.
#pragma once

#include "platform/qvkwalp/reportKeys.h"
#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJR100::nQVPELLOX_1_0 {
class tConflictingAttributesStatusDescription : public nQVKWAL100::tStatus2Description {
public:
    void addEnumAttribute(i32 attributeID, i32 value)
    {
        add(attributeID, nQVKWAL100::tEnumPropertyReportable{attributeID, value});
    }
    void addU32Attribute(i32 attributeID, u32 value) { add(attributeID, value); }
    void addDoubleAttribute(i32 attributeID, double value) { add(attributeID, value); }
    void addStringAttribute(i32 attributeID, const std::u16string& value) { add(attributeID, value); }

    // What went wrong while items were added; it stays out of the status that the description goes to.
    const tStatus2& getStatus() const { return status; }

private:
    template <class T> void add(i32 attributeID, const T& value)
    {
        using enum nQVKWAL100::tReportKey;
        allocating(status.code, [&] {
            addReportItem(kAttributeItem, nQVKWAL100::tPropertyIDReportable{attributeID}, status);
            addReportItem(kConflictingValueItem, value, status);
        });
    }

    tStatus2 status;
};
}
