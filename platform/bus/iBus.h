// The way to the hardware: register windows, bus lock, interrupts, DMA channels.
#pragma once

#include "platform/crt/types.h"

class iBusAtomicOperation {
public:
    virtual ~iBusAtomicOperation() = default;
    virtual i32 execute() = 0; // a status code
};

class iBusInterruptResolver {
public:
    virtual ~iBusInterruptResolver() = default;
    virtual u32 resolveInterrupt() = 0; // 0 not mine, 1 handled and secondary pass wanted, 2 handled
};

using tWindow = u32; // 0 = none
class iBus {
public:
    // windows
    virtual tWindow openWindow(u32 space, u32 target, u32 offset, u32 length, i32* status) = 0;
    virtual tWindow openResource(u32 tag, i32* status) = 0;
    virtual void releaseWindow(tWindow* window) = 0; // clears it; 0: nothing
    // register access
    virtual u8 read8(tWindow window, u32 offset, u32 flags = 0) = 0;
    virtual u16 read16(tWindow window, u32 offset, u32 flags = 0) = 0;
    virtual u32 read32(tWindow window, u32 offset, u32 flags = 0) = 0;
    virtual void write8(tWindow window, u32 offset, u8 value, u32 flags = 0) = 0;
    virtual void write16(tWindow window, u32 offset, u16 value, u32 flags = 0) = 0;
    virtual void write32(tWindow window, u32 offset, u32 value, u32 flags = 0) = 0;
    virtual void flushPostedWrites(i32* status) = 0;
    // bus lock and interrupts
    virtual void runAtomic(iBusAtomicOperation& operation, i32* status) = 0;
    virtual u32 registerInterrupt(u32 order, u32 identifier, iBusInterruptResolver* primary,
                                  iBusInterruptResolver* secondary, i32* status) = 0; // handle, 0 = failed
    virtual void unregisterInterrupt(u32* handle, i32* status) = 0;                   // clears it
    // DMA channels
    virtual i32 acquireDMAChannel(i32* status) = 0; // channel number, -1 = none
    virtual void releaseDMAChannel(i32 channel) = 0;

protected:
    virtual ~iBus() = default;
};
