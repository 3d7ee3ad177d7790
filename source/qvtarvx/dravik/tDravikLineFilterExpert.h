// The digital filters of the lines from which counters take their signals. A counter task asks for the
// shortest pulse that shall pass; each line has one filter, so all who use it must agree. The framework's
// counter library creates the expert by name.
#pragma once

#include "platform/qvytrrp/iFilterLineManager.h"
#include "source/qvtarvr/dravik/tDravikLineFilterSettings.h"
#include "source/qvtarvx/tSettingsManager.h"

struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
class tDravikLineFilterExpert final : public nQVYTRR100::iFilterLineManager {
public:
    QV_OBJECT(tDravikLineFilterExpert, nQVYTRR100::iFilterLineManager)
    void initialize(const tGUID& newDevice, u32 filterCount, iTaskFacade* task,
                    nQVWEV220::iTerminalUtilities* newTerminals, tStatus2& status) override;
    void requestLineFilter(iAttribute* terminal, iAttribute* enable, iAttribute* minimumPulseWidth,
                           iAttribute* unsupported, tStatus2& status) override;
    void commitFilterSettings(tStatus2& status) override;
    void addCommitControlOperations(tControlOperations& to, tStatus2& status) override;
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status) override;
    u32 getFilterLine(const tWString& terminal, u32& line, u32& kind, tStatus2& status) override;

private:
    using tEntry = nQVUJR100::tLineFilterEntry;

    u32 chooseFilter(iAttribute* minimumPulseWidth, tStatus2& status) const;
    void addRequest(const tEntry& request, tStatus2& status);
    u32 getSlotLine(const tWString& terminal, u32& line, tStatus2& status) const;

    tGUID device;
    const tDeviceCapabilityRecord* board = nullptr; // null: the initialisation failed
    nQVWEV220::iTerminalUtilities* terminals = nullptr;
    std::vector<tSettingsManager<nQVUJR100::tDravikLineFilterSettings>> filters;
    std::vector<tEntry> requested, committed;
};
}
