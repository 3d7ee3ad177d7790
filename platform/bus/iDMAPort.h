// The host end of a DMA channel.
#pragma once

#include "platform/bus/iBus.h"

class iDMAPort { // the DMA library's transfer coordinator
public:
    virtual ~iDMAPort() = default;
    virtual u32 store(const void* bytes, u32 count) = 0; // board to host: bytes taken
    virtual u32 load(void* bytes, u32 count) = 0;        // host to board: bytes given
    virtual void moved() = 0;                            // deferred thread, after a movement
    virtual bool wantsMoved() { return true; }           // has that call anything to do? Asked each time
};
namespace nSimulation {
void attachDMAPort(iBus& bus, i32 channel, iDMAPort* port); // null detaches
}
