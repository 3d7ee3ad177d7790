// A board on the bench: registers written and read as its data sheet tells, and time that passes on request.
#pragma once

#include "platform/board/board.h"
#include "platform/qvvunp/simulation.h"
#include "tests/support/tSimulatedTime.h"

// The base comes first and goes last, so simulated time is there for the whole life of the board.
struct tBench : tSimulatedTime {
    explicit tBench(const tModel& model) : eeprom(calibratedEEPROM(model)), board(model, eeprom) {}

    // The helpers cover the chip at three widths and the bridge at 32 bits; for the configuration
    // space a test calls board directly.
    void write8(u32 offset, u32 value) { board.write(tBusSpace::chip, offset, 8, value); }
    void write16(u32 offset, u32 value) { board.write(tBusSpace::chip, offset, 16, value); }
    void write32(u32 offset, u32 value) { board.write(tBusSpace::chip, offset, 32, value); }
    u32 read8(u32 offset) { return board.read(tBusSpace::chip, offset, 8); }
    u32 read16(u32 offset) { return board.read(tBusSpace::chip, offset, 16); }
    u32 read32(u32 offset) { return board.read(tBusSpace::chip, offset, 32); }
    void writeBridge(u32 offset, u32 value) { board.write(tBusSpace::bridge, offset, 32, value); }
    u32 readBridge(u32 offset) { return board.read(tBusSpace::bridge, offset, 32); }

    // Must stay declared before board, whose constructor gets it. Tests also look here for what a
    // register write left in the bytes.
    std::shared_ptr<tEEPROMBytes> eeprom;
    tSimulatedBoard board;
};

constexpr u64 kMicrosecond = tBench::kMicrosecond, kMillisecond = tBench::kMillisecond;
