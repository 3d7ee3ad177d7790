/*
 * Finds the calibration entry that belongs to an input range or to an output range id. Both
 * searches are static and take the table as a pointer, so that a board without one yields an
 * error, whereas a mere miss returns null.
 */
#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

constexpr tErrorSource kSource{"source/qvtarvrlp/tCalRanges"};

const tAICalRange* tCalRanges::findByRange(const tCalRanges* ranges, const tScaledRange* range,
                                           tStatus2& status)
{
    if (!ranges) {
        kSource.report(status, -50004, 30);
        return nullptr;
    }
    // Matches by value, so the range may come from another table; a null range on either side
    // matches nothing.
    for (const tAICalRange& entry : ranges->inputs)
        if (tScaledValue::rangeEqualsPtr(entry.range, range, status.code)) return &entry;
    return nullptr;
}

const tAOCalRange* tCalRanges::findById(const tCalRanges* ranges, u32 id, tStatus2& status)
{
    if (!ranges) {
        kSource.report(status, -50004, 55);
        return nullptr;
    }
    const auto found = std::ranges::find(ranges->outputs, id, &tAOCalRange::id);
    return found != ranges->outputs.end() ? &*found : nullptr;
}
