// The devices that carry the counter and timer block: standalone counter boards, and board families.
#pragma once

#include "platform/crt/types.h"

#include <span>

struct tCounterDeviceDescriptor {
    const char* productName;
    u32 productID; // kFamily: all of the list
    std::span<const u32> productIDs;

    static constexpr u32 kFamily = 0xFFFFFFFF;
};

// Null with -223747 when the device has no counter block.
const tCounterDeviceDescriptor* findCounterDeviceDescriptor(u32 productID, i32& status);
