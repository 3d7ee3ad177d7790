// Packed version numbers.
#pragma once

#include "platform/crt/types.h"

#include <compare>

struct tSSVersion {
    u32 packed = 0; // major 31-24, minor 23-20, update 19-16, build 15-0
    void toString(char (&text)[16]) const;
    auto operator<=>(const tSSVersion&) const = default;
};
