// The routes that a board offers depend on its connector and on its trigger bus. One row a variant.
#pragma once

#include "platform/crt/types.h"

#include <algorithm>
#include <array>
#include <initializer_list>
#include <span>

namespace nQVUJR100 {
enum tZevraVariantID : u8 { kNoKLAV37Pin, kNoKLAV, kPXI37Pin, kPXI, kKLAV37Pin, kKLAV };

// Groups of terminals that a board may have or lack. The index is the group's bit.
struct tTerminalSets {
    static constexpr const char* kNone = "WEVThisIsNotATerminalSet";

    consteval tTerminalSets(std::initializer_list<const char*> first, const char* entry30 = kNone)
    {
        names.fill(kNone);
        std::ranges::copy(first, names.begin());
        names[30] = entry30;
    }
    u32 getMask(std::span<const char* const> wanted) const; // null pointers and unknown names have no bit

    std::array<const char*, 32> names;
};

struct tZevraVariant {
    const char* topographyClass;
    u32 verticesCount; // of the graph of routes
    bool has37Pins;
    u32 topographySize, componentsSize; // bytes, once decompressed
    tTerminalSets terminalSets;
};

const tZevraVariant& getZevraVariant(tZevraVariantID id);
}
