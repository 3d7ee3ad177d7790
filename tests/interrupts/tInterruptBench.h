// A board whose interrupt line and status registers a test sets by hand, and handlers that count their calls.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/board/board.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"

#include <gtest/gtest.h>

// A test passes register values to raise(), which makes the board's reads return them, puts up the
// interrupt line, lets the simulation take interrupts and then withdraws both. Handlers keep a
// reference to the same board, so the primary one can lower the line while raise() is still
// running. What was written to registers meanwhile comes back from takeWrites() in the same value
// type, whose equality and stream output let a failed comparison print readable registers.
struct tRegisterValue {
    u32 offset, bits, value;
    bool operator==(const tRegisterValue&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const tRegisterValue& it)
    {
        return out << std::hex << "0x" << it.offset << ":" << std::dec << it.bits << std::hex << " = 0x"
                   << it.value << std::dec;
    }
};
using tRegisterValues = std::vector<tRegisterValue>;

struct tRaisedBoard : tSimulatedBoard {
    static constexpr u32 kKey = 3;

    tRaisedBoard() : tSimulatedBoard(kModelQ318, blankEEPROM()) {}
    ~tRaisedBoard() override { nSimulation::removeBoard(node); }
    bool isInterruptAsserted() override
    {
        return usesOwnLine ? tSimulatedBoard::isInterruptAsserted() : isRaised;
    }

    // Lets an interrupt with this status happen; afterwards the line is down, whoever took it.
    void raise(const tRegisterValues& status)
    {
        // The values must be in place before the line goes up, since handlers read them during
        // takeInterrupts(). Each lambda keeps its own copy of the value.
        for (const auto& [offset, bits, value] : status)
            overrideRead(offset, bits, [value] { return value; });
        isRaised = true;
        nSimulation::takeInterrupts();
        isRaised = false;
        for (const auto& it : status) overrideRead(it.offset, it.bits, {});
    }
    tRegisterValues takeWrites()
    {
        // Exchanging the log for an empty one means that a second call returns just the writes
        // made since the first.
        tRegisterValues taken;
        for (const tWrite& write : std::exchange(writes, {}))
            taken.push_back({write.offset, write.bits, write.value});
        return taken;
    }

    iDeviceNode* node = nSimulation::addBoard({.key = kKey, .model = this});
    bool isRaised = false;
    bool usesOwnLine = false; // the simulated board's, in place of the test's
};

struct tCountingHandler : nQVHAVR100::iInterruptHandler, nQVHAVR100::iSecondaryInterruptHandler {
    explicit tCountingHandler(tRaisedBoard& board, u32 answer = 2) : board(board), answer(answer) {}
    u32 handleInterrupt() override
    {
        // From here isInterruptAsserted() answers false, unless usesOwnLine is set, so the
        // interrupt counts as served before raise() itself lowers the line.
        board.isRaised = false;
        ++primary;
        return answer;
    }
    void handleSecondaryInterrupt() override { ++secondary; }

    tRaisedBoard& board;
    u32 answer;
    u32 primary = 0, secondary = 0;
};
