// The same layout on boards whose digital lines have fixed directions; only the power-up records differ.
#pragma once

#include "source/qvtarvp/eeprom/tPelraCalEEPROMContentMap.h"

namespace nQVUJP100 {
class tZevra10DIOEEPROMContentMap final : public tPelraCalEEPROMContentMap {
public:
    using tPelraCalEEPROMContentMap::tPelraCalEEPROMContentMap;
    tEEPROMPlace locatePowerupRecord(u32 kind, u32 index, tStatus2& status) const override;
};
}
