/*
 * Turns a status into one line of text: the code, then file and line where known, then the report
 * items of its description. toText walks the items, getName supplies the words for each key, and
 * tWriter prints the value according to the type the variant holds.
 */
#include "platform/qvkwalp/statusText.h"

#include "platform/qvkwalp/reportKeys.h"

#include <sstream>

namespace nSimulation {
namespace {
using namespace nQVKWAL100;

// No default: the compiler asks for the words of a new key.
const char* getWords(tReportKey key)
{
    switch (key) {
    case kChannelItem: return "channel";
    case kDeviceItem: return "device";
    case kLineItem: return "line";
    case kPartItem: return "part";
    case kSourceItem: return "source";
    case kDestinationsItem: return "to";
    case kAllowedValuesItem: return "allowed";
    case kConflictingValueItem: return "value";
    case kPhysicalChannelItem: return "physical channel";
    case kNewChannelItem: return "new channel";
    case kRejectedItem: return "refused";
    case kValidNamesItem: return "valid names";
    case kAttributeItem: return "attribute";
    case kChannelCountItem: return "channels";
    case kSamplesItem: return "samples";
    case kScanSizeItem: return "scan size";
    case kEntryCountItem: return "scan entries";
    case kMaximumEntryCountItem: return "maximum entries";
    case kTaskChannelItem: return "channel";
    case kRateItem: return "rate";
    case kValueItem: return "value";
    case kBufferSizeItem: return "buffer size";
    case kMinimumSamplesItem: return "minimum samples";
    case kWantedSamplesItem: return "samples needed";
    case kNamedPhysicalChannelItem: return "physical channel";
    case kMaximumItem: return "maximum";
    case kMinimumItem: return "minimum";
    case kMissingItem: return "missing attribute";
    case kMaximumRateItem: return "maximum rate";
    case kFIFODepthItem: return "onboard memory";
    case kScaleItem: return "scale";
    case kMeasuringChannelItem: return "measuring channel";
    case kMaximumSamplesItem: return "maximum samples";
    case kConflictItem: return "attribute";
    // These two read the same as kMinimumItem and kMaximumItem, so the text alone does not tell
    // which key was reported.
    case kLowestItem: return "minimum";
    case kHighestItem: return "maximum";
    case kAllowedModesItem: return "allowed";
    case kSecondsItem: return "seconds";
    case kMaximumAfterTriggerItem: return "maximum after the trigger";
    case kOtherFilterItem: return "other filter";
    case kUsageTypeItem: return "usage type";
    case kMaximumScansItem: return "maximum scans";
    case kProductItem: return "product";
    }
    // Reached for numbers outside the enum, since getName casts whatever key a description
    // carries.
    return nullptr;
}

// Key 3 gives "part"; key 7, which the enum lacks, gives "item 7".
std::string getName(u32 key)
{
    const char* const words = getWords(static_cast<tReportKey>(key));
    return words ? words : "item " + std::to_string(key);
}

// Visitor for tReportValue. The overloads for particular types win over the general one, so a type
// added to the variant without its own overload must work with the stream's <<.
struct tWriter {
    std::ostream& out;

    // Doubles come out with the stream's default of six significant digits: 1234567.0 becomes
    // 1.23457e+06.
    void operator()(const auto& number) const { out << number; }
    void operator()(const std::u16string& text) const
    {
        // Works by UTF-16 unit, so a character made of two units becomes two question marks.
        for (const char16_t unit : text) out << (unit < 0x80 ? static_cast<char>(unit) : '?');
    }
    template <class T> void operator()(const std::vector<T>& list) const
    {
        for (const char* separator = ""; const T& value : list) {
            // Elements go through the overloads again, so strings in a list are converted too. The
            // values 1, 2 and 3 give "1 2 3", and an empty list gives nothing.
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
    // Null both without a description and for one of another class; either way the text ends
    // before the items.
    const auto* const description = dynamic_cast<const tStatus2Description*>(status.getDescription());
    if (!description) return out.str();
    for (const char* separator = ": "; const tStatus2Description::tLine& line : description->getLines()) {
        // Headers and line breaks are left out and do not use up a separator. Code -50103 with a
        // source pfi0 and a destination ai/starttrigger gives "-50103: source pfi0, to
        // ai/starttrigger".
        if (line.kind != tStatus2Description::tLine::item) continue;
        out << separator << getName(line.key) << ' ';
        std::visit(tWriter{out}, line.value);
        separator = ", ";
    }
    return out.str();
}
}
