// Report items attached to a status.
#pragma once

#include "platform/qvkwalp/tReportValue.h"

#include <memory>
#include <vector>

namespace nQVKWAL100 {
class tStatus2;
class iStatus2Description {
public:
    virtual ~iStatus2Description() = default;
    virtual std::unique_ptr<iStatus2Description> copy() const = 0;
};

class tStatus2Description : public iStatus2Description {
public:
    struct tLine {
        enum tKind : u32 { item, header, newLine } kind;
        u32 key; // of an item or a header
        tReportValue value;
    };
    std::unique_ptr<iStatus2Description> copy() const override;
    void addHeader(u32 header, tStatus2& status);
    void addNewLine(tStatus2& status);
    void addReportItem(u32 key, const tReportValue& value, tStatus2& status);
    bool findMatchingUsageType(u32 key) const;  // is there an item of this key
    const std::vector<tLine>& getLines() const; // for tests
private:
    void add(const tLine& line, tStatus2& status);
    std::vector<tLine> lines_;
};
}
