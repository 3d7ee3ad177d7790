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
        u32 key;
        tReportValue value;
    };
    std::unique_ptr<iStatus2Description> copy() const override;
    void addReportItem(u32 key, const tReportValue& value, tStatus2& status);
    bool findMatchingUsageType(u32 key) const;  // is there an item of this key
    const std::vector<tLine>& getLines() const; // for tests
private:
    std::vector<tLine> lines_;
};
}
