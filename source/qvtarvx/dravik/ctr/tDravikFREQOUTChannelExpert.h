// The frequency output of a board: one of two timebases, divided by 1 to 16. Turns the frequency that the
// user wants into the nearest one at or above it that the board can put out.
#pragma once

#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvx/tChannelExpert.h"
#include "source/qvtarvx/tSettingsManager.h"

struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
struct tDravikCtrAttributeManager;

class tDravikFREQOUTChannelExpert final : public tChannelExpert {
public:
    // Both belong to the device expert.
    tDravikFREQOUTChannelExpert(const tDeviceCapabilityRecord& board, tDravikCtrAttributeManager& manager)
        : board(board), manager(manager)
    {
    }
    void initializeOutput(const tWString& newName, iTaskFacade* newTask, iChannelExpert* newParent,
                          const tGUID& newDevice, tStatus2& status);
    void commit(tStatus2& status);

    void addCommitControlOperations(tControlOperations& to, tStatus2& status);
    void addStartControlOperations(tControlOperations& to, tStatus2& status);
    void addStopControlOperations(tControlOperations& to, tStatus2& status);
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status);

    tObject* queryInterface(const tClass&, tStatus2&) override { return nullptr; }
    iAttribute* queryChannelAttributePtr(i32, const tWString&, tStatus2&) override { return nullptr; }
    iAttribute* queryChannelAttributePtr(i32 id, tStatus2& status) override;
    void exportChannelAttributes(iObjectWriter& writer, tStatus2& status) override;

private:
    void chooseFrequency(tStatus2& status);

    const tDeviceCapabilityRecord& board;
    tDravikCtrAttributeManager& manager;
    tGUID device;
    tSettingsManager<nQVUJR100::tDravikFREQOUTPrimitiveSettings> output;
};
}
