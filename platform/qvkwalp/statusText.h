// A status in words, for hosts and tests:
//
//     -200077 from tRange: attribute 4932, refused 0, minimum 0.1, maximum 1e+06
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nSimulation {
std::string toText(const tStatus2& status);
}
