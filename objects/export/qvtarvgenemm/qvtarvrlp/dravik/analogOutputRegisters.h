// Registers of the analog-output engine: timing, FIFO, channels. registers.h tells how to use them.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/registerLocks.h"

namespace nQVUJRLP100::nDravik {

// Passes through the buffer, less 1.
inline constexpr tRegister aoPasses{.id = 18, .offset = 0x158, .width = 32, .lock = kAOLock};

inline constexpr tRegister unused15C{.id = 19, .offset = 0x15C, .width = 32, .lock = kAOLock};

// Counts down from aoPasses.
inline constexpr tRegister aoPassesLeft{.id = 20, .offset = 0x124, .width = 32, .access = kRead};

// Start, and strobes while the engine runs.
inline constexpr struct tAOTrigger : tRegister {
    tField start = bit(0);
    tField endOfPass = bit(5);
    tField switchPeriod = bit(7);           // to the other period register, from the next update on
    tField latchPassesLeft = bit(10);       // holds aoPassesLeft for reading
    tField bit11 = bit(11);                 // goes with the update period
    tField latchSamplesLeft = bit(12);      // holds aoSamplesLeft for reading
    tField rearmForEnd = bit(14);           // one more end event (aoStatus.rearmedEnded)
    tField rearmForGenerationEnd = bit(15); // one more end event (aoStatus.generationEnded)
} aoTrigger{{.id = 21, .offset = 0x10A, .width = 16, .lock = kAOTriggerLock, .keeps = 0x3C0E}};

// Strobes of the engine. A counter is loaded first; all three are armed together.
inline constexpr struct tAOCommand : tRegister {
    tField updateNow = bit(0);
    tField loadPasses = bit(5); // from aoPasses
    tField armPasses = bit(6);
    tField loadSamples = bit(7); // from aoSamples
    tField armSamples = bit(8);
    tField loadPeriod = bit(9); // from the aoPeriod that aoBuffer.periodRegister names
    tField armPeriod = bit(10);
    tField stop = bit(13);
} aoCommand{{.id = 22, .offset = 0x112, .width = 16, .lock = kAOLock, .keeps = 0x181E}};

// Clocks of the engine.
inline constexpr struct tAOTiming : tRegister {
    tField startEnable = bit(0);
    tField continuous = bit(1); // passes without end
    tField timebasePolarity = bit(3);
    tField updatePolarity = bit(4);
    tField bit5 = bit(5);               // 1 with the FIFO
    tField timebase = bits(6, 10);      // 0 or 28 is 20 MHz, 19 is 100 kHz, else a signal
    tField updateSource = bits(11, 15); // 0 the own timer, else a signal
} aoTiming{{.id = 23, .offset = 0x14C, .width = 16, .lock = kAOTimingLock}};

// Counter reloads and FIFO condition.
inline constexpr struct tAOBuffer : tRegister {
    tField bit2 = bit(2);
    tField bits4to6 = bits(4, 6);
    tField periodRegister = bit(7); // the aoPeriod that is loaded next
    tField bit11 = bit(11);
    tField regenerate = bit(13);         // updates go round the FIFO's content without using it up
    tField fifoCondition = bits(14, 15); // data wanted: 0 empty, 1 half empty, 2 not full, 3 half until full
} aoBuffer{{.id = 24, .offset = 0x14E, .width = 16, .lock = kAOLock}};

// Pause, and the channels in the FIFO.
inline constexpr struct tAOPause : tRegister {
    tField exportSelect = bits(0, 1); // 3 exports the update clock
    tField polarity = bit(3);
    tField lastChannel = bits(6, 9); // channels in the FIFO, less 1
    tField source = bits(10, 14);
    tField enable = bit(15);
} aoPause{{.id = 25, .offset = 0x1AC, .width = 16, .lock = kAOTimingLock}};

// Pause from software, and trigger options.
inline constexpr struct tAOControl : tRegister {
    tField bit0 = bit(0); // set by the defaults
    tField paused = bit(1);
    tField armPulse = bit(2); // 1, then 0, before arming; then aoArmStatus.arming falls
    tField bit3 = bit(3);
    tField bit4 = bit(4);
    tField bit5 = bit(5);
    tField bit11 = bit(11);
} aoControl{{.id = 26, .offset = 0x18C, .width = 16, .lock = kAOLock}};

// Options of the board's outputs, from the capability record.
inline constexpr struct tAOOptions : tRegister {
    tField bit4 = bit(4); // set by the reset
    tField bit5 = bit(5);
    tField bit6 = bit(6);
    tField fromFIFO = bit(10); // the FIFO drives the generation
    tField bit12 = bit(12);
} aoOptions{{.id = 27, .offset = 0x19C, .width = 16, .lock = kAOLock}};

// DMA requests of the output FIFO.
inline constexpr struct tAODMARequests : tRegister {
    tField enable = bit(12);
} aoDMARequests{{.id = 28, .offset = 0x184, .width = 16, .lock = kAOTimingLock}};

inline constexpr struct tAOPeriodStatus : tRegister {
    tField periodRegister = bit(6); // the aoPeriod in use
} aoPeriodStatus{{.id = 29, .offset = 0x10C, .width = 16, .access = kRead}};

// The signal that starts the generation.
inline constexpr struct tAOStartTrigger : tRegister {
    tField source = bits(0, 4); // 0 aoTrigger.start, else a signal
    tField bit5 = bit(5);
    tField bit6 = bit(6);
    tField polarity = bit(13);
    tField bit14 = bit(14);
} aoStartTrigger{{.id = 31, .offset = 0x186, .width = 16}};

// Samples of a pass, less 1: loaded for the first pass; a later value counts for the later passes.
inline constexpr tRegister aoSamples{.id = 32, .offset = 0x160, .width = 32, .lock = kAOLock};

inline constexpr tRegister unused164{.id = 33, .offset = 0x164, .width = 32, .lock = kAOLock};

// Counts down from aoSamples in each pass.
inline constexpr tRegister aoSamplesLeft{.id = 34, .offset = 0x128, .width = 32, .access = kRead};

// Two registers that take turns: ticks of the start delay, then of the update period, each less 1.
inline constexpr auto aoPeriod =
    registerArray<tRegister, 2>({.id = 35, .offset = 0x150, .width = 32, .lock = kAOLock}, 4);

// Updates since the start.
inline constexpr tRegister aoUpdates{.id = 37, .offset = 0x120, .width = 32, .access = kRead};

// Has the engine taken the arm pulse? Bit 2 is the condition of an interrupt source that nobody uses.
inline constexpr struct tAOArmStatus : tRegister {
    tField bit0 = bit(0);
    tField bit1 = bit(1);
    tField bit2 = bit(2);
    tField bit4 = bit(4);
    tField arming = bit(5); // falls when the pulse of aoControl.armPulse has been taken
    tField bit6 = bit(6);
    tField bit7 = bit(7);
    tField bits8to11 = bits(8, 11);
    tField bit12 = bit(12);
    tField bit13 = bit(13);
    tField bit14 = bit(14);
    tField bit15 = bit(15);
} aoArmStatus{{.id = 46, .offset = 0x13A, .width = 16, .access = kRead}};

// One bit a channel: 1 until the output has taken its sample over.
inline constexpr struct tAOBusy : tRegister {
    constexpr tField channel(u32 number) const { return bit(number); }
} aoBusy{{.id = 71, .offset = 0xA0, .width = 8, .access = kRead}};

// The FIFO: each write appends one sample, sign-extended.
inline constexpr tRegister aoFIFO{.id = 80, .offset = 0xA4, .width = 32, .keeps = 0};

inline constexpr struct tAOFIFOCommand : tRegister {
    tField clear = bit(0);
} aoFIFOCommand{{.id = 81, .offset = 0x1A8, .width = 16, .lock = kAOFIFOLock, .keeps = ~u32{1}}};

inline constexpr struct tAOGround : tRegister {
    tField reference = bit(0); // switches the ground reference on
} aoGround{{.id = 86, .offset = 0xA3, .width = 8}};

// Where the sample of a channel stands in a set of samples of the FIFO.
struct tAOFIFOOrder : tRegister {
    tField position = bits(0, 3); // 15: not used
};
inline constexpr auto aoFIFOOrder =
    registerArray<tAOFIFOOrder, 16>({.id = 122, .offset = 0xC2, .width = 8, .lock = kAOLock}, 4);

// Range of a channel.
struct tAOChannel : tRegister {
    tField offsetVoltage = bits(0, 2); // 0 is 0 V, 1 is 5 V, from 2 on as the reference
    tField reference = bits(3, 5);     // 0 is 10 V, 1 is 5 V, 2 APFI0, 3 APFI1, 4 to 6 the other outputs
    tField bit6 = bit(6);              // cleared when the task ends
    tField bit7 = bit(7);
};
inline constexpr auto aoChannel =
    registerArray<tAOChannel, 4>({.id = 138, .offset = 0xC3, .width = 8, .lock = kAOLock}, 4);

// A write sends the sample to the output at once. Boards have up to four outputs.
inline constexpr auto aoSample =
    registerArray<tRegister, 16>({.id = 142, .offset = 0xC0, .width = 32, .clearedByReset = true}, 4);

// General pulse widths, 10 bits: 0 and 1 are the low and high level of the analog trigger. Boards whose
// outputs are pulse widths use 0 and 1 for the coarse, 2 and 3 for the fine part of output 0 and 1.
struct tPWM : tRegister {
    tField value = bits(0, 9);
};
inline constexpr auto pwm = registerArray<tPWM, 7>({.id = 159, .offset = 0x44, .width = 16}, 2);

}
