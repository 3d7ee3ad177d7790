/*
 * Copies a literal into a tWString for the typed setAttribute, and adds a channel's name to an
 * error's description.
 */
#include "platform/qvbevfp/userAttributes.h"

#include "platform/qvkwalp/reportKeys.h"

namespace nQVTEQ100 {
void setAttribute(tTask& task, iAttribute* attribute, const char16_t* value, tStatus2& status)
{
    tWString text;
    if (allocating(status.code, [&] { text = value; })) setAttribute(task, attribute, text, status);
}

void nameChannel(const tWString& name, tStatus2& status)
{
    auto* const report = dynamic_cast<nQVKWAL100::tStatus2Description*>(status.getDescription());
    // The first name stays: a report that has a channel already is left alone.
    if (status.code >= 0 || !report || report->findMatchingUsageType(nQVKWAL100::kChannelItem)) return;
    // A failure in here must not replace the error being described.
    dropped([&](tStatus2& scratch) {
        allocating(scratch.code,
                   [&] { report->addReportItem(nQVKWAL100::kChannelItem, name.str(), scratch); });
    });
}
}
