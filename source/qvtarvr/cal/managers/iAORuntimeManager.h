// Sets the analog outputs while a calibration measures them:
//
//     ao.configureChannel({.channel = 1, .referenceCode = 0}, status);
//     ao.writeSample(1, code, status);
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJR100 {
struct tAOChannelSetup {
    u32 channel;
    i32 updateMode = 0;
    i32 bipolar = 1;
    i32 referenceFlag = 0;
    i32 referenceCode;       // the range, as tAOCalRange::id has it
    u32 groundReference = 0; // 1: the outputs refer to ground
};

class iAORuntimeManager {
public:
    virtual ~iAORuntimeManager() = default;
    virtual void configureChannel(const tAOChannelSetup& setup, tStatus2& status) = 0;
    virtual void writeSample(u32 channel, u32 code, tStatus2& status) = 0; // at once; its low 16 bits count
    virtual void destroyRuntime(tStatus2& status) = 0;                     // for good: then all give -50150
};
}
