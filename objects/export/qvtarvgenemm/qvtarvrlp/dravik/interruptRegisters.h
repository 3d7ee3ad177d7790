// Interrupt status, enables and acknowledges; the status of the analog engines stands here too.
// registers.h tells how to use them. Group A is analog input and counter 0, group B analog output and counter
// 1, group C the rest.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/registerLocks.h"

namespace nQVUJRLP100::nDravik {

// Group A.
inline constexpr struct tAIStatus : tRegister {
    tField counter0A = bit(3);
    tField scanEnded = bit(4);
    tField scanStarted = bit(5);
    tField recordEnded = bit(6);
    tField bit7 = bit(7);
    tField bit8 = bit(8);
    tField fifoOverflow = bit(10);
    tField converterOverrun = bit(11);
    tField fifoEmpty = bit(12);
    tField fifoHalfFull = bit(13);
    tField fifoFull = bit(14);
    tField pending = bit(15); // any enabled source of the group
} aiStatus{{.id = 15, .offset = 0x104, .width = 16, .access = kRead}};

// Group B.
inline constexpr struct tAOStatus : tRegister {
    tField fifoWantsData = bit(1); // by aoBuffer.fifoCondition
    tField counter1A = bit(3);
    tField updated = bit(5);
    tField rearmedEnded = bit(6); // an end after aoTrigger.rearmForEnd
    tField generationEnded = bit(7);
    tField startTriggered = bit(8);
    tField fifoRanDry = bit(9);
    tField bit10 = bit(10);
    tField fifoEmpty = bit(12);
    tField fifoHalfFull = bit(13);
    tField fifoFull = bit(14);
    tField pending = bit(15); // any enabled source of the group
} aoStatus{{.id = 30, .offset = 0x106, .width = 16, .access = kRead}};

inline constexpr struct tAIAcknowledge : tRegister {
    tField bit5 = bit(5);
    tField bit6 = bit(6);
    tField bit7 = bit(7);
    tField recordEnded = bit(8);
    tField bit9 = bit(9);
    tField bit10 = bit(10);
    tField scanStarted = bit(11);
    tField scanEnded = bit(12);
    tField errors = bit(13); // FIFO overflow and converter overrun
    tField counter0A = bit(14);
    tField counter0B = bit(15);
} aiAcknowledge{{.id = 39, .offset = 0x104, .width = 16, .access = kDirect, .lock = kInterruptLock}};

inline constexpr struct tAIInterrupts : tRegister {
    tField recordEnded = bit(0);
    tField bit1 = bit(1);
    tField bit2 = bit(2);
    tField scanStarted = bit(3);
    tField scanEnded = bit(4);
    tField errors = bit(5); // FIFO overflow and converter overrun
    tField counter0A = bit(6);
    tField fifo = bit(7); // a level, by aiControl.fifoCondition
    tField bit8 = bit(8); // cleared with each change of counter 0 B
} aiInterrupts{{.id = 40, .offset = 0x192, .width = 16, .lock = kInterruptLock}};

inline constexpr struct tAOAcknowledge : tRegister {
    tField bit3 = bit(3);
    tField bit4 = bit(4);
    tField rearmedEnded = bit(7);
    tField generationEnded = bit(8);
    tField startTriggered = bit(9);
    tField updated = bit(10);
    tField bit11 = bit(11);
    tField bit12 = bit(12);
    tField fifoRanDry = bit(13);
    tField counter1A = bit(14);
    tField counter1B = bit(15);
} aoAcknowledge{{.id = 41, .offset = 0x106, .width = 16, .access = kDirect, .lock = kInterruptLock}};

inline constexpr struct tInterruptControl : tRegister {
    tField groupA = bit(11);
    tField groupB = bit(15);
} interruptControl{{.id = 42, .offset = 0x176, .width = 16, .lock = kInterruptLock}};

inline constexpr struct tAOInterrupts : tRegister {
    tField generationEnded = bit(0);
    tField startTriggered = bit(1);
    tField updated = bit(2);
    tField bit3 = bit(3);
    tField bit4 = bit(4);
    tField fifoRanDry = bit(5);
    tField rearmedEnded = bit(6);
    tField fifo = bit(8); // a level, by aoBuffer.fifoCondition
    tField counter1A = bit(9);
    tField bit10 = bit(10); // cleared with each change of counter 1 B
} aoInterrupts{{.id = 43, .offset = 0x196, .width = 16, .lock = kInterruptLock}};

// Tells those who wait for the last sample of an analog input when it is in the FIFO.
inline constexpr struct tAIEndStatus : tRegister {
    tField bit0 = bit(0);
    tField bit1 = bit(1);
    tField bit2 = bit(2);
    tField bit3 = bit(3);
    tField bit4 = bit(4);
    tField bit5 = bit(5);
    tField bit6 = bit(6);
    tField bit7 = bit(7);
    tField bits8to9 = bits(8, 9);
    tField bit10 = bit(10);
    tField bit11 = bit(11);
    tField bit14 = bit(14);
    tField bit15 = bit(15); // polled after the last conversion: DMA waits for 0, interrupt transfers for 1
} aiEndStatus{{.id = 47, .offset = 0x136, .width = 16, .access = kRead}};

// Request B of each counter: DMA wants bit 0, interrupts want both.
struct tCounterRequests : tRegister {
    tField enable = bit(0);
    tField interrupt = bit(2);
};
inline constexpr auto counterRequests =
    registerArray<tCounterRequests, 2>({.id = 52, .offset = 0x1B8, .width = 16, .keeps = ~u32{8}}, 2);

struct tCounterStatus : tRegister {
    tField interruptB = bit(15);
};
inline constexpr auto counterStatus =
    registerArray<tCounterStatus, 2>({.id = 54, .offset = 0x1B8, .width = 16, .access = kRead}, 2);

// Errors of the analog-output FIFO (group C): enables, acknowledges, status.
inline constexpr struct tAOFIFOInterrupts : tRegister {
    constexpr tField error(u32 number) const { return bit(number); } // 0 to 3
} aoFIFOInterrupts{{.id = 68, .offset = 0xA0, .width = 8}};
inline constexpr struct tAOFIFOAcknowledge : tRegister {
    constexpr tField error(u32 number) const { return bit(number); }
    tField allErrors = bits(0, 3);
} aoFIFOAcknowledge{{.id = 69, .offset = 0xA1, .width = 8, .keeps = ~u32{0xF}}};
inline constexpr struct tAOFIFOErrors : tRegister {
    constexpr tField error(u32 number) const { return bit(number); }
    tField allErrors = bits(0, 3);
} aoFIFOErrors{{.id = 70, .offset = 0xA1, .width = 8, .access = kRead}};

inline constexpr struct tGroupCInterrupts : tRegister {
    tField enable = bit(0);
} groupCInterrupts{{.id = 72, .offset = 0x88, .width = 8}};

inline constexpr struct tGroupCStatus : tRegister {
    tField pending = bit(0);
} groupCStatus{{.id = 73, .offset = 0x88, .width = 8, .access = kRead}};

}
