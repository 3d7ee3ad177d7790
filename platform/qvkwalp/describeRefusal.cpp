/*
 * Builds the description on a scratch status and attaches it at the end, so that running out of
 * memory on the way cannot replace the code being described.
 */
#include "platform/qvkwalp/describeRefusal.h"

namespace nQVKWAL100 {
void describeRefusal(tStatus2& status, const nQVBRQ100::tGUID& device,
                     std::initializer_list<tNamedPart> parts)
{
    if (status.code >= 0 || status.getDescription()) return;
    tStatus2 scratch;
    allocating(scratch.code, [&] {
        tStatus2Description description;
        description.addReportItem(kDeviceItem, device, scratch);
        for (const auto& [item, name] : parts)
            description.addReportItem(item, std::u16string(name.begin(), name.end()), scratch);
        status.setDescription(description);
    });
}
}
