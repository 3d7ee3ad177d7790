// Keeps the settings of the timing engine that all boards of the family have.
#pragma once

#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvx/ai/iTimingSettingsStrategy.h"

namespace nQVUJX100 {
// Writes timing wishes into one settings object and commits them through its manager. The setters
// share the record behind `timing`, so a later call overwrites the fields of an earlier one, and
// commit passes on what has gathered there.
class tAITimingSettingsStrategy final : public iTimingSettingsStrategy {
public:
    void initialize(const tSettingsPlace& place, const char* supervisorClass, tStatus2& status) override;
    u32 getRuntimeID() const override { return manager.getRuntimeID(); }

    void setTimingMode(const tTimingMode& mode, tStatus2& status) override;
    void setConvertTiming(u32 divisor, u32 delayTicks, tStatus2& status) override;
    void setConvertPeriodMicroseconds(u32 period, tStatus2& status) override;
    void setSampleClockDivisor(u32 divisor, tStatus2& status) override;
    void setAcquisition(const tAcquisition& acquisition, tStatus2& status) override;
    void setField16(u32 value, tStatus2& status) override;

    void prepareCommit(bool stampProcess, bool clearSignal, tStatus2& status) override;
    void commit(tStatus2& status) override;

private:
    tSettingsManager<nQVUJR100::tAITimingControllerSettings> manager;
    // An alias into the manager's own settings, not a copy. The manager has to stay declared above
    // it, since members are constructed in that order.
    nQVUJP100::tAITimingRecord& timing = manager.settings.runtimeData.timing;
};
}
