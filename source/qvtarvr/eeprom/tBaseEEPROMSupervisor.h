// The only way of tasks and calibrations to the EEPROM of a board: each control code is one operation of it.
// eepromCommands.h lists them.
#pragma once

#include "source/qvtarvp/eeprom/tEEPROM.h"
#include "source/qvtarvr/eeprom/tEEPROMSettings.h"
#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
class tBaseEEPROMSupervisor
    : public tActionSupervisor<tBaseEEPROMSupervisor, nQVUJP100::tEEPROM, tEEPROMSettings> {
public:
    QV_CLASS_ID(tBaseEEPROMSupervisor, iPrimitiveSupervisor)

protected:
    tBaseEEPROMSupervisor();

private:
    static const tAction kActions[];
    bool runCommand(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                    tStatus2& status) override;
    // The client may have gone without a word.
    void onRelease(tStatus2& status) override { endAccess(status); }

    template <auto begin> void beginAccess(tStatus2& status);
    void endAccess(tStatus2& status);
    bool hasAccess = false; // opened by this client, and not ended yet
};

class tEEPROMSupervisor final : public tBaseEEPROMSupervisor {
public:
    QV_OBJECT(tEEPROMSupervisor, tBaseEEPROMSupervisor)
};
}
