// What clients ask the driver of a board, through a proxy.
#pragma once

#include "includes/qvhavr/bracketed.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"
#include "source/qvtarvr/tParameterBlockValidateHelper.h"

namespace nQVUJR100 {
// The answer to a control code that asks for one number; 0 on an error.
inline u32 queryU32(tDriverProxy& driver, u32 code, tStatus2& status)
{
    u32 answer = 0;
    if (status.code < 0) return answer;
    nQVDOSK100::tFixedSizeControlParameterBlock out(sizeof answer);
    driver.control(code, nullptr, &out, status);
    readArgs(&out, status, answer);
    return answer;
}

// Holds something of the board during the steps.
template <class Steps>
void withReserved(tDriverProxy& driver, u32 reserve, u32 release, tStatus2& status, Steps&& steps)
{
    const auto send = [&](u32 code) {
        return [&driver, code](tStatus2& scratch) { driver.control(code, nullptr, nullptr, scratch); };
    };
    bracketed(status, send(reserve), send(release), steps);
}

// Keeps tasks off the board and its routes during the steps.
template <class Steps> void withReservedBoard(tDriverProxy& driver, tStatus2& status, Steps&& steps)
{
    withReserved(driver, tDriver::kReserveRoutes, tDriver::kReleaseRoutes, status, [&] {
        withReserved(driver, tDriver::kReserveBoard, tDriver::kReleaseBoard, status, steps);
    });
}
}
