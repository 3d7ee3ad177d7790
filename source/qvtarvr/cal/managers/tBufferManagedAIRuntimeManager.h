// The part of an acquisition that needs no board: keeps the samples and takes their means.
#pragma once

#include "source/qvtarvr/cal/managers/iAIRuntimeManager.h"

#include <vector>

namespace nQVUJR100 {
class tBufferManagedAIRuntimeManager : public iAIRuntimeManager {
public:
    void readChannelAverages(double* means, tStatus2& status) override;
    const void* getSampleBuffer(tStatus2& status) override;
    void setSampleSizeInBytes(u32 size, tStatus2& status) override;
    u32 getSampleSizeInBytes(tStatus2& status) override;

protected:
    // Makes room for all samples of an acquisition. On an error the one before still holds.
    void prepareSampleBuffer(const tAIAcquisition& acquisition, tStatus2& status);

    u32 sampleSize = 0; // bytes
    u32 channelCount = 0;
    u32 samplesPerChannel = 0;

private:
    template <class Sample> void average(double* means) const;

    bool hasSignedSamples = false;
    std::vector<u8> samples;
};
}
