// What becomes of the thresholds of an analog trigger: how levels become codes, and which settings take them.
#pragma once

#include "includes/qvjuv/tOptionalRange.h"
#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvx/tSettingsManager.h"

struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
struct tTriggerSourceChannel;

struct tAnalogTriggerValues {
    u32 sourceSelector, mode; // as the run-time settings name them
    u32 high, low;            // codes
    u32 settingsValue;        // of the source channel
    u32 isCoupledAC;
};

class iAnalogTriggerSettingsStrategy {
public:
    virtual ~iAnalogTriggerSettingsStrategy() = default;
    virtual void initialize(iTaskFacade* task, const tDeviceCapabilityRecord& capabilities,
                            const tGUID& device, tStatus2& status) = 0;

    // Comes before the levels of a trigger are converted, and may give the converter another range of codes.
    virtual void computeLevelRange(tOptionalRange& codeRange, const tTriggerSourceChannel& channel,
                                   tStatus2& status) = 0;
    // 1: the results are set. Otherwise the converter's range decides.
    virtual u32 convertLevel(const tTriggerSourceChannel& channel, double volts, double& codedVolts,
                             double& code, tStatus2& status) = 0;

    virtual void setValues(const tAnalogTriggerValues& values, tStatus2& status) = 0;
    virtual void release(tStatus2& status) = 0; // the task no longer needs the settings
    virtual void commit(tStatus2& status) = 0;
    virtual void addControlOperation(u32 code, tControlOperations& to, tStatus2& status) = 0;
};

class tAnalogTriggerDefaultSettingsStrategy final : public iAnalogTriggerSettingsStrategy {
public:
    void initialize(iTaskFacade* task, const tDeviceCapabilityRecord& capabilities, const tGUID& device,
                    tStatus2& status) override;
    void computeLevelRange(tOptionalRange&, const tTriggerSourceChannel&, tStatus2&) override {}
    u32 convertLevel(const tTriggerSourceChannel&, double, double&, double&, tStatus2&) override { return 0; }
    void setValues(const tAnalogTriggerValues& values, tStatus2& status) override;
    void release(tStatus2& status) override { manager.remove(status); }
    void commit(tStatus2& status) override { manager.commit(status); }
    void addControlOperation(u32 code, tControlOperations& to, tStatus2& status) override
    {
        manager.addControlOperation(code, to, status);
    }

private:
    tSettingsManager<nQVUJR100::tAnalogTriggerSettings> manager;
};
}
