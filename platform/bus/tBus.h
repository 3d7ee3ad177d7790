// The bus of one board: every register access of the module passes here on its way to the board model.
#pragma once

#include "platform/bus/tDMAPorts.h"
#include "platform/bus/tInterruptLine.h"

namespace nSimulation {
class tBus final : public iBus {
public:
    tBus(iBoardModel* board, u32 dmaChannelCount); // null board: writes are dropped, reads answer 0
    ~tBus();
    tBus(const tBus&) = delete;
    tBus& operator=(const tBus&) = delete;

    tWindow openWindow(u32 space, u32 target, u32 offset, u32 length, i32* status) override;
    tWindow openResource(u32 tag, i32* status) override;
    void releaseWindow(tWindow* window) override;

    u8 read8(tWindow window, u32 offset, u32 flags) override;
    u16 read16(tWindow window, u32 offset, u32 flags) override;
    u32 read32(tWindow window, u32 offset, u32 flags) override;
    void write8(tWindow window, u32 offset, u8 value, u32 flags) override;
    void write16(tWindow window, u32 offset, u16 value, u32 flags) override;
    void write32(tWindow window, u32 offset, u32 value, u32 flags) override;
    void flushPostedWrites(i32*) override {}

    void runAtomic(iBusAtomicOperation& operation, i32* status) override;
    u32 registerInterrupt(u32 order, u32 identifier, iBusInterruptResolver* primary,
                          iBusInterruptResolver* secondary, i32* status) override;
    void unregisterInterrupt(u32* handle, i32* status) override;

    i32 acquireDMAChannel(i32* status) override;
    void releaseDMAChannel(i32 channel) override { ports.release(channel); }

    void serve() // at each point that takes interrupts
    {
        ports.move(board);
        line.deliver(board);
    }

    tDMAPorts ports;

private:
    struct tView {
        tBusSpace space = tBusSpace::chip;
        u32 offset = 0;
        bool isOpen = false;
    };
    tWindow open(tBusSpace space, u32 offset, i32* status);
    u32 read(tWindow window, u32 offset, u32 width);
    void write(tWindow window, u32 offset, u32 width, u32 value);

    iBoardModel& board;
    tInterruptLine line;
    std::vector<tView> views{1}; // by window; numbers are not used again, and 0 is never open
};
}
