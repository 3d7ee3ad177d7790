// Lets a loop that processes one sample at a time wait for the next one. The supervisors that can take these
// control codes; one of them hands out the interface.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJR100 {
class iWaitForNextSampleClockSupervisor {
public:
    enum tWaitCode : u32 {
        kWait = 400,              // for the next sample clock
        kSetTimeoutAndWait = 401, // takes milliseconds
        kGetWaitInterface = 402,  // the same; answers the 8 bytes of an iWaitForNextSampleClockSupervisor*
    };

    virtual ~iWaitForNextSampleClockSupervisor() = default;
    virtual void waitForNextSampleClock(tStatus2& status) = 0;
};
}
