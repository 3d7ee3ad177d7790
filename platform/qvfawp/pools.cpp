/*
 * Keeps digital lines reserved as bits in two masks, one per value of the identifier. Both calls
 * read mask and value through getLines, so a release has to name the lines just as the reservation
 * did.
 */
#include "platform/qvfawp/pools.h"

namespace nQVFAW110 {
namespace {
struct tLines {
    u32 mask = 0xFFFFFFFF;
    u32 value = 0;
};
tLines getLines(const iResourceIdentifier& identifier)
{
    tLines lines;
    if (const auto* masked = nQVBRQ100::cast<nQVDOSK100::tMaskedIdentifier>(&identifier))
        lines.mask = masked->getLineMask();
    if (const auto* lent = nQVBRQ100::cast<nQVFAW100::tVORMMaskedIdentifier>(&identifier))
        lines.value = lent->getValue();
    return lines;
}
}

u32 tDigMaskedReservationStrategy::reserve(const iResourceIdentifier& identifier, tStatus2& status)
{
    if (status.code < 0) return 0;
    const tLines lines = getLines(identifier);
    // With 0x0F held under value 1, a request for 0x18 under value 0 fails on bit 3.
    if ((reservedLines[0] | reservedLines[1]) & lines.mask) {
        status.code = -50103;
        return 0;
    }
    reservedLines[lines.value] |= lines.mask;
    return 1;
}

void tDigMaskedReservationStrategy::release(const iResourceIdentifier& identifier, tStatus2&)
{
    const tLines lines = getLines(identifier);
    reservedLines[lines.value] &= ~lines.mask;
}
}
