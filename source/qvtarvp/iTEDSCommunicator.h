// Reaches the data sheet that a sensor carries. No board of this family has one; other modules enter theirs
// into the resource pool.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJP100 {
class iTEDSCommunicator {
public:
    virtual ~iTEDSCommunicator() = default;

    virtual void commit(tStatus2& status) = 0;
    virtual void arm(tStatus2& status) = 0;
    virtual void start(tStatus2& status) = 0;
    virtual void stop(tStatus2& status) = 0;
    virtual void disarm(tStatus2& status) = 0;
    virtual void uncommit(tStatus2& status) = 0;
    virtual void cancel(tStatus2& status) = 0; // from another thread

    // What `a`, `c` and `x` select is the communicator's own.
    virtual void readBytes(u32 a, u32 count, u32 c, u8* bytes, tStatus2& status) = 0;
    virtual void writeBytes(u32 a, u32 count, u32 c, const u8* bytes, tStatus2& status) = 0;
    virtual void readEightBytesA(u32 x, u8* bytes, tStatus2& status) = 0;
    virtual void readEightBytesB(u32 x, u8* bytes, tStatus2& status) = 0;
    virtual void writeEightBytes(u32 x, const u8* bytes, tStatus2& status) = 0;
    virtual u32 readValue(u32 x, tStatus2& status) = 0;
};
}
