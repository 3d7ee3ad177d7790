// A board that is suspended has taken its resources out of the framework's pool.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJR100 {
// Says so in place of an unknown resource.
inline void explainSuspendedBoard(tStatus2& status)
{
    constexpr i32 kUnknownResource = -88708, kNotInThisState = -200324;
    if (status.code == kUnknownResource) status.clear().code = kNotInThisState;
}
}
