// Settings of analog input that is read on the caller's thread, straight from the FIFO or through DMA.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tAIImmediateTransferSettings : tSettings<tAIImmediateTransferSettings> {
    QV_OBJECT(tAIImmediateTransferSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    u32 word1 = 0;
    u32 onDemand = 1; // every read starts its scan and has a time of its own
    u32 lateCheck = 0;
    u32 lateLimit = 100; // reads before the first one counts as late
    u32 lateIsWarning = 0;
    u32 newestScanOnly = 0; // hardware-timed single point: older scans are dropped
    u32 waitMode = 1;       // 1 poll, 2 block, 3 yield
    u32 timeout = kNotSet;
    u32 timeoutUnit = 4; // seconds
    tSSTimeAbsolute samplePeriod;
    u32 bytesPerScan = 1;
    u32 counterA = 0;
    u32 counterB = 0;
    u32 limitA = 0;
    u32 limitB = 0;
    u32 word16 = 0;
    u32 word17 = 0;
    u32 schedulerKey = kNotSet;
    u32 signalKind = 0;
    u32 word20 = 0;
    u32 noEvents = 0; // the end of a run and its errors are not reported

    auto fields(auto&& visit)
    {
        return visit(streamedAs<u64>(word1), onDemand, lateCheck, lateLimit, lateIsWarning, newestScanOnly,
                     waitMode, timeout, timeoutUnit, counterB, limitA, limitB, word16, word17, schedulerKey,
                     signalKind, samplePeriod, bytesPerScan, counterA, word20, noEvents, identifier,
                     runtimePrimitiveID);
    }
};
}
