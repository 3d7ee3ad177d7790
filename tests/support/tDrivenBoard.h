// A simulated board with its driver, as tasks find it: all that it has is in the resource pool.
#pragma once

#include "platform/board/board.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/time.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"

#include <gtest/gtest.h>

inline constexpr tGUID kDevice{1, 2, 3, 4};

struct tDrivenBoard {
    static constexpr u64 kMicrosecond = 1000, kMillisecond = 1'000'000;
    static constexpr u32 kKey = 1;

    explicit tDrivenBoard(const tModel& model)
        : board(model, calibratedEEPROM(model)),
          node(nSimulation::addBoard({.key = kKey, .productID = model.productID, .model = &board}))
    {
        tStatus2 status;
        nQVDOSK120::tDriverBroker::loadDriver(kDevice, kKey, {"nQVUJR100::tDriver", "", "", ""}, status);
        EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
        control(nQVUJR100::tDriver::kBuild);
        board.recordsOutputs = true;
    }
    ~tDrivenBoard()
    {
        dropped([](tStatus2& scratch) { nQVDOSK120::tDriverBroker::unloadDriver(kDevice, scratch); });
        nSimulation::removeBoard(node);
    }

    static void control(nQVUJR100::tDriver::tControlCode code)
    {
        tStatus2 status;
        nQVDOSK120::tDriverBroker::controlDriver(kDevice, code, nullptr, nullptr, status);
        EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
    }
    static void wait(u64 nanoseconds)
    {
        i32 code = 0;
        tTimerTimeWaster::sleep(nanoseconds, &code);
    }

    tSimulatedBoard board;
    iDeviceNode* node;
};
