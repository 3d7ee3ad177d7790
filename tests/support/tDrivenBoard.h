// A simulated board with its driver, as tasks find it: all that it has is in the resource pool.
#pragma once

#include "host/tSimulatedDevice.h"
#include "platform/qvvunp/simulation.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"
#include "tests/support/tSimulatedTime.h"

inline constexpr tGUID kDevice{1, 2, 3, 4};

struct tDrivenBoard : tSimulatedTime {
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

    tStatus2 loading;
    tSimulatedDevice device;
    tSimulatedBoard& board = device.board;
};
