// Answers the framework's questions about what a board can do: one attribute at a time, for the whole board
// or for a channel. -200197 says that the board does not have the attribute.
#pragma once

#include "platform/qvbevfp/iDeviceAttributes.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"

#include <memory>
#include <string_view>

struct tDeviceCapabilityRecord;

namespace nQVUJR100 {
struct tConfigurationFinalizer {
    void operator()(nQVSOLVCF100::tSOLVConfiguration* configuration) const
    {
        dropped([&](tStatus2& scratch) { configuration->finalize(scratch); });
    }
};
using tConfigurationPtr = std::unique_ptr<nQVSOLVCF100::tSOLVConfiguration, tConfigurationFinalizer>;

class tAttributeReflector : public nQVHUW100::iDeviceAttributes {
public:
    QV_OBJECT(tAttributeReflector, nQVHUW100::iDeviceAttributes)

    // May be repeated after a failure.
    void initialize(std::string_view configurationName, const tGUID& device,
                    const tDeviceCapabilityRecord* record, tStatus2& status);
    void getAttribute(i32 id, const tWString& physicalChannel, nQVBIM100::tValuePtr& value,
                      tStatus2& status) override;

private:
    const tDeviceCapabilityRecord* record = nullptr;
    std::unique_ptr<nQVHUW100::iDeviceAttributes> counters; // the counter library's part of the answers
    tConfigurationPtr configuration;
    tGUID device;
};

// The hardware configuration that the whole process shares, made by the first call. Null after a failure; the
// next call tries again.
nQVSOLVCF100::tSOLVConfiguration* getHardwareConfigurationSession(tStatus2& status);
}
