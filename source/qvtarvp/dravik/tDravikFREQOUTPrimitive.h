// The frequency output: a timebase, divided, on a terminal of the board.
#pragma once

#include "source/qvtarvp/tDeviceInfoPrimitive.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tDravikFREQOUTPrimitive final : public tDeviceInfoPrimitive {
public:
    tDravikFREQOUTPrimitive(nQVUJRLP100::nDravik::tDravik& chip, const tDeviceInfoRecord& deviceInfo)
        : tDeviceInfoPrimitive(deviceInfo), chip(chip)
    {
    }

    void setTimebaseSelect(u32 select, const tStatus2& status); // 0 is 10 MHz, else 100 kHz
    void setDivisor(u16 divisor, const tStatus2& status);       // 1 to 15; 0 stands for 16

    void program(tStatus2& status); // the two values; a running output takes them over
    void start(tStatus2& status);
    void stop(tStatus2& status);
    void reset(tStatus2& status); // off, with divisor 1, for the next user; on an error status too

private:
    nQVUJRLP100::nDravik::tDravik& chip;
    u32 timebaseSelect = 0;
    u16 divisor = 1;
};
}
