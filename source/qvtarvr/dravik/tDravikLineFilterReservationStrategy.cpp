/*
 * Shares line filters among tasks by counting the users of each line. A task may join a line in
 * use only with the setting it already has, while a line without users takes any. Reserving first
 * checks all lines and then takes them, and releasing lowers the counts of the same lines. Lines
 * set to kAnyFilter are passed over throughout.
 */
#include "source/qvtarvr/dravik/tDravikLineFilterReservationStrategy.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvpellox/tGenericStatusDescription.h"
#include "platform/qvkwalp/reportKeys.h"

#include <algorithm>

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/dravik/tDravikLineFilterReservationStrategy"};

static const char* getFilterName(u32 setting)
{
    constexpr const char* kNames[] = {"No filter", "Small Filter", "Medium Filter", "Large Filter"};
    // Settings from 4 on have no name, and the report must not read past the table.
    return setting < std::size(kNames) ? kNames[setting] : "Illegal";
}

static void reportConflict(const tGUID& device, const char* lineKind, u32 line, u32 wanted, u32 current,
                           tStatus2& status)
{
    using enum nQVKWAL100::tReportKey;
    nQVPELLOX_1_0::tGenericStatusDescription description;
    description.addGUIDItem(kDeviceItem, device);
    description.addStringItem(kLineItem, lineKind + std::to_string(line));
    description.addStringItem(kRejectedItem, getFilterName(wanted));
    description.addStringItem(kOtherFilterItem, getFilterName(current));
    kSource.report(status, -200645, 211, description);
}

u32 tDravikLineFilterReservationStrategy::reserve(const iResourceIdentifier& identifier, tStatus2& status)
{
    const auto* wanted = nQVBRQ100::strictCast<tDravikLineFilterIdentifier>(&identifier, status.code);
    if (!wanted) return 0;

    const auto check = [&](const auto& lines, const auto& settings, const char* lineKind) {
        // Stops at the first conflict, so the report names one line. With two users at setting 1,
        // a wish for 2 is refused, while a wish for 1 makes three users.
        for (u32 i = 0; i < lines.size() && status.code >= 0; ++i)
            if (settings[i] != kAnyFilter && lines[i].users > 0 && lines[i].setting != settings[i])
                reportConflict(wanted->deviceGUID, lineKind, i, settings[i], lines[i].setting, status);
    };
    check(pfiLines, wanted->pfiSettings, "PFI");
    check(klavLines, wanted->klavSettings, "KLAV");
    // Nothing has been counted up to here, so a refused reservation needs no undoing.
    if (status.code < 0) return 0;

    const auto take = [](auto& lines, const auto& settings) {
        // Storing the setting changes it only on a line without users; on the others the check has
        // shown that it is the same.
        for (u32 i = 0; i < lines.size(); ++i)
            if (settings[i] != kAnyFilter) lines[i] = {lines[i].users + 1, settings[i]};
    };
    take(pfiLines, wanted->pfiSettings);
    take(klavLines, wanted->klavSettings);
    return 1;
}

void tDravikLineFilterReservationStrategy::release(const iResourceIdentifier& identifier, tStatus2&)
{
    const auto* lent = nQVBRQ100::cast<tDravikLineFilterIdentifier>(&identifier);
    const auto giveBack = [](auto& lines, const auto& settings) {
        for (u32 i = 0; i < lines.size(); ++i)
            if (settings[i] != kAnyFilter) --lines[i].users;
    };
    if (!lent) return;
    giveBack(pfiLines, lent->pfiSettings);
    giveBack(klavLines, lent->klavSettings);
}

bool tDravikLineFilterReservationStrategy::isInUse() const
{
    // A line keeps its last setting after its last user has left, so only the count tells whether
    // it is in use.
    const auto isUsed = [](const tLine& line) { return line.users > 0; };
    return std::ranges::any_of(pfiLines, isUsed) || std::ranges::any_of(klavLines, isUsed);
}
}
