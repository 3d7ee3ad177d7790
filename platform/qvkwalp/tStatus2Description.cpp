#include "platform/qvkwalp/tStatus2Description.h"

#include "platform/qvkwalp/tStatus2.h"

#include <algorithm>

namespace nQVKWAL100 {
// What a value holds is copied first, then moved into place: a variant of GCC 12 that runs out of memory
// while it copies itself crashes.
static tReportValue copyOf(const tReportValue& value)
{
    return std::visit([](auto held) { return tReportValue(std::move(held)); }, value);
}

// What derives from this class only fills it in other ways, so the lines are all there is to copy.
std::unique_ptr<iStatus2Description> tStatus2Description::copy() const
{
    auto copied = std::make_unique<tStatus2Description>();
    for (const tLine& line : lines_) copied->lines_.push_back({line.kind, line.key, copyOf(line.value)});
    return copied;
}

void tStatus2Description::addHeader(u32 header, tStatus2& status)
{
    add({tLine::header, header, {}}, status);
}

void tStatus2Description::addNewLine(tStatus2& status)
{
    add({tLine::newLine, 0, {}}, status);
}

void tStatus2Description::addReportItem(u32 key, const tReportValue& value, tStatus2& status)
{
    if (status.code >= 0)
        allocating(status.code, [&] { lines_.push_back({tLine::item, key, copyOf(value)}); });
}

void tStatus2Description::add(const tLine& line, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { lines_.push_back(line); });
}

bool tStatus2Description::findMatchingUsageType(u32 key) const
{
    return std::ranges::any_of(
        lines_, [=](const tLine& line) { return line.kind == tLine::item && line.key == key; });
}

const std::vector<tStatus2Description::tLine>& tStatus2Description::getLines() const
{
    return lines_;
}
}
