// Sets the calibration pulses of one board.
#pragma once

#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvr/cal/managers/iCalPWMRuntimeManager.h"
#include "source/qvtarvr/tRuntimeHost.h"

struct tDeviceCapabilityRecord;

namespace nQVUJR100 {
class tCalPWMRuntimeManager final : public iCalPWMRuntimeManager {
public:
    tCalPWMRuntimeManager(const std::string& hostName, const tGUID& device,
                          const tDeviceCapabilityRecord& record, tStatus2& status);
    ~tCalPWMRuntimeManager() override;

    void createRuntime(tStatus2& status) override;
    void destroyRuntime(tStatus2& status) override;
    void writePulseSetting(u32 value, tStatus2& status) override;

private:
    const std::string hostName;
    const tGUID device;
    const tDeviceCapabilityRecord& record;
    tCalPWMSettings settings;
    tRuntimeHost runtime;
    bool isActive = false;
};
}
