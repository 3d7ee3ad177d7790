// Registers of one DMA channel of the bus-interface chip. The channel follows a chain of links in the host's
// memory by itself:
//
//     channel.write(dmaLinkAddress, getBusAddress(links), status, kForce);
//     channel.write(dmaCommand.start, 1, status);
//
// Several fields of one register: set each, then flush with force, since a repeated value counts too.
#pragma once

#include "includes/regmapsupport/tRegisterMap.h"

namespace nQVUJRLP100 {

inline constexpr struct tDMACommand : tRegister {
    tField start = bit(0);
    tField stop = bit(2);
    tField clearLinkDone = bit(5); // dmaStatus.linkDone
    tField reset = bit(31);
} dmaCommand{{.id = 0, .offset = 0x0, .width = 32, .access = kDirect}};

inline constexpr struct tDMAControl : tRegister {
    tField bits0to2 = bits(0, 2);
    tField bit3 = bit(3);
    tField bit14 = bit(14);
    tField bit15 = bit(15);
    tField bit16 = bit(16);
    tField disableLinkDone = bit(18);
    tField enableLinkDone = bit(19);
    tField bit24 = bit(24);
    tField disableInterrupt = bit(30);
    tField enableInterrupt = bit(31);
} dmaControl{{.id = 1, .offset = 0x4, .width = 32, .keeps = 0x3CF0FFFF}};

// How the channel moves data: to memory, from the board, and along the links.
struct tDMAMode : tRegister {
    tField bit6 = bit(6);
    tField width = bits(8, 9); // 2: 16 bits, 3: 32 bits
    tField bits10to12 = bits(10, 12);
    tField bit13 = bit(13);
    tField bits16to18 = bits(16, 18);
    tField bits21to23 = bits(21, 23);
    tField bit31 = bit(31);
};
inline constexpr tDMAMode dmaMemoryMode{{.id = 2, .offset = 0xC, .width = 32}};
inline constexpr tDMAMode dmaBoardMode{{.id = 3, .offset = 0x14, .width = 32}};
inline constexpr struct tDMALinkMode : tRegister {
    tField bit6 = bit(6);
    tField width = bits(8, 9);
    tField bits10to11 = bits(10, 11);
    tField bit16 = bit(16);
    tField bits21to23 = bits(21, 23);
} dmaLinkMode{{.id = 4, .offset = 0x1C, .width = 32}};

inline constexpr tRegister dmaTransferCount{.id = 5, .offset = 0x18, .width = 32, .clearedByReset = true};
inline constexpr tRegister dmaLinkAddress{.id = 6, .offset = 0x20, .width = 32, .clearedByReset = true};

inline constexpr tRegister dmaCount08{.id = 7, .offset = 0x8, .width = 32, .access = kRead};
inline constexpr tRegister dmaCount10{.id = 8, .offset = 0x10, .width = 32, .access = kRead};
inline constexpr tRegister dmaCount28{.id = 9, .offset = 0x28, .width = 32, .access = kRead};
inline constexpr tRegister dmaCount2C{.id = 10, .offset = 0x2C, .width = 32, .access = kRead};

inline constexpr struct tDMAStatus : tRegister {
    tField linkDone = bit(19);
} dmaStatus{{.id = 11, .offset = 0x3C, .width = 32, .access = kRead}};

inline constexpr struct tDMAFIFOStatus : tRegister {
    tField bytes = bits(0, 7); // still in the channel
} dmaFIFOStatus{{.id = 12, .offset = 0x40, .width = 32, .access = kRead}};

struct tZALTLayout {
    static constexpr auto registers = makeRegisterTable<13>(
        dmaCommand, dmaControl, dmaMemoryMode, dmaBoardMode, dmaLinkMode, dmaTransferCount, dmaLinkAddress,
        dmaCount08, dmaCount10, dmaCount28, dmaCount2C, dmaStatus, dmaFIFOStatus);
    static constexpr std::array<tNumberedFields, 0> numberedFields = {};
    static constexpr u8 lockCount = 0;
};

class tZALTChannel final : public tRegisterMap<tZALTLayout> {
public:
    // Over a window that the caller releases after this object. The channel of a process that was killed may
    // still run along its links.
    tZALTChannel(iBus& bus, tWindow window, tStatus2& status) : tRegisterMap(status)
    {
        space = {&bus, window};
        reset(status);
    }

    void reset(tStatus2& status)
    {
        write(dmaCommand.reset, 1, status);
        readBack(status);
    }

    // Takes over what the chip holds: at the start, and after a reset of the channel.
    void readBack(tStatus2& status)
    {
        resetSoftCopies(status);
        for (const tRegister& reg :
             std::initializer_list<tRegister>{dmaControl, dmaMemoryMode, dmaBoardMode, dmaLinkMode})
            readBack(reg, status);
    }

    // One written register, as the channel has changed it.
    u32 readBack(const tRegister& reg, tStatus2& status)
    {
        const u32 value = space.read(reg.offset, reg.width, status);
        set(reg, value, status);
        return value;
    }
};
}
