#include "platform/qvkwalp/tStatus2Description.h"

#include "platform/qvkwalp/tStatus2.h"

#include <algorithm>

namespace nQVKWAL100 {
// What derives from this class only fills it in other ways, so the lines are all there is to copy.
std::unique_ptr<iStatus2Description> tStatus2Description::copy() const
{
    auto copied = std::make_unique<tStatus2Description>();
    copied->lines_ = lines_;
    return copied;
}

void tStatus2Description::addReportItem(u32 key, const tReportValue& value, tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code, [&] { lines_.push_back({key, value}); });
}

bool tStatus2Description::findMatchingUsageType(u32 key) const
{
    return std::ranges::find(lines_, key, &tLine::key) != lines_.end();
}

const std::vector<tStatus2Description::tLine>& tStatus2Description::getLines() const
{
    return lines_;
}
}
