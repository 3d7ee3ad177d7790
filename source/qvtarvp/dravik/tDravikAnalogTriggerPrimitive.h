// The analog trigger: compares an analog signal with one or two levels and gives a digital signal, on which
// the other functions of the board can start, pause or count.
#pragma once

#include "includes/qvhavr/tTimeoutTimer.h"
#include "platform/qvkwalp/tStatus2.h"
#include "source/qvtarvp/tPrimitiveState.h"

struct tAnalogTriggerCaps;

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class iReferenceVoltagePrimitive;

class tDravikAnalogTriggerPrimitive {
public:
    struct tConfiguration {
        u32 triggerSource = 0;      // 1 the channel being converted, 2 "APFI0", 3 "APFI1"
        u32 triggerMode = 0;        // 0 below, 1 above, 2 inside, 3 above and 4 below with hysteresis
        u32 levelA = 0, levelB = 0; // high and low, as values of the two references
        u32 value5 = 0, value6 = 0; // not for the chip: settings and coupling of the source channel
    };

    // The references are borrowed.
    tDravikAnalogTriggerPrimitive(iReferenceVoltagePrimitive& referenceA,
                                  iReferenceVoltagePrimitive& referenceB, const tAnalogTriggerCaps& caps,
                                  nQVUJRLP100::nDravik::tDravik& chip, tStatus2& status);
    ~tDravikAnalogTriggerPrimitive();
    tDravikAnalogTriggerPrimitive(const tDravikAnalogTriggerPrimitive&) = delete;
    tDravikAnalogTriggerPrimitive& operator=(const tDravikAnalogTriggerPrimitive&) = delete;

    bool isUsable() const; // has its chip

    void configure(const tConfiguration& newConfiguration, const tStatus2& status); // takes a new commit
    const tConfiguration& getConfiguration() const { return configuration; }

    void commit(tStatus2& status); // sleeps until the levels have settled
    void arm(tStatus2& status);
    void uncommit(tStatus2& status); // also disarms
    void uncommitIfCommitted(tStatus2& status);

private:
    void reset(tStatus2& status);
    void program(tStatus2& status);
    void setLevels(u32 levelA, u32 levelB, tStatus2& status);

    tPrimitiveState state;
    tConfiguration configuration;
    nQVUJRLP100::nDravik::tDravik& chip;
    iReferenceVoltagePrimitive& referenceA;
    iReferenceVoltagePrimitive& referenceB;
    tTimeoutTimer settlingTimer;
};
}
