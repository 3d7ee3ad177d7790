// Registers of the digital lines: static, clocked, change detection, signal conditioning, routes.
// registers.h tells how to use them.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/registerLocks.h"

namespace nQVUJRLP100::nDravik {

// Direction of the PFI lines: 1 is an output.
inline constexpr struct tPFIDirection : tRegister {
    constexpr tField line(u32 number) const { return bit(number); }
} pfiDirection{{.id = 44, .offset = 0x172, .width = 16, .lock = kPFILock, .clearedByReset = true}};

// Trigger bus (KLAV), written by number with the routes: what its lines share, and what they put out.
inline constexpr struct tKLAVShared : tRegister {
    constexpr tField route(u32 number) const { return bits(4 * number, 4 * number + 3); }
} klavShared{{.id = 48, .offset = 0x1A2, .width = 16, .lock = kTriggerBusLock}};

inline constexpr struct tKLAVOutputA : tRegister {
    constexpr tField output(u32 number) const { return bits(4 * number, 4 * number + 3); }
} klavOutputA{{.id = 49, .offset = 0x19E, .width = 16, .lock = kTriggerBusLock}};

// Directions on the trigger bus.
inline constexpr struct tKLAVDirection : tRegister {
    tField bit0 = bit(0);
    tField bit1 = bit(1);
    tField bit2 = bit(2);
    constexpr tField line(u32 number) const { return bit(8 + number); }
} klavDirection{{.id = 50, .offset = 0x174, .width = 16, .lock = kTriggerBusLock}};

inline constexpr struct tKLAVOutputB : tRegister {
    constexpr tField output(u32 number) const { return bits(4 * number, 4 * number + 3); }
} klavOutputB{{.id = 51, .offset = 0x1A0, .width = 16, .lock = kTriggerBusLock}};

// DMA channels of clocked digital, as select codes; 0 is none.
inline constexpr struct tCorrelatedDMA : tRegister {
    tField input = bits(0, 3);
    tField output = bits(4, 7);
} correlatedDMA{{.id = 56, .offset = 0x7, .width = 8, .lock = kCorrelatedDMALock}};

// Lines towards a signal-conditioning chassis, and the serial engine that shifts bytes over them.
inline constexpr struct tSignalConditioning : tRegister {
    tField clockLine = bit(0);     // from software, while the engine is off
    tField connectEnable = bit(1); // connects the chassis' enable route
    tField connectLines = bit(2);  // connects the chassis to the port lines
    tField line2 = bit(3);
    tField line1 = bit(4);
    tField mode = bit(5);
    tField start = bit(6); // shifts one byte
    tField enable = bit(7);
} signalConditioning{{.id = 57, .offset = 0x13, .width = 8, .keeps = ~u32{0x40}}};

// The byte that came in over the serial engine; its lowest bit is also line 4.
inline constexpr struct tSerialInput : tRegister {
    tField line4 = bit(0);
} serialInput{{.id = 60, .offset = 0x9, .width = 8, .access = kRead}};

// The byte to shift out; its lowest bit is also line 0.
inline constexpr tRegister serialOutput{.id = 61, .offset = 0x11, .width = 8};

inline constexpr struct tSerialStatus : tRegister {
    tField busy = bit(0);
} serialStatus{{.id = 62, .offset = 0x7, .width = 8, .access = kRead}};

inline constexpr struct tSignalConditioningOutputs : tRegister {
    tField enable = bit(0); // goes with signalConditioning.connectEnable
    tField bit1 = bit(1);
    tField bit2 = bit(2);
    tField bits3to7 = bits(3, 7);
} signalConditioningOutputs{{.id = 63, .offset = 0x15, .width = 8, .lock = kSignalConditioningLock}};

// 7 while a signal-conditioning chassis is connected to the port lines, else 0.
inline constexpr tRegister signalConditioningRoute{.id = 64, .offset = 0x21C, .width = 8};

// Port 0, one bit a line: levels out, levels on the pins, direction (1 is an output).
inline constexpr tRegister portOutput{
    .id = 65, .offset = 0x24, .width = 32, .lock = kPortLock, .clearedByReset = true};
inline constexpr tRegister portInput{.id = 66, .offset = 0x24, .width = 32, .access = kRead};
inline constexpr struct tPortDirection : tRegister {
    constexpr tField line(u32 number) const { return bit(number); }
} portDirection{{.id = 67, .offset = 0x28, .width = 32, .lock = kPortLock, .clearedByReset = true}};

// What a PFI line shows as an output: 16 its level of pfiOutput, else a signal of the board. Three lines a
// register; pfiSource(line) names the field.
struct tPFISources : tRegister {
    constexpr tField source(u32 position) const { return bits(5 * position, 5 * position + 4); }
};
inline constexpr auto pfiSources = registerArray<tPFISources, 6>(
    {.id = 87, .offset = 0x1D0, .width = 16, .lock = kPFILock, .clearedByReset = true}, 2);
constexpr tField pfiSource(u32 line)
{
    return pfiSources[line / 3].source(line % 3);
}

// PFI lines, one bit a line: levels on the pins, levels out.
inline constexpr tRegister pfiInput{.id = 93, .offset = 0x1DC, .width = 16, .access = kRead};
inline constexpr struct tPFIOutput : tRegister {
    tField lines0to7 = bits(0, 7);
    tField lines8to15 = bits(8, 15);
} pfiOutput{{.id = 94, .offset = 0x1DE, .width = 16, .lock = kPortLock, .clearedByReset = true}};

// Input filters, a code from 0 (off) to 3 for each line.
inline constexpr struct tPFIFilter : tRegister {
    constexpr tField line(u32 number) const { return bits(2 * number, 2 * number + 1); }
} pfiFilter{{.id = 95, .offset = 0xB0, .width = 32, .lock = kPFILock}};
inline constexpr struct tKLAVFilter : tRegister {
    constexpr tField line(u32 number) const { return bits(2 * number, 2 * number + 1); }
} klavFilter{{.id = 96, .offset = 0xB4, .width = 32, .lock = kPFILock}};

// FIFOs of clocked digital input and output: each access moves one sample.
inline constexpr tRegister cdiFIFO{.id = 101, .offset = 0x220, .width = 32, .access = kRead};
inline constexpr tRegister cdoFIFO{.id = 102, .offset = 0x220, .width = 32, .keeps = 0};

inline constexpr struct tCorrelatedStatus : tRegister {
    tField outputEmpty = bit(0);
    tField outputFull = bit(1);
    tField outputRequested = bit(2); // the FIFO wants data, by cdoMode.halfFull
    tField outputOverrun = bit(3);
    tField outputBufferError = bit(4); // a clock tick found the FIFO empty
    tField inputEmpty = bit(16);
    tField bit17 = bit(17);
    tField inputAvailable = bit(18); // there is data, by cdiMode.halfFull
    tField inputOverrun = bit(19);
    tField inputBufferError = bit(20); // a clock tick found the FIFO full
} correlatedStatus{{.id = 103, .offset = 0x224, .width = 32, .access = kRead}};

// Commands of clocked digital, one a write.
inline constexpr struct tCorrelatedCommand : tRegister {
    tField stopOutput = bit(0);
    tField startOutput = bit(1);
    tField stopInput = bit(2);
    tField startInput = bit(3);
    tField clearOutput = bit(4);
    tField clearInput = bit(5);
    tField enableOutputErrors = bit(6); // interrupts, from here on
    tField disableOutputErrors = bit(7);
    tField enableInputErrors = bit(8);
    tField disableInputErrors = bit(9);
    tField enableOutputRequested = bit(10);
    tField disableOutputRequested = bit(11);
    tField enableInputAvailable = bit(12);
    tField disableInputAvailable = bit(13);
    tField acknowledgeOutputErrors = bit(14);
    tField acknowledgeInputErrors = bit(15);
    tField enableOutputEmpty = bit(16);
    tField disableOutputEmpty = bit(17);
    tField updateNow = bit(19); // the next output sample goes out
} correlatedCommand{{.id = 104, .offset = 0x224, .width = 32, .access = kDirect}};

// Clock and data condition of clocked digital input.
inline constexpr struct tCDIMode : tRegister {
    tField clockSource = bits(0, 5); // up to 31 a signal from outside, from 32 on one of the board
    tField bit9 = bit(9);            // the secondary mode flag
    tField clockPolarity = bit(10);
    tField halfFull = bit(11); // data is available: 1 from half full on, 0 as soon as not empty
    tField bits12to13 = bits(12, 13);
} cdiMode{{.id = 105, .offset = 0x228, .width = 32, .lock = kCDILock}};

// Clock and data condition of clocked digital output.
inline constexpr struct tCDOMode : tRegister {
    tField clockSource = bits(0, 5); // as for input
    tField bit8 = bit(8);            // the transfer-mode flag
    tField bit9 = bit(9);            // the secondary mode flag
    tField clockPolarity = bit(10);
    tField halfFull = bit(11); // data is requested: 1 below half full, 0 unless full
    tField bits12to13 = bits(12, 13);
} cdoMode{{.id = 106, .offset = 0x22C, .width = 32, .lock = kCDOLock}};

// Port 0, one bit a line: the lines of clocked digital input (mode 6) and output (mode 7).
inline constexpr tRegister cdiLines{.id = 107, .offset = 0x230, .width = 32};
inline constexpr tRegister cdoLines{.id = 108, .offset = 0x234, .width = 32};

// Change detection on port 0, one bit a line.
inline constexpr tRegister risingEdges{.id = 109, .offset = 0x240, .width = 32};
inline constexpr tRegister changedLines{.id = 110, .offset = 0x240, .width = 32, .access = kRead};
inline constexpr tRegister fallingEdges{.id = 111, .offset = 0x244, .width = 32};
inline constexpr tRegister missedChanges{.id = 112, .offset = 0x244, .width = 32, .access = kRead};
inline constexpr tRegister armChangeDetection{.id = 113, .offset = 0x248, .width = 32, .access = kDirect};
inline constexpr tRegister disarmChangeDetection{.id = 114, .offset = 0x24C, .width = 32, .access = kDirect};
inline constexpr tRegister clearChangedLines{.id = 115, .offset = 0x250, .width = 32, .access = kDirect};
inline constexpr tRegister clearMissedChanges{.id = 116, .offset = 0x254, .width = 32, .access = kDirect};

}
