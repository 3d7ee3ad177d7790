/*
 * Collects the filter requests of counter tasks, at most one for each line, and hands them to the
 * settings of the filters. requestLineFilter turns a terminal into a line and a pulse width into a
 * filter, then addRequest compares the result with what is already requested and committed.
 * commitFilterSettings gives the whole list to each filter and remembers it as committed, which
 * decides what later requests may change. initialize comes first; while board is null, line
 * lookups and commits fail with -50004.
 */
#include "source/qvtarvx/dravik/tDravikLineFilterExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tolerance.h"
#include "includes/qvpellox/mxa/nString.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "platform/qvwev2p/iPrimitiveSettingsManager.h"
#include "platform/qvwev2p/iTerminalUtilities.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/tReport.h"

#include <algorithm>
#include <cctype>
#include <charconv>

namespace nQVUJX100 {
using namespace nQVUJR100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/dravik/tDravikLineFilterExpert"};

// In the order of the pulse widths that a board allows.
constexpr tLineFilter kFilters[] = {kNoFilter, kLargeFilter, kMediumFilter, kSmallFilter};

// The value of the setting is the index, so the texts must keep the order of those values; 4 and
// above give "Illegal". The texts serve the conflict report in addRequest.
const char16_t* getText(u32 filter)
{
    constexpr const char16_t* kTexts[] = {u"No Filter", u"1.25e-007", u"6.425e-006", u"0.00256"};
    return filter < std::size(kTexts) ? kTexts[filter] : u"Illegal";
}

u32 readProductID(const tGUID& device, iTaskFacade* task, tStatus2& status)
{
    auto* const host = nQVBRQ100::strictCast<nQVWEV220::iPrimitiveSettingsManager>(task, status.code);
    if (!host) return 0;
    tWString wideName;
    std::string name;
    // The name is fetched when the host has a nonzero identifier; with 0 it stays empty and goes
    // to the driver call like that.
    if (host->getHostIdentifier(status)) host->getHostName(wideName, status);
    {
        tLocalStatusRecord record(status);
        wideToNarrow(wideName.str(), name, 0, record);
    }
    // The driver writes its answer straight into this variable; it stays 0 when nothing is
    // written.
    u32 productID = 0;
    nQVDOSK100::tFixedSizeControlParameterBlock answer(&productID, sizeof productID);
    nQVDOSK120::tDriverBroker::controlDriver(device, name, tDriver::kGetProductID, nullptr, &answer, status);
    return productID;
}

// The number at the end of a name; the largest when there is none.
u32 getTrailingNumber(std::string_view name)
{
    // For "PFI12" the last character that is no digit is at 2, so parsing starts at 3 and gives
    // 12. For "PFI" the range is empty, and from_chars leaves the number as it is, as it does when
    // the digits overflow. The largest value then fails the comparison with the line count in
    // getFilterLine.
    u32 number = 0xFFFFFFFF;
    const std::size_t digits = name.find_last_not_of("0123456789") + 1;
    std::from_chars(name.data() + digits, name.data() + name.size(), number);
    return number;
}
}

void tDravikLineFilterExpert::initialize(const tGUID& newDevice, u32 filterCount, iTaskFacade* task,
                                         nQVWEV220::iTerminalUtilities* newTerminals, tStatus2& status)
{
    if (status.code < 0) return;
    device = newDevice;
    terminals = newTerminals;
    allocating(status.code, [&] {
        const u32 productID = readProductID(device, task, status);
        const auto* const record = status.code < 0 ? nullptr : findCapabilityRecord(productID, status.code);
        // Built at full size before any element is set up, so no later growth moves an element
        // that is already in use.
        filters = decltype(filters)(filterCount);
        for (u32 i = 0; i < filterCount; ++i)
            setUpSettings({task, device, {2, 0}},
                          {{filters[i], nPrimitiveName::tDravikLineFilterPrimitive,
                            "nQVUJR100::tDravikLineFilterSupervisor", static_cast<i32>(i)}},
                          status);
        // Stays null after a failure above, which getFilterLine and commitFilterSettings turn into
        // -50004.
        if (status.code >= 0) board = record;
    });
}

