// Sets the outputs of one board, each through the supervisor of its converter. These come up with the first
// use of an output and stay until the end.
#pragma once

#include "source/qvtarvr/ao/tAOGroundRefSettings.h"
#include "source/qvtarvr/ao/tAO_DACSettings.h"
#include "source/qvtarvr/cal/managers/iAORuntimeManager.h"
#include "source/qvtarvr/tRuntimeHost.h"

struct tDeviceCapabilityRecord;

namespace nQVUJR100 {
class tAORuntimeManager final : public iAORuntimeManager {
public:
    tAORuntimeManager(const std::string& hostName, const tGUID& device, const tDeviceCapabilityRecord& record,
                      tStatus2& status);
    ~tAORuntimeManager() override;

    void configureChannel(const tAOChannelSetup& setup, tStatus2& status) override;
    void writeSample(u32 channel, u32 code, tStatus2& status) override;
    void destroyRuntime(tStatus2& status) override;

private:
    template <class Settings> struct tPart {
        Settings settings; // with the handle of its supervisor, while there is one
        bool isCommitted = false;
    };
    template <class Settings>
    void commit(tPart<Settings>& part, const char* supervisorClass, tStatus2& status);
    template <class Settings> void uncommit(tPart<Settings>& part, tStatus2& status);
    void switchGroundReference(u32 isWanted, tStatus2& status);

    const tGUID device;
    const tDeviceCapabilityRecord& record;
    tRuntimeHost runtime;
    std::vector<tPart<tAO_DACSettings>> channels;
    tPart<tAOGroundRefSettings> groundReference;
    bool refersToGround = false; // as last requested
};
}
