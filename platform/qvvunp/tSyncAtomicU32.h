// Counter shared with interrupt handlers.
#pragma once

#include "platform/crt/types.h"

#include <atomic>

using tSyncAtomicU32 = std::atomic<u32>;
