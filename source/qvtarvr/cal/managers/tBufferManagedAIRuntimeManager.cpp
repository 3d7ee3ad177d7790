#include "source/qvtarvr/cal/managers/tBufferManagedAIRuntimeManager.h"

#include "includes/qvhavr/tErrorSource.h"

#include <algorithm>

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/cal/managers/tBufferManagedAIRuntimeManager"};

void tBufferManagedAIRuntimeManager::prepareSampleBuffer(const tAIAcquisition& acquisition, tStatus2& status)
{
    const std::size_t needed =
        std::size_t{sampleSize} * acquisition.channels.size() * acquisition.samplesPerChannel;
    if (status.code < 0) return;
    if (samples.size() < needed && !allocating(status.code, [&] { samples.resize(needed); })) return;
    channelCount = static_cast<u32>(acquisition.channels.size());
    samplesPerChannel = acquisition.samplesPerChannel;
    hasSignedSamples = tScaledValue::isNegative(acquisition.range.low);
}

template <class Sample> void tBufferManagedAIRuntimeManager::average(double* means) const
{
    const auto* next = reinterpret_cast<const Sample*>(samples.data());
    for (u32 scan = 0; scan < samplesPerChannel; ++scan)
        for (u32 channel = 0; channel < channelCount; ++channel) means[channel] += *next++;
    for (u32 channel = 0; channel < channelCount; ++channel) means[channel] /= samplesPerChannel;
}

void tBufferManagedAIRuntimeManager::readChannelAverages(double* means, tStatus2& status)
{
    if (status.code < 0) return;
    std::fill_n(means, channelCount, 0.0);
    const u32 scans = readSamples(samples.data(), status);
    if (status.code >= 0 && (scans < samplesPerChannel || scans == 0)) kSource.report(status, -200157, 98);
    if (status.code < 0) return;
    if (sampleSize == sizeof(i16))
        hasSignedSamples ? average<i16>(means) : average<u16>(means);
    else
        hasSignedSamples ? average<i32>(means) : average<u32>(means);
}

const void* tBufferManagedAIRuntimeManager::getSampleBuffer(tStatus2& status)
{
    return status.code < 0 ? nullptr : samples.data();
}
void tBufferManagedAIRuntimeManager::setSampleSizeInBytes(u32 size, tStatus2& status)
{
    if (status.code >= 0) sampleSize = size;
}
u32 tBufferManagedAIRuntimeManager::getSampleSizeInBytes(tStatus2& status)
{
    return status.code < 0 ? 0 : sampleSize;
}
}
