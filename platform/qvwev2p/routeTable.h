// The routes that boards have, and what each writes to their hardware.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "platform/qvwev2p/tRouteSupervisor.h"

namespace nQVWEV220 {
// Lower case; two names of one line become one.
std::string getRoutingName(const std::string& localName);

// Adds the writes that connect the terminals; both are routing names. -50150: there is no such route.
void addRouteWrites(const std::string& source, const std::string& destination, u32 modifiers,
                    std::vector<tRouteWrite>& writes, tStatus2&);
}
