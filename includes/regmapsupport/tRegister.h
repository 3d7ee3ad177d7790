// Layout of registers, as data. A register map is described once, one struct a register:
//
//     // Strobes of the analog-input engine. Nothing is kept after a write.
//     inline constexpr struct tAICommand : tRegister {
//         tField convertNow = bit(0);
//         tField rewind = bit(2);
//     } aiCommand{{.id = 0, .offset = 0x110, .width = 16, .access = kWritten, .lock = kAILock, .keeps = 0}};
//
// and its fields are named by whoever uses them: chip.write(aiCommand.rewind, 1, status).
#pragma once

#include "platform/crt/types.h"

enum tRegisterAccess : u8 {
    kWritten, // written from a soft copy
    kRead,    // read into a soft copy
    kDirect,  // commands and acknowledges: written at once, all other bits 0, no soft copy
};

struct tField {
    u16 id; // of the register
    u8 shift;
    u8 width;

    constexpr u32 mask() const { return (width == 32 ? ~u32{0} : (u32{1} << width) - 1) << shift; }
};

struct tRegister {
    u16 id;
    u16 offset;
    u8 width; // 8, 16 or 32 bits
    tRegisterAccess access = kWritten;
    u8 lock = 0;         // 0: none
    u32 keeps = ~u32{0}; // bits that stay in the soft copy after a write; the others are strobes

    constexpr tField bit(u8 number) const { return {id, number, 1}; }
    constexpr tField bits(u8 lowest, u8 highest) const
    {
        return {id, lowest, static_cast<u8>(highest - lowest + 1)};
    }
};
