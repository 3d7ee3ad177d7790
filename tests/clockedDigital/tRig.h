// A board whose clocked digital lines count up, or are recorded, with one sample clock for both directions.
#pragma once

#include "platform/qvvunp/thread.h"
#include "source/qvtarvp/dravik/tDravikCDIOSubsystem.h"
#include "source/qvtarvp/iDoneObserver.h"
#include "source/qvtarvr/cdio/transferPartners.h"
#include "tests/support/tLineClock.h"
#include "tests/support/tOpenedBoard.h"

#include <optional>

using namespace nQVUJP100;
using namespace nQVUJR100;
using namespace nQVUJRLP100::nDravik;

struct tRig : tOpenedBoard {
    tRig() : tOpenedBoard(kModelQ325) // 32 lines
    {
        chip.write(cdiMode.clockSource, kPFI4, status);
        chip.write(cdoMode.clockSource, kPFI4, status);
        chip.write(portDirection, ~0u, status);
        chip.write(cdoLines, ~0u, status);
        board.recordsOutputs = true;
        board.logsWrites = false;
    }
    ~tRig() { EXPECT_EQ(status.code, 0) << status.getFile() << ":" << status.getLine(); }

    // From now on each clock finds the next number on the lines of an input.
    void startClock()
    {
        board.lineOutputs.clear();
        continueClock();
    }
    void continueClock()
    {
        clock.reset();
        clock.emplace(board);
    }
    void stopClock() { clock.reset(); }
    void readLines() { chip.write(portDirection, 0, status); } // from outside, not what the board drives

    std::vector<u32> takeOutputs()
    {
        std::vector<u32> levels;
        for (const auto& each : std::exchange(board.lineOutputs, {})) levels.push_back(each.levels);
        return levels;
    }

    tDravikCDIOSubsystem cdio{*record.correlatedDigital, bus, info, status};

private:
    std::optional<tLineClock> clock;
};
