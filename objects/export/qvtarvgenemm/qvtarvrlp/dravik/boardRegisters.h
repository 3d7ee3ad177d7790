// Registers that serve the whole board: configuration brackets, clocks, analog trigger, DMA channels, EEPROM.
// registers.h tells how to use them.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/registerLocks.h"

namespace nQVUJRLP100::nDravik {

// The analog trigger's comparator.
inline constexpr struct tAnalogTrigger : tRegister {
    tField mode = bits(0, 2); // 0 below low, 1 above high, 2 between, 4 and 6 with hysteresis
    tField arm = bit(3);
    tField bit4 = bit(4);
    tField startHysteresis = bit(5); // a strobe, when arming in modes 4 and 6
    tField bit6 = bit(6);
    tField bit7 = bit(7);
    tField bits11to13 = bits(11, 13);
    tField bit14 = bit(14);
    tField bit15 = bit(15);
} analogTrigger{{.id = 16, .offset = 0x17A, .width = 16, .lock = kAnalogTriggerLock, .keeps = ~u32{0x20}}};

// Frequency output.
inline constexpr struct tFrequencyOutput : tRegister {
    tField divisor = bits(0, 3); // 0 is 16
    tField bit4 = bit(4);
    tField bit6 = bit(6);
    tField bit8 = bit(8);
    tField bit9 = bit(9);
    tField bit10 = bit(10);
    tField bit11 = bit(11);        // set with the board
    tField bit12 = bit(12);        // set with the board
    tField slowTimebase = bit(14); // 0 is 10 MHz, 1 is 100 kHz
    tField enable = bit(15);
} frequencyOutput{{.id = 38, .offset = 0x170, .width = 16, .lock = kClockLock}};

// Resets of the analog engines, and the brackets around their programming (tAIConfigurationScope,
// tAOConfigurationScope).
inline constexpr struct tConfigurationCommand : tRegister {
    tField resetAI = bit(0);
    tField resetAO = bit(1);
    tField beginAI = bit(4);
    tField beginAO = bit(5);
    tField endAI = bit(8);
    tField endAO = bit(9);
} configurationCommand{
    {.id = 45, .offset = 0x190, .width = 16, .access = kDirect, .lock = kConfigurationLock}};

inline constexpr struct tAnalogTriggerSource : tRegister {
    tField source = bits(0, 1); // 0 the channel being converted, 1 APFI0, 2 APFI1, 3 off
} analogTriggerSource{{.id = 74, .offset = 0x8C, .width = 8}};

// DMA channels of analog input and output, as select codes; 0 is none.
inline constexpr struct tAnalogDMA : tRegister {
    tField input = bits(0, 3);
    tField output = bits(4, 7);
} analogDMA{{.id = 77, .offset = 0x9, .width = 8, .lock = kAnalogDMALock}};

// Write access to the EEPROM: a code opens it, 0 ends it.
inline constexpr tRegister eepromAccess{.id = 82, .offset = 0x82, .width = 16};

inline constexpr struct tEEPROMStatus : tRegister {
    tField writing = bit(0);
} eepromStatus{{.id = 83, .offset = 0x84, .width = 16, .access = kRead}};

// DMA channels of the counters, as select codes; 0 is none.
inline constexpr struct tCounterDMA : tRegister {
    constexpr tField counter(u32 number) const { return bits(4 * number, 4 * number + 3); }
} counterDMA{{.id = 84, .offset = 0xB, .width = 8, .lock = kCounterDMALock}};

inline constexpr tRegister unused0F{.id = 85, .offset = 0xF, .width = 8};

// The phase-locked loop runs while both enables and pllSetup.run are 1.
inline constexpr struct tPLLControl : tRegister {
    tField reference = bits(0, 4);
    tField enable1 = bit(5);
    tField enable2 = bit(6);
    tField bit7 = bit(7);
} pllControl{{.id = 97, .offset = 0x1C4, .width = 16, .lock = kClockLock}};

inline constexpr struct tPLLSetup : tRegister {
    tField value1 = bits(0, 7);
    tField value2 = bits(8, 11);
    tField run = bit(12);
    tField bits13to14 = bits(13, 14); // 3 while in use
} pllSetup{{.id = 98, .offset = 0x1C6, .width = 16, .lock = kClockLock}};

inline constexpr struct tPLLStatus : tRegister {
    tField locked = bit(0);
} pllStatus{{.id = 99, .offset = 0x1C8, .width = 16, .access = kRead}};

inline constexpr auto unused268 = registerArray<tRegister, 4>({.id = 118, .offset = 0x268, .width = 8}, 1);

}
