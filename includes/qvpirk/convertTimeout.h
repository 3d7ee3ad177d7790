// The time-outs of callers, in seconds, as the run-time counts them: whole milliseconds, rounded up.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

// -1.0 and infinity wait without limit. -200453 for all else that is no time.
u32 convertTimeout(double seconds, tStatus2& status);
