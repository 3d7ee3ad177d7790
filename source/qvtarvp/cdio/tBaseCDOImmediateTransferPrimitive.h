// Clocked digital output that is written on the caller's thread. A finite one ends when its last sample has
// left the FIFO.
#pragma once

#include "source/qvtarvp/cdio/tCDIOImmediateTransferPrimitive.h"
#include "source/qvtarvp/cdio/tCDOEndWatch.h"

namespace nQVUJP100 {
class tBaseCDOImmediateTransferPrimitive final : public tCDIOImmediateTransferPrimitive {
public:
    struct tSettings {
        tCDIOSampleMode mode = kCDIONotConfigured;
        u32 totalSamples = 0;
        u32 writePath = 0; // 0 fills the FIFO; else each sample has to go out with the next clock
    };

    tBaseCDOImmediateTransferPrimitive(const tDeviceInfoRecord& deviceInfo, tBaseCDO_FIFOPrimitive& fifo);
    ~tBaseCDOImmediateTransferPrimitive() override { endWatch.unregisterObserver(); }

    void configure(const tSettings& newSettings) { wanted = newSettings; } // holds from the next commit on

    // The FIFO is committed after this.
    void commit(tStatus2& status);
    void start(tStatus2& status); // with an empty FIFO
    void stop(tStatus2& status);
    void uncommit(tStatus2& status);

    u32 write(u32 sampleCount, const void* buffer, tStatus2& status); // samples written, also on an error

private:
    u32 fill(u32 sampleCount, const u8* samples, tStatus2& status);
    u32 writeWithClock(u32 sampleCount, const u8* samples, tStatus2& status);

    tBaseCDO_FIFOPrimitive& fifo;
    tCDOEndWatch endWatch;
    tSettings wanted;
    tSettings settings; // copied at commit; nothing else changes them
};
}
