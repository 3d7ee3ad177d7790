// Registers of the analog-input engine: timing, scan list, FIFO. registers.h tells how to use them.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/registerLocks.h"

namespace nQVUJRLP100::nDravik {

// Strobes of the engine. A counter is loaded first, and armed with the others.
inline constexpr struct tAICommand : tRegister {
    tField convertNow = bit(0);      // converts the next entry of the scan list
    tField rewind = bit(2);          // back to the first entry of the scan list
    tField loadScanCounter = bit(5); // from aiPostTriggerScans and aiPreTriggerScans
    tField armScanCounter = bit(6);
    tField loadRepeatCounter = bit(7); // from aiRepeats
    tField armRepeatCounter = bit(8);
    tField loadScanTimer = bit(9); // from aiScanDelay and aiScanPeriod
    tField armScanTimer = bit(10);
    tField loadConvertTimer = bit(11); // from aiConvertDelay and aiConvertPeriod
    tField armConvertTimer = bit(12);
    tField stop = bit(13); // at once, without an event
} aiCommand{{.id = 0, .offset = 0x110, .width = 16, .lock = kAILock, .keeps = 0}};

// Triggers from software.
inline constexpr struct tAITrigger : tRegister {
    tField start = bit(0);
    tField scanNow = bit(2); // one scan clock
} aiTrigger{{.id = 1, .offset = 0x108, .width = 16, .access = kDirect, .lock = kAILock}};

// How the counters reload, and what a record consists of.
inline constexpr struct tAIRecord : tRegister {
    tField bit1 = bit(1);                   // 1 for records with pre-trigger scans
    tField bit2 = bit(2);                   // 1 for records with pre-trigger scans
    tField scanTimerReload = bits(4, 6);    // 6 for finite records, else 0
    tField scanTimerUsesPeriod = bit(7);    // the next load: 0 the delay, 1 the period
    tField convertTimerReload = bit(8);     // 1 when the convert timer runs
    tField convertTimerUsesPeriod = bit(9); // as bit 7
    tField repeatConversions = bit(12);     // each entry of the scan list is converted aiRepeats + 1 times
    tField waitForReference = bit(13);      // pre-trigger scans, reference trigger, post-trigger scans
    tField bit14 = bit(14);                 // set while idle
    tField bit15 = bit(15);                 // set while idle
} aiRecord{{.id = 2, .offset = 0x11A, .width = 16, .lock = kAILock}};

// Pause, FIFO condition and convert timebase.
inline constexpr struct tAIControl : tRegister {
    tField pauseSource = bits(0, 4);   // 0 none
    tField pausePolarity = bit(5);     // scans are dropped while the signal has this level
    tField fifoCondition = bits(6, 7); // 0 not empty, 1 half full, 2 full, 3 from half full until empty
    tField ownScanClock = bit(8);      // 1 when the scan clock comes from the own timer or from software
    tField bit9 = bit(9);
    tField bit10 = bit(10);
    tField fastConvertTimebase = bit(11); // 1 is 20 MHz, 0 the timebase of aiTiming
} aiControl{{.id = 3, .offset = 0x1AE, .width = 16, .lock = kAILock}};

// Two options of the converter.
inline constexpr struct tAIOptions : tRegister {
    tField bit6 = bit(6);
    tField bit10 = bit(10);
} aiOptions{{.id = 4, .offset = 0x19A, .width = 16, .lock = kAILock}};

// What the engine puts out to the converters.
inline constexpr struct tAIOutputControl : tRegister {
    tField convertOutput = bits(0, 1); // 2 or 3, by the kind of converter
    tField bits6to7 = bits(6, 7);
    tField bits8to9 = bits(8, 9); // from the capability record
    tField bit10 = bit(10);
} aiOutputControl{{.id = 5, .offset = 0x178, .width = 16, .lock = kAIOutputLock}};

// Scans of a record, less 1: after the reference trigger (all of them when there is none), and before it.
inline constexpr tRegister aiPostTriggerScans{.id = 6, .offset = 0x124, .width = 32, .lock = kAILock};
inline constexpr tRegister aiPreTriggerScans{.id = 7, .offset = 0x128, .width = 32, .lock = kAILock};

// Nothing is known of it, and nobody reads it.
inline constexpr tRegister unused184{.id = 8, .offset = 0x184, .width = 32, .access = kRead};

// The scan timer: ticks from the start to the first scan, and from scan to scan, each less 1.
inline constexpr tRegister aiScanDelay{.id = 9, .offset = 0x11C, .width = 32, .lock = kAILock, .keeps = 0};
inline constexpr tRegister aiScanPeriod{.id = 10, .offset = 0x120, .width = 32, .lock = kAILock};

// Nothing is known of it, and nobody reads it.
inline constexpr tRegister unused180{.id = 11, .offset = 0x180, .width = 32, .access = kRead};

// The convert timer: ticks from scan clock to first conversion, and from one to the next, each less 1.
inline constexpr tRegister aiConvertDelay{.id = 12, .offset = 0x12C, .width = 32, .lock = kAILock};
inline constexpr tRegister aiConvertPeriod{.id = 13, .offset = 0x130, .width = 32, .lock = kAILock};

// The signals that begin and end a scan.
inline constexpr struct tAIScanClock : tRegister {
    tField source = bits(0, 4); // 0 the scan timer, 18 only aiTrigger.scanNow, else a signal
    tField bit5 = bit(5);
    tField bit6 = bit(6);
    tField endSource = bits(7, 11); // 0 after one entry of the scan list, else after a last one of a group
    tField bit12 = bit(12);
    tField bit13 = bit(13);
    tField endPolarity = bit(14);
    tField polarity = bit(15);
} aiScanClock{{.id = 14, .offset = 0x17C, .width = 16, .lock = kAILock}};

// The signals that start a record and mark its reference point.
inline constexpr struct tAITriggerSources : tRegister {
    tField startSource = bits(0, 4); // 0 aiTrigger.start, 31 with polarity 1: as soon as armed, else a signal
    tField bit5 = bit(5);
    tField bit6 = bit(6);
    tField referenceSource = bits(7, 11);
    tField bit12 = bit(12);
    tField bit13 = bit(13);
    tField referencePolarity = bit(14);
    tField startPolarity = bit(15);
} aiTriggerSources{{.id = 17, .offset = 0x17E, .width = 16, .lock = kAILock}};

// Clocks of the engine and the length of its run.
inline constexpr struct tAITiming : tRegister {
    tField singleRecord = bit(0); // idle after one record; 0: armed again
    tField continuous = bit(1);   // runs until stopped
    tField bit2 = bit(2);         // set by the reset
    tField bit3 = bit(3);         // set by the reset
    tField timebasePolarity = bit(4);
    tField convertPolarity = bit(5);
    tField timebase = bits(6, 10);       // of the scan timer: 0 or 28 is 20 MHz, 19 is 100 kHz, else a signal
    tField convertSource = bits(11, 15); // 0 the convert timer, else a signal
} aiTiming{{.id = 58, .offset = 0x118, .width = 16, .lock = kAILock}};

// Conversions of each entry of the scan list, less 1.
inline constexpr tRegister aiRepeats{.id = 59, .offset = 0x180, .width = 16, .lock = kAILock};

// The FIFO: each read takes one sample.
inline constexpr tRegister aiFIFO{.id = 75, .offset = 0x1C, .width = 32, .access = kRead};

inline constexpr struct tAIFIFOCommand : tRegister {
    tField clear = bit(0);
} aiFIFOCommand{{.id = 76, .offset = 0x1A6, .width = 16, .lock = kAIFIFOLock, .keeps = ~u32{1}}};

// The scan list: each write appends one entry.
inline constexpr struct tAIScanEntry : tRegister {
    tField channel = bits(0, 5);
    tField mode = bits(6, 8);  // 0 a signal of the board, 1 differential, 2 against sense, 3 against ground
    tField gain = bits(9, 11); // a code of the board's range table
    tField rangeFlag = bit(12);
    tField bit13 = bit(13);
    tField lastOfGroup = bit(14);
    // Channels above 63: boards with 80 channels carry channel bit 6 in one of these, by their range set.
    tField highChannelInGain = bit(10);
    tField highChannelInRangeFlag = bit(12);
} aiScanEntry{{.id = 78, .offset = 0x5E, .width = 16}};

inline constexpr struct tAIScanListCommand : tRegister {
    tField clear = bit(0);
} aiScanListCommand{{.id = 79, .offset = 0x1A4, .width = 16, .lock = kAIScanListLock, .keeps = ~u32{1}}};

// Connects a signal of the self-calibration to the converter, in place of the scan list.
inline constexpr struct tAICalibrationSource : tRegister {
    tField bits0to2 = bits(0, 2);
    tField negative = bits(3, 6); // 0 ground, 1 the calibration PWM
    tField positive = bits(7, 9); // 1 ground, 6 the input chosen in bits 13 and 14
    tField bits10to12 = bits(10, 12);
    tField positiveInput = bits(13, 14); // 0 ground, 2 channel 0, 3 channel 8
    tField bits15to17 = bits(15, 17);
    tField gain = bits(18, 20); // as in the scan list
    tField bit21 = bit(21);
    tField rangeFlag = bit(22); // as in the scan list
    tField enable = bit(31);
} aiCalibrationSource{{.id = 100, .offset = 0x218, .width = 32}};

// One more option of the converter, from the capability record.
inline constexpr struct tAIConverterOption : tRegister {
    tField bit0 = bit(0);
} aiConverterOption{{.id = 117, .offset = 0xBC, .width = 8}};

// Pulse width of the calibration reference: low ticks in the upper half, high ticks in the lower one.
inline constexpr tRegister calibrationPWM{.id = 158, .offset = 0x40, .width = 32};

// Single switches. Element 0 starts the converter, 1 belongs to the first entry of the scan list, 4 to 7
// divide the reference of output 0 to 3 by 5; 7 also connects the fixed digital outputs.
struct tStaticAIControl : tRegister {
    tField on = bit(0);
};
inline constexpr auto staticAIControl = [] {
    auto elements = registerArray<tStaticAIControl, 8>(
        {.id = 166, .offset = 0x260, .width = 8, .lock = kStaticAILock, .clearedByReset = true}, 1);
    elements[0].offset = 0x64;
    return elements;
}();

}
