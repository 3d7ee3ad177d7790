/*
 * Resolves a product ID to the descriptor of a device with a counter block, by a linear search
 * through one constant table. A row stands either for a single board with its own ID or for a
 * family, which has kFamily there and a list of IDs. The pointer returned leads into that table,
 * so it stays valid and must not be freed.
 */
#include "source/qvtarvrlp/counterDevices.h"

#include <algorithm>

static constexpr u32 kDravik[] = {0x70B0, 0x70AF, 0x70F2, 0x716C, 0x70AA, 0x70B4, 0x70B8, 0x70B7, 0x71E0,
                                  0x70AB, 0x70B6, 0x70BD, 0x70BC, 0x70AC, 0x717D, 0x717F, 0x70AE, 0x70B5,
                                  0x70F3, 0x716D, 0x70B1, 0x70B9, 0x70AD, 0x70BA, 0x71E1, 0x70B2, 0x70BB,
                                  0x70BF, 0x70BE, 0x70B3, 0x72E8, 0x72E9, 0x719D, 0x7352};
static constexpr u32 kDravik37Pin[] = {0x716B, 0x7177, 0x71BC, 0x71BD, 0x71BE, 0x7281, 0x7282, 0x7307};
static constexpr u32 kDravik37Pin24V[] = {0x7209, 0x720A, 0x727B, 0x727C};
static constexpr u32 kDravik37Pin24VSourcingDO[] = {0x720B, 0x720C, 0x7279, 0x727A};
static constexpr u32 kDravikHarlo[] = {0x7322, 0x7323};
static constexpr u32 kDravikHarloIsolated37Pin[] = {0x7191, 0x7192};

static constexpr u32 kFamily = tCounterDeviceDescriptor::kFamily;
static constexpr tCounterDeviceDescriptor kDevices[] = {
    {"PCI-Q326", 0x2C60, {}},
    {"PCI-Q327", 0x1310, {}},
    {"PXI-Q327", 0x1360, {}},
    {"PXI-Q328", 0x2CC0, {}},
    {"PCI-Q329", 0x1E30, {}},
    {"PXI-Q329", 0x1E40, {}},
    {"PCI-Q301", 0x7171, {}},
    {"Dravik", kFamily, kDravik},
    {"Dravik37Pin", kFamily, kDravik37Pin},
    {"Dravik37Pin24V", kFamily, kDravik37Pin24V},
    {"Dravik37Pin24VSourcingDO", kFamily, kDravik37Pin24VSourcingDO},
    {"DravikHarlo", kFamily, kDravikHarlo},
    {"DravikHarloIsolated37Pin", kFamily, kDravikHarloIsolated37Pin},
};

const tCounterDeviceDescriptor* findCounterDeviceDescriptor(u32 productID, i32& status)
{
    // A negative status from an earlier step is passed on unchanged; zero or a positive one lets
    // the search run.
    if (status < 0) return nullptr;
    // 0x7209, for example, fails on the seven single boards and on the first two family lists,
    // then matches in kDravik37Pin24V.
    for (const tCounterDeviceDescriptor& device : kDevices)
        if (device.productID == productID || std::ranges::count(device.productIDs, productID)) return &device;
    status = -223747;
    return nullptr;
}
