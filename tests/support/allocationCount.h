// The allocations of a test program, one of whose sources includes allocationFailure.h.
#pragma once

#include "platform/crt/types.h"

namespace nAllocations {
inline u64 untilFailure = 0;          // 0: none fails
inline bool (*isFailing)() = nullptr; // asked at each allocation
inline i64 live = 0;
}
