/*
 * Holds the fixed table of the board variants and translates names of terminal groups into the
 * bits of a variant.
 */
#include "source/qvtarvr/dravik/zevra/zevraVariants.h"

#include <string_view>

namespace nQVUJR100 {
// clang-format off
static constexpr tZevraVariant kVariants[] = { // by tZevraVariantID
    // topography                    vertices 37 pins  sizes         terminal sets
    {"nNoKLAVZevra37Pin::tTopography", 193,   true,  48048, 42598, {{"AI", "AO", "CTR0", "CTR1"}}},
    {"nNoKLAVZevra::tTopography",      182,   false, 47185, 42190, {{"AI", "AO", "APFI0", "APFI1", "ATRIG", "CTR0", "CTR1", "PFI8_15"}}},
    {"nPXIZevra37Pin::tTopography",    190,   true,  48406, 42598, {{"AI", "AO", "ATRIG", "CTR0", "CTR1", "TRIGBUS"}, "WEVSTARTRIG"}},
    {"nPXIZevra::tTopography",         182,   false, 47616, 42190, {{"AI", "AO", "APFI0", "APFI1", "ATRIG", "CTR0", "CTR1", "TRIGBUS"}, "WEVSTARTRIG"}},
    {"nKLAVZevra37Pin::tTopography",   190,   true,  48303, 42598, {{"AI", "AO", "ATRIG", "CTR0", "CTR1", "TRIGBUS"}}},
    {"nKLAVZevra::tTopography",        182,   false, 47513, 42190, {{"AI", "AO", "APFI0", "APFI1", "ATRIG", "CTR0", "CTR1", "PFI8_15", "TRIGBUS"}}},
};
// clang-format on

const tZevraVariant& getZevraVariant(tZevraVariantID id)
{
    // Unchecked: the id must be one of the enumerators, and the rows must stay in their order.
    return kVariants[id];
}

u32 tTerminalSets::getMask(std::span<const char* const> wanted) const
{
    u32 mask = 0;
    // Compares the text, not the pointers. For kNoKLAV37Pin, "AO" has index 1 and "CTR1" index 3,
    // so both together give 2 | 8 = 10. "WEVSTARTRIG" has bit 30 where a row names it.
    for (const char* name : wanted)
        for (u32 bit = 0; name && bit < names.size(); ++bit)
            if (std::string_view(name) == names[bit]) mask |= u32{1} << bit;
    return mask;
}
}
