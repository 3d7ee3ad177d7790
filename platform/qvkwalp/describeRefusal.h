// Says which parts of a board an error is about:
//
//     status.code = -50103;
//     describeRefusal(status, device, {{kSourceItem, "pfi0"}, {kDestinationsItem, "ai/starttrigger"}});
#pragma once

#include "platform/qvkwalp/reportKeys.h"
#include "platform/qvkwalp/tStatus2.h"

#include <string_view>

namespace nQVKWAL100 {
struct tNamedPart {
    tReportKey item;
    std::string_view name; // ASCII
};

// Nothing happens without an error, or when it has a description already. The code stays in any case, also
// when there is no memory for more.
void describeRefusal(tStatus2& status, const nQVBRQ100::tGUID& device,
                     std::initializer_list<tNamedPart> parts);
}
