// The states in which digital lines come up when the power is switched on. The EEPROM keeps them.
#pragma once

#include "platform/qvtwelp/iProgPowerupPrim.h"

#include <vector>

struct tDeviceCapabilityRecord;

namespace nQVUJP100 {
class tEEPROM;
}

namespace nQVUJR100 {
using nQVLUD000::tPowerupState;

// All ports of a board whose lines go both ways. The state of port 0 has up to 32 lines, the others have 8.
class tDravikProgPowerupPrimitive final : public nQVLUD000::iProgPowerupPrim {
public:
    // Marks the EEPROM as one that holds such states.
    tDravikProgPowerupPrimitive(nQVUJP100::tEEPROM& eeprom, const tDeviceCapabilityRecord& record,
                                u32 portCount, tStatus2& status);

    void setPowerupStates(const tPowerupState* given, u32 count, tStatus2& status) override;
    tPowerupState* getPowerupStates(u32* count, tStatus2& status) override; // null on an error

private:
    void checkSignature(tStatus2& status);
    u32 getLineMask(u32 port) const;

    nQVUJP100::tEEPROM& eeprom;
    const u32 firstPortWidth;
    std::vector<tPowerupState> states; // by port
};

// The output port of a board whose lines have fixed directions. All its lines come up driven, or none.
class tDravikSinglePortProgPowerupPrimitive final : public nQVLUD000::iProgPowerupPrim {
public:
    // With a split width the EEPROM keeps the values in two groups of so many lines, a gap before each.
    tDravikSinglePortProgPowerupPrimitive(nQVUJP100::tEEPROM& eeprom, const tDeviceCapabilityRecord& record,
                                          u32 entry, u32 port, u32 splitWidth);

    void setPowerupStates(const tPowerupState* given, u32 count, tStatus2& status) override;
    tPowerupState* getPowerupStates(u32* count, tStatus2& status) override; // null on an error

private:
    u32 toStored(u32 values) const;
    u32 fromStored(u32 stored) const;

    nQVUJP100::tEEPROM& eeprom;
    const tDeviceCapabilityRecord& record;
    const u32 entry, splitWidth;
    u32 lineMask, bitOffset = 0;
    tPowerupState state;
};
}
