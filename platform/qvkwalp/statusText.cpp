#include "platform/qvkwalp/statusText.h"

#include <sstream>

namespace nSimulation {
namespace {
using namespace nQVKWAL100;

// What the keys of report items mean, as far as users often meet them.
std::string getName(const tStatus2Description::tLine& item)
{
    constexpr struct {
        u32 key;
        const char* name;
    } kNames[] = {{0, "channel"},  {1, "device"},    {2, "part"},     {5, "source"},   {6, "to"},
                  {19, "allowed"}, {25, "value"},    {30, "channel"}, {36, "refused"}, {81, "rate"},
                  {83, "value"},   {115, "maximum"}, {116, "minimum"}};
    if (std::holds_alternative<tPropertyIDReportable>(item.value)) return "attribute";
    for (const auto& [key, name] : kNames)
        if (key == item.key) return name;
    return "item " + std::to_string(item.key);
}

struct tWriter {
    std::ostream& out;

    void operator()(const auto& number) const { out << number; }
    void operator()(const std::u16string& text) const
    {
        for (const char16_t unit : text) out << (unit < 0x80 ? static_cast<char>(unit) : '?');
    }
    template <class T> void operator()(const std::vector<T>& list) const
    {
        for (const char* separator = ""; const T& value : list) {
            out << separator;
            (*this)(value);
            separator = " ";
        }
    }
    void operator()(const tGUID& guid) const { out << guid.toString(); }
    void operator()(const tPropertyIDReportable& attribute) const { out << attribute.attributeID; }
    void operator()(const tEnumPropertyReportable& attribute) const { out << attribute.value; }
};
}

std::string toText(const tStatus2& status)
{
    std::ostringstream out;
    out << status.code;
    if (*status.getFile()) out << " from " << status.getFile();
    if (status.getLine()) out << ", line " << status.getLine();
    const auto* const description = dynamic_cast<const tStatus2Description*>(status.getDescription());
    if (!description) return out.str();
    for (const char* separator = ": "; const tStatus2Description::tLine& line : description->getLines()) {
        if (line.kind != tStatus2Description::tLine::item) continue;
        out << separator << getName(line) << ' ';
        std::visit(tWriter{out}, line.value);
        separator = ", ";
    }
    return out.str();
}
}
