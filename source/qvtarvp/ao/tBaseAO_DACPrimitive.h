// One analog output: its range, and samples that go straight to the converter.
//
// dravik/ao/tDravikAO_DACPrimitive.cpp programs the range, for both kinds of converters.
#pragma once

#include "source/qvtarvp/tDeviceInfoPrimitive.h"
#include "source/qvtarvp/tPrimitiveState.h"

struct tErrorSource;

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tDravikBus;

struct tAO_DACConfiguration {
    u32 updateMode = 0; // 1 and 2 set bit 6 of the channel; 2 also waits for the converter where dacMode is 1
    u32 bipolar = 1;
    u32 referenceFlag = 0;
    u32 referenceCode = 0; // 0 and 5 10 V, 1 and 6 5 V, 3 APFI0, 4 APFI1, 8 to 11 output 0 to 3
    u32 offsetCode = 7;    // 7 0 V, 1 5 V, 3 APFI0, 4 APFI1, 8 to 11 output 0 to 3
    u32 dacMode = 0;
};

class tBaseAO_DACPrimitive : public tDeviceInfoPrimitive {
public:
    virtual void writeSample(i16 sample, tStatus2& status) = 0;
    u32 writeSamples(const i16* samples, u32 count, tStatus2& status) // one after the other
    {
        for (u32 i = 0; i < count; ++i) writeSample(samples[i], status);
        return count;
    }

    void commit(tStatus2& status);
    void uncommit(tStatus2& status);
    tDrivenState getState() const { return state.get(); }

    tAO_DACConfiguration configuration; // counts from the next commit on

protected:
    // What the kinds of converters do not share.
    struct tKind {
        const tErrorSource& source;
        u32 firstLine; // added to the lines of the errors
        bool dividesReference;
    };
    tBaseAO_DACPrimitive(const tKind& kind, u32 bipolar, u32 channel, tDravikBus& bus,
                         const tDeviceInfoRecord& deviceInfo, tStatus2& status);

    nQVUJRLP100::nDravik::tDravik& chip;
    tAO_DACConfiguration options; // of the last commit; nothing else changes them
    const u32 channel;
    tPrimitiveState state;

private:
    struct tSelections;
    void program(tStatus2& status);
    u32 select(const tSelections& selections, u32 value, tStatus2& status) const;

    const tKind kind;
};
}
