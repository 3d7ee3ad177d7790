// The phase-locked loop that ties the board's timebase to a reference clock from outside.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tDravikPLLPrimitive {
public:
    struct tSettings {
        u32 referenceSelect = 0; // 0: off
        u32 pllValue1 = 0, pllValue2 = 0;
    };

    explicit tDravikPLLPrimitive(nQVUJRLP100::nDravik::tDravik& chip) : chip(chip) {}

    bool isUsable() const; // has its chip

    // Brings the settings to the chip and waits until the loop has locked: -200245 when it does not.
    void program(tStatus2& status);

    tSettings settings;

private:
    void enable(tStatus2& status);
    void disable(tStatus2& status);
    void waitForLock(tStatus2& status);

    nQVUJRLP100::nDravik::tDravik& chip;
};
}
