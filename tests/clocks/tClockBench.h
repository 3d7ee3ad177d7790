// An opened board whose clocks and triggers a test sets through the primitives.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/board/board.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/time.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <gtest/gtest.h>

struct tClockBench : testing::Test {
    static constexpr u64 kMicrosecond = 1000, kMillisecond = 1'000'000;

    static void wait(u64 nanoseconds)
    {
        i32 scratch = 0;
        tTimerTimeWaster::sleep(nanoseconds, &scratch);
    }

    tStatus2 status;
    tSimulatedBoard board{kModelQ318, blankEEPROM()};
    const std::unique_ptr<iDeviceNode, void (*)(iDeviceNode*)> node{
        nSimulation::addBoard({.key = 1, .productID = kModelQ318.productID, .model = &board}),
        nSimulation::removeBoard};
    const tDeviceCapabilityRecord& record = *findCapabilityRecord(kModelQ318.productID, status.code);
    nQVUJP100::tDravikBus bus{*node, record, tGUID{}, status};
    nQVUJRLP100::nDravik::tDravik& chip = bus.getChip();
};
