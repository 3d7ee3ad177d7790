// Says which parts of a board an error is about:
//
//     status.code = -50103;
//     describeRefusal(status, device, {{kSourceItem, "pfi0"}, {kDestinationItem, "ai/starttrigger"}});
#pragma once

#include "platform/qvkwalp/tStatus2.h"

#include <string_view>

namespace nQVKWAL100 {
enum tRefusalItem : u32 { kDeviceItem = 1, kPartItem = 2, kSourceItem = 5, kDestinationItem = 6 };
struct tNamedPart {
    tRefusalItem item;
    std::string_view name; // ASCII
};

// Nothing happens without an error, or when it has a description already. The code stays in any case, also
// when there is no memory for more.
void describeRefusal(tStatus2& status, const nQVBRQ100::tGUID& device,
                     std::initializer_list<tNamedPart> parts);
}
