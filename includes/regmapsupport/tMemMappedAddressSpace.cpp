#include "includes/regmapsupport/tMemMappedAddressSpace.h"

#include "includes/qvhavr/tErrorSource.h"

constexpr tErrorSource kSource{"regmapsupport/tMemMappedAddressSpace"};

void tMemMappedAddressSpace::open(iBus* from, u32 space, u32 target, u32 offset, u32 length, tStatus2& status)
{
    if (status.code < 0) return;
    const tWindow opened = from->openWindow(space, target, offset, length, &status.code);
    if (!opened) return kSource.report(status, -50352, 68);
    bus = from;
    window = opened;
}

void tMemMappedAddressSpace::close()
{
    if (window) bus->releaseWindow(&window);
    bus = nullptr;
}
