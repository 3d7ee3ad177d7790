// What stands behind a bus: a simulated board or a fake.
#pragma once

#include "platform/crt/types.h"

enum class tBusSpace : u32 { chip, bridge, configuration };
class iBoardModel { // the simulated board implements it
public:
    virtual ~iBoardModel() = default;
    virtual u32 read(tBusSpace space, u32 offset, u32 width) = 0; // width 8, 16, 32
    virtual void write(tBusSpace space, u32 offset, u32 width, u32 value) = 0;
    virtual bool isInterruptAsserted() = 0;     // line level, no side effects
    virtual u32 getDMARequest(i32 channel) = 0; // bytes that can move now
    // Out of an input FIFO and into an output FIFO; the answer is the number of bytes moved.
    virtual u32 readDMA(i32 channel, void* data, u32 byteCount) = 0;
    virtual u32 writeDMA(i32 channel, const void* data, u32 byteCount) = 0;
};
