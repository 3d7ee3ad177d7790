/*
 * Grants the EEPROM to one holder until release clears the flag; meanwhile a further reserve gets
 * 0 and error -50103.
 */
#include "source/qvtarvr/eeprom/tEEPROMAccessReservationStrategy.h"

#include "includes/qvhavr/tErrorSource.h"

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/eeprom/tEEPROMAccessReservationStrategy"};

u32 tEEPROMAccessReservationStrategy::reserve(const iResourceIdentifier&, tStatus2& status)
{
    if (status.code < 0) return 0;
    if (!isHeld) return isHeld = true;
    kSource.report(status, -50103, 41);
    return 0;
}
}
