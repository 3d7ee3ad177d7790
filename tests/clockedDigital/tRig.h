// A board whose clocked digital lines count up, or are recorded, with one sample clock for both directions.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/board/board.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/thread.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvp/dravik/tDravikCDIOSubsystem.h"
#include "source/qvtarvp/iDoneObserver.h"
#include "source/qvtarvr/cdio/transferPartners.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <gtest/gtest.h>

#include <numeric>

using namespace nQVUJP100;
using namespace nQVUJR100;
using namespace nQVUJRLP100::nDravik;

struct tRig {
    static constexpr u32 kKey = 3, kClock = 5; // PFI4
    static constexpr u64 kPeriod = 10'000;

    tRig()
    {
        initDeviceInfoRecord(info, &device, kKey, *node, record, status);
        chip.write(cdiMode.clockSource, kClock, status);
        chip.write(cdoMode.clockSource, kClock, status);
        chip.write(portDirection, ~0u, status);
        chip.write(cdoLines, ~0u, status);
        board.recordsOutputs = true;
        board.logsWrites = false;
    }
    ~tRig()
    {
        stopClock();
        EXPECT_EQ(status.code, 0) << status.getFile() << ":" << status.getLine();
    }

    // From now on each clock finds the next number on the lines of an input.
    void startClock()
    {
        stopClock();
        board.lineOutputs.clear();
        next = 0;
        scheduleClock();
    }
    void scheduleClock()
    {
        clock = nSimulation::schedule(nSimulation::now() + kPeriod, [this] {
            board.setLines(~0u, next++);
            board.pulse(kClock);
            scheduleClock();
        });
    }
    void stopClock() { nSimulation::cancel(clock); }
    void readLines() { chip.write(portDirection, 0, status); } // from outside, not what the board drives

    std::vector<u32> takeOutputs()
    {
        std::vector<u32> levels;
        for (const auto& each : std::exchange(board.lineOutputs, {})) levels.push_back(each.levels);
        return levels;
    }

    tStatus2 status;
    tGUID device{{0x1234}};
    tSimulatedBoard board{kModelQ325, blankEEPROM()}; // 32 lines
    struct tNode {
        ~tNode() { nSimulation::removeBoard(node); }
        iDeviceNode* node;
    } owner{nSimulation::addBoard({.key = kKey, .dmaChannelCount = 6, .model = &board})};
    iDeviceNode* node = owner.node;
    const tDeviceCapabilityRecord* record = findCapabilityRecord(kModelQ325.productID, status.code);
    tDeviceInfoRecord info;
    tDravikBus bus{*node, *record, device, status};
    tDravik& chip = bus.getChip();
    tDravikCDIOSubsystem cdio{*record->correlatedDigital, bus, info, status};

private:
    u64 clock = 0;
    u32 next = 0;
};

inline std::vector<u32> countUp(u32 count)
{
    std::vector<u32> numbers(count);
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}
