// A simulated board with its driver, as tasks find it: all that it has is in the resource pool.
#pragma once

#include "host/tSimulatedDevice.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/time.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"

#include <gtest/gtest.h>

inline constexpr tGUID kDevice{1, 2, 3, 4};

struct tDrivenBoard {
    static constexpr u64 kMicrosecond = 1000, kMillisecond = 1'000'000;

    explicit tDrivenBoard(const tModel& model) : device(model, kDevice, loading)
    {
        EXPECT_EQ(loading.code, 0) << loading.getFile() << ' ' << loading.getLine();
        board.recordsOutputs = true;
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

    tStatus2 loading;
    tSimulatedDevice device;
    tSimulatedBoard& board = device.board;
};
