// Lets a loop that processes one sample at a time wait for the next one. Control code 402 of a timing
// supervisor hands it out.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJR100 {
class iWaitForNextSampleClockSupervisor {
public:
    virtual ~iWaitForNextSampleClockSupervisor() = default;
    virtual void waitForNextSampleClock(tStatus2& status) = 0;
};
}
