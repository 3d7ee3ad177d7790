// A window of the board's registers.
//
// On an error status a write does nothing and a read answers all ones.
#pragma once

#include "platform/bus/iBus.h"
#include "platform/qvkwalp/tStatus2.h"

class tMemMappedAddressSpace {
public:
    tMemMappedAddressSpace() = default;
    // Over a window that somebody else releases.
    tMemMappedAddressSpace(iBus* bus, tWindow window) : bus(bus), window(window) {}

    void open(iBus* bus, u32 space, u32 target, u32 offset, u32 length, tStatus2& status);
    void close(); // only what open() opened

    iBus* getBus() const { return bus; }

    u8 read8(u32 offset, const tStatus2& status) const
    {
        return status.code < 0 ? u8(~0u) : bus->read8(window, offset);
    }
    u16 read16(u32 offset, const tStatus2& status) const
    {
        return status.code < 0 ? u16(~0u) : bus->read16(window, offset);
    }
    u32 read32(u32 offset, const tStatus2& status) const
    {
        return status.code < 0 ? ~0u : bus->read32(window, offset);
    }
    void write8(u32 offset, u8 value, const tStatus2& status) const
    {
        if (status.code >= 0) bus->write8(window, offset, value);
    }
    void write16(u32 offset, u16 value, const tStatus2& status) const
    {
        if (status.code >= 0) bus->write16(window, offset, value);
    }
    void write32(u32 offset, u32 value, const tStatus2& status) const
    {
        if (status.code >= 0) bus->write32(window, offset, value);
    }

    // The same by the width of a register.
    u32 read(u32 offset, u32 bits, const tStatus2& status) const
    {
        if (bits == 8) return read8(offset, status);
        if (bits == 16) return read16(offset, status);
        return read32(offset, status);
    }
    void write(u32 offset, u32 bits, u32 value, const tStatus2& status) const
    {
        if (bits == 8) return write8(offset, static_cast<u8>(value), status);
        if (bits == 16) return write16(offset, static_cast<u16>(value), status);
        write32(offset, value, status);
    }

private:
    iBus* bus = nullptr;
    tWindow window = 0;
};
