/*
 * Finds the place of a power-up record by kind and index in a fixed table for this board layout; a
 * pair that find does not know gives -50003 and the place {0, 0}.
 */
#include "source/qvtarvp/dravik/zevra/eeprom/tZevra10DIOEEPROMContentMap.h"

#include "includes/qvhavr/tErrorSource.h"

namespace nQVUJP100 {
static constexpr tErrorSource kSource{"source/qvtarvp/dravik/zevra/eeprom/tZevra10DIOEEPROMContentMap"};

tEEPROMPlace tZevra10DIOEEPROMContentMap::locatePowerupRecord(u32 kind, u32 index, tStatus2& status) const
{
    static constexpr tPowerupRecords kRecords[] = {
        {1, {{{964, 4}, {896, 0}, {896, 0}}}},
        {2, {{{900, 4}, {896, 0}, {896, 0}}}},
    };
    if (status.code < 0) return {};
    if (const tEEPROMPlace* place = find(kRecords, kind, index)) return *place;
    kSource.report(status, -50003, 64);
    return {};
}
}
