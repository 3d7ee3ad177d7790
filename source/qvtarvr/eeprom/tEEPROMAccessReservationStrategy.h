// Lends the EEPROM to one client at a time.
#pragma once

#include "source/qvtarvr/resourcePools.h"

namespace nQVUJP100 {
class tEEPROM;
}

namespace nQVUJR100 {
class tEEPROMAccessReservationStrategy final : public iReservationStrategy {
public:
    u32 reserve(const iResourceIdentifier&, tStatus2& status) override;
    void release(const iResourceIdentifier&, tStatus2&) override { isHeld = false; }

    // Clients take the EEPROM first, and then the whole board.
    bool isInUse() const { return false; }

private:
    bool isHeld = false;
};
using tEEPROMResourcePool = tStrategyResourcePool<nQVUJP100::tEEPROM*, tEEPROMAccessReservationStrategy>;
}