// --- lines

u32 tDravikLineFilterExpert::getFilterLine(const tWString& terminal, u32& line, u32& kind, tStatus2& status)
{
    if (status.code >= 0 && !board) status.code = -50004;
    tGUID owner;
    std::string name;
    if (status.code >= 0) terminals->getTerminalDeviceAndName(terminal, device, owner, name, status);
    if (status.code < 0) return 0;
    // Slot terminals are tried before the name is examined, because names such as "Slot5/MISO"
    // match none of the prefixes below. Their lines count as PFI lines.
    if (board->chassis && !board->chassis->hasNoSlotTerminals && getSlotLine(terminal, line, status)) {
        kind = kPFILine;
        return 1;
    }
    // The shortest name is "PFI" with one digit, the longest "PXI_TRIG" with one digit. That is
    // why a PXI_TRIG name must have exactly 9 characters, which rules out a missing or a second
    // digit.
    constexpr std::size_t kShortest = 4, kLongest = 9;
    if (owner != device || name.size() < kShortest || name.size() > kLongest || board->lineGroups.empty())
        return 0;
    // Makes the prefixes independent of case. The unsigned parameter matters, as toupper is
    // undefined for negative values other than EOF.
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::toupper(c); });
    const bool isPFI = name.starts_with("PFI");
    const bool isBackplane =
        name.starts_with("KLAV") || (name.size() == kLongest && name.starts_with("PXI_TRIG"));
    if (!isPFI && !isBackplane) return 0;
    const tLineGroupCaps& lines = board->lineGroups.front();
    line = getTrailingNumber(name);
    kind = isPFI ? kPFILine : kKLAVLine;
    // With 16 PFI lines "PFI15" gives 1 and "PFI16" gives 0. line and kind are written in both
    // cases, so callers must go by the result.
    return line < (isPFI ? lines.pfiLineCount : lines.klavLineCount);
}

// Boards in a chassis have their filters on the lines of its slots.
u32 tDravikLineFilterExpert::getSlotLine(const tWString& terminal, u32& line, tStatus2& status) const
{
    static constexpr const char16_t* kTerminals[] = {
        u"Slot5/Oversample", u"Slot5/Trigger",    u"Slot5/Ready", u"Slot5/Convert",
        u"Slot5/Func",       u"Slot5/CartSelect", u"Slot5/MISO",  u"Slot5/MOSI",
        u"Slot6/Oversample", u"Slot6/Trigger",    u"Slot6/Ready", u"Slot6/Convert",
        u"Slot6/Func",       u"Slot6/CartSelect", u"Slot6/MISO",  u"Slot6/MOSI",
    };
    // The position in the table is the line number, so the order must stay: "Slot5/Oversample" is
    // 0, "Slot6/Oversample" 8 and "Slot6/MOSI" 15. Without a match line ends at 16.
    for (line = 0; line < std::size(kTerminals); ++line)
        if (terminals->isSameTerminal(terminal, kTerminals[line], device, status)) return 1;
    return 0;
}

// --- requests

void tDravikLineFilterExpert::requestLineFilter(iAttribute* terminal, iAttribute* enable,
                                                iAttribute* minimumPulseWidth, iAttribute* unsupported,
                                                tStatus2& status)
{
    auto* const name = castToAttributeChecked<tTextAttribute>(terminal, status);
    auto* const isEnabled = castToAttributeChecked<tAttribute<u32>>(enable, status);
    auto* const other = castToAttributeChecked<tAttribute<u32>>(unsupported, status);
    if (status.code < 0) return;
    if (other->isSetByUser())
        return kSource.report(status, -200197, 140, tReport().item(kDeviceItem, device).property(other->id));

    tEntry request;
    const bool isWanted = isEnabled->getCoercedValue(status) != 0;
    if (!getFilterLine(name->getCoercedValue(status), request.line, request.kind, status)) {
        // A terminal without a filter line is an error when a filter is wanted; otherwise there is
        // nothing to record.
        if (isWanted) kSource.report(status, -200772, 146);
        return;
    }
    // A request without a filter is recorded too, with the default setting, so that it can clash
    // with another user who wants a filter on the same line.
    if (isWanted) request.setting = chooseFilter(minimumPulseWidth, status);
    addRequest(request, status);
}

