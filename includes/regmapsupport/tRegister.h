// Layout of registers, as data. A register map is described once, one struct a register:
//
//     // Strobes of the analog-input engine. Nothing is kept after a write.
//     inline constexpr struct tAICommand : tRegister {
//         tField convertNow = bit(0);
//         tField rewind = bit(2);
//     } aiCommand{{.id = 0, .offset = 0x110, .width = 16, .lock = kAILock, .keeps = 0}};
//
// and its fields are named by whoever uses them: chip.write(aiCommand.rewind, 1, status).
#pragma once

#include "platform/crt/types.h"

#include <array>
#include <cstddef>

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
    u8 lock = 0;                 // 0: none
    bool clearedByReset = false; // a reset of the map zeroes the soft copy of a written register
    u32 keeps = ~u32{0};         // bits that stay in the soft copy after a write; the others are strobes

    constexpr tField bit(u32 number) const { return bits(number, number); }
    constexpr tField bits(u32 lowest, u32 highest) const
    {
        return {id, static_cast<u8>(lowest), static_cast<u8>(highest - lowest + 1)};
    }
};

// Registers of one layout that follow each other in id and, `stride` bytes apart, in offset:
//
//     inline constexpr auto aoChannel =
//         registerArray<tAOChannel, 4>({.id = 138, .offset = 0xC3, .width = 8}, 4);
//     chip.write(aoChannel[channel].reference, code, status);
template <class Register, std::size_t count>
constexpr std::array<Register, count> registerArray(tRegister next, u16 stride)
{
    std::array<Register, count> registers = {};
    for (Register& element : registers) {
        element = Register{next};
        ++next.id;
        next.offset += stride;
    }
    return registers;
}

// Fields that are reached by number too: `count` fields of equal width side by side, from `first` upwards,
// have the numbers `number`, `number` + 1 ... Number 0 is the whole register.
struct tNumberedFields {
    u8 number;
    tField first;
    u8 count = 1;
};
