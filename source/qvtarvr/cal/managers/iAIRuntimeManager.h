// Short acquisitions of a calibration, without a task:
//
//     ai.configureAcquisition({.positiveInput = 263,
//                              .negativeInput = 257,
//                              .range = range,
//                              .clockDivisor = 83,
//                              .samplesPerChannel = 1000}, status);
//     const u32 scans = ai.readSamples(buffer, status);
//
// After one configuration the same acquisition can run several times.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "source/qvtarvrlp/tScaledValue.h"

#include <span>

namespace nQVUJR100 {
inline constexpr u32 kFirstConverter[] = {0};

struct tAIAcquisition {
    i32 positiveInput, negativeInput; // channel numbers or tInputCode
    tScaledRange range;               // with a low bound below 0, samples are signed
    u32 clockDivisor;                 // ticks between scans, 16 bits of it
    u32 samplesPerChannel;
    std::span<const u32> channels = kFirstConverter; // converters; each gives one sample a scan
    u32 filter = 0;
    u32 attribute104 = 0;
};

class iAIRuntimeManager {
public:
    virtual ~iAIRuntimeManager() = default;

    virtual void createRuntime(tStatus2& status) = 0; // nothing when there is one
    virtual void destroyRuntime(tStatus2& status) = 0;

    virtual void configureAcquisition(const tAIAcquisition& acquisition, tStatus2& status) = 0;
    // Runs it. Scans lie one behind the other in the buffer, which has room for all. Answers how many came.
    virtual u32 readSamples(void* buffer, tStatus2& status) = 0;
    // Runs it. One mean a channel, 0.0 each on an error.
    virtual void readChannelAverages(double* means, tStatus2& status) = 0;
    // What the last means were made of; valid until the next configuration.
    virtual const void* getSampleBuffer(tStatus2& status) = 0;

    // 2 or 4 bytes; at first as the board has it.
    virtual void setSampleSizeInBytes(u32 size, tStatus2& status) = 0;
    virtual u32 getSampleSizeInBytes(tStatus2& status) = 0;
    virtual void sendADCControl(tStatus2& status) = 0;
};
}