u32 tDravikLineFilterExpert::chooseFilter(iAttribute* minimumPulseWidth, tStatus2& status) const
{
    auto* const attribute = castToAttributeChecked<tAttribute<double>>(minimumPulseWidth, status);
    if (!attribute) return kNoFilter;
    // There is no default width: whoever enables the filter must also name the pulse width.
    if (!attribute->isSetByUser()) {
        kSource.report(status, -200771, 158, tReport().item(kDeviceItem, device).property(attribute->id));
        return kNoFilter;
    }
    const double wanted = attribute->getCoercedValue(status);
    const std::span<const double> widths = board->lineGroups.front().pulseWidths;
    // The width must equal one of the board's widths within the tolerance; it is not rounded to a
    // neighbour. Otherwise the report lists the widths that are allowed.
    const auto found =
        std::ranges::find_if(widths, [&](double each) { return isNearlyEqual(wanted, kTolerance, each); });
    if (found == widths.end()) {
        allocating(status.code, [&] {
            reportNotAllowed(kSource, status, 166, attribute->id, wanted,
                             std::vector<double>(widths.begin(), widths.end()));
        });
        return kNoFilter;
    }
    const auto index = static_cast<std::size_t>(found - widths.begin());
    // The position of the width selects the filter: a match at index 2 gives kMediumFilter. An
    // index beyond the table gives kNoFilter.
    return index < std::size(kFilters) ? kFilters[index] : kNoFilter;
}

// A line that is committed may get another filter, once until the next commit.
void tDravikLineFilterExpert::addRequest(const tEntry& request, tStatus2& status)
{
    if (status.code < 0) return;
    const auto isSameLine = [&](const tEntry& each) {
        return each.line == request.line && each.kind == request.kind;
    };
    const auto existing = std::ranges::find_if(requested, isSameLine);
    if (existing != requested.end()) {
        if (existing->setting == request.setting) return;
        const auto inUse = std::ranges::find_if(committed, isSameLine);
        // Say a line is committed with filter 1. A request for 2 replaces it, since the entry
        // still equals the committed one. A further request for 3 finds 2 against the committed 1
        // and fails with -200645. A line that was never committed fails with -200774 at the first
        // disagreement. The test for end() must come first, as it guards the access to inUse.
        if (inUse == committed.end() || inUse->setting != existing->setting)
            return kSource.report(status, inUse == committed.end() ? -200774 : -200645, 187,
                                  tReport()
                                      .item(kDeviceItem, device)
                                      .item(kLineItem, formatWideString(u"PFI%lu", request.line))
                                      .item(kRejectedItem, std::u16string(getText(request.setting)))
                                      .item(kOtherFilterItem, std::u16string(getText(existing->setting))));
        requested.erase(existing);
    }
    allocating(status.code, [&] { requested.push_back(request); });
}

// --- the task

void tDravikLineFilterExpert::commitFilterSettings(tStatus2& status)
{
    if (status.code >= 0 && !board) status.code = -50004;
    if (status.code < 0) return;
    allocating(status.code, [&] {
        for (auto& filter : filters) {
            filter.settings.requests = requested;
            filter.commit(status, 1);
        }
        // Updated only after every filter has succeeded, so addRequest keeps comparing with the
        // last commit that worked.
        if (status.code >= 0) committed = requested;
    });
}

void tDravikLineFilterExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    for (const auto& filter : filters) filter.addControlOperation(nQVDOSK100::kCommit, to, status);
}

// The lists of requested and committed entries stay as they are, so later requests are still
// measured against the last commit.
void tDravikLineFilterExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    for (const auto& filter : filters) filter.addControlOperation(nQVDOSK100::kUncommit, to, status);
}
}
