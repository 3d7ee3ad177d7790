// Clocked digital input that is read on the caller's thread.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDI_FIFOPrimitive.h"
#include "source/qvtarvp/cdio/tCDIOImmediateTransferPrimitive.h"

namespace nQVUJP100 {
class tBaseCDIImmediateTransferPrimitive final : public tCDIOImmediateTransferPrimitive {
public:
    struct tSettings {
        tCDIOSampleMode mode = kCDIONotConfigured;
        u32 totalSamples = 0;
        u32 keepNewest = 0; // a read that finds more samples than it takes answers the newest ones
        u32 warnWhenDataRemain = 0;
    };

    tBaseCDIImmediateTransferPrimitive(const tDeviceInfoRecord& deviceInfo, tBaseCDI_FIFOPrimitive& fifo);

    void configure(const tSettings& newSettings) { wanted = newSettings; } // holds from the next commit on

    void commit(tStatus2& status);
    void start(tStatus2& status);
    void stop(tStatus2& status);
    void uncommit(tStatus2& status) { fifo.stopIfRunning(status); }

    // Waits for whole samples. Answers how many came, also after a time-out, an abort or lost samples.
    u32 read(void* buffer, u32 sampleCount, tStatus2& status);

private:
    bool waitForSample(tStatus2& status); // false after a time-out
    bool takeSample(u8* target, tStatus2& status);
    void replaceByNewest(u8* samples, u32 count, tStatus2& status);
    void checkFIFO(tStatus2& status);

    tBaseCDI_FIFOPrimitive& fifo;
    tSettings wanted;
    tSettings settings; // copied at commit; nothing else changes them
};
}
