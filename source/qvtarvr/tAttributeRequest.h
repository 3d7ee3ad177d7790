// One question to a board's capability record, and the tables that answer it.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/iDeviceAttributes.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"

namespace nQVUJR100 {
constexpr tErrorSource kReflectorSource{"source/qvtarvr/tAttributeReflector"};
constexpr i32 kNotReflected = -200197;
constexpr std::string_view kDravikChips = " dvk"; // chip family

// Values that attributes may take, beyond those of nQVBEVA100.
enum tTriggerUsage : i32 { kPauseTrigger = 12489, kReferenceTrigger = 12490, kStartTrigger = 12491 };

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
        if (!value.get()) status.code = mergeStatusCode(status.code, -50352);
        return true;
    }
    bool publish(std::span<const double> list)
    {
        return publish(std::vector<double>(list.begin(), list.end()));
    }
    bool publishAcquisitionTypes(bool hasHardwareTimedSinglePoint)
    {
        std::vector<i32> values{nQVBEVA100::kFinite, nQVBEVA100::kContinuous};
        if (hasHardwareTimedSinglePoint) values.push_back(nQVBEVA100::kHardwareTimedSinglePoint);
        return publish(std::move(values));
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
        const bool divides = record.chipFamily != kDravikChips && !record.timebase->divisors.empty();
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
