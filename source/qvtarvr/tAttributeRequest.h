// One question to a board's capability record, and the tables that answer it.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvbevfp/iDeviceAttributes.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"

namespace nQVUJR100 {
constexpr tErrorSource kReflectorSource{"source/qvtarvr/tAttributeReflector"};
constexpr i32 kNotReflected = -200197;

struct tAttributeRequest {
    const tDeviceCapabilityRecord& record;
    i32 id;
    const tWString& channelName;
    nQVBIM100::tValuePtr& value;
    tStatus2& status;
    const tGUID& device;
    nQVSOLVCF100::tSOLVConfiguration* configuration;
    nQVHUW100::iDeviceAttributes* counters;

    template <class T> bool publish(T answer)
    {
        value.store(nQVBIM100::tValue<T>(std::move(answer)));
        return true;
    }
    bool publish(std::span<const double> list)
    {
        return publish(std::vector<double>(list.begin(), list.end()));
    }
    bool notReflected(u32 line)
    {
        kReflectorSource.report(status, kNotReflected, line);
        return false;
    }

    double timebaseRate(u32 divisor) const { return record.timebase->frequency / divisor; }
    // The clock that the rate dividers see when a task asks for the lowest rate.
    double slowestTimebase() const
    {
        const bool divides = record.chipFamily != " dvk" && !record.timebase->divisors.empty();
        return timebaseRate(divides ? std::ranges::max(record.timebase->divisors) : 1);
    }
};

template <class T> bool anySupports(std::span<const T> channels, u32 usageType)
{
    return std::ranges::any_of(channels,
                               [=](const T& channel) { return channel.usageTypes->contains(usageType); });
}

// Answers true when the attribute counts as handled, whether or not there was a value to publish.
struct tAttributeRow {
    i32 id;
    bool (*answer)(tAttributeRequest& request);
};
std::span<const tAttributeRow> getAIAttributes();      // need record.ai
std::span<const tAttributeRow> getAOAttributes();      // need record.ao
std::span<const tAttributeRow> getDigitalAttributes(); // need record.digital
}
