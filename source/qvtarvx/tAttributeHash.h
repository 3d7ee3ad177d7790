// The ids of the attributes that one kind of expert holds, in the order in which their values are exported.
#pragma once

#include "platform/crt/types.h"

#include <algorithm>
#include <array>
#include <span>

namespace nQVUJX100 {
// Maps an attribute id to its rank and walks the ids in rank order. A tTable takes a braced list
// and fills two arrays: the ids as listed, and entries sorted by id that remember their rank. A
// tAttributeHash only views such a table through two spans, so begin and end follow the list,
// while indexOf makes a binary search; nothing is hashed.
class tAttributeHash {
public:
    static constexpr u32 kNotHeld = 0xFFFFFFFF;

    // Finds ids by their rank.
    struct tEntry {
        i32 id;
        u32 index;
    };
    template <std::size_t count> struct tTable {
        std::array<i32, count> ids{};
        std::array<tEntry, count> sorted{};

        constexpr explicit tTable(const i32 (&list)[count])
        {
            for (u32 index = 0; index < count; ++index) {
                ids[index] = list[index];
                sorted[index] = {list[index], index};
            }
            // The index was stored before the sort, so it still gives the place in ids after the
            // entry has moved.
            std::sort(sorted.begin(), sorted.end(), [](tEntry a, tEntry b) { return a.id < b.id; });
        }
    };

    // Not explicit, so that an object can be initialised from a table with an equals sign. The
    // table is not copied and must outlive the object.
    template <std::size_t count> constexpr tAttributeHash(const tTable<count>& table)
        : ids(table.ids), sorted(table.sorted)
    {
    }

    u32 getCount() const { return static_cast<u32>(ids.size()); }
    u32 indexOf(i32 id) const
    {
        const auto entry = std::lower_bound(sorted.begin(), sorted.end(), id,
                                            [](const tEntry& entry, i32 id) { return entry.id < id; });
        // For an id that is not held the search stops at the next larger one or at the end, so the
        // end is tested first and then the id itself.
        return entry != sorted.end() && entry->id == id ? entry->index : kNotHeld;
    }
    auto begin() const { return ids.begin(); }
    auto end() const { return ids.end(); }

private:
    std::span<const i32> ids;
    std::span<const tEntry> sorted;
};

extern const tAttributeHash tAIChannelExpertAttributeHash;
extern const tAttributeHash tAIConversionLevelTimingExpertAttributeHash;
extern const tAttributeHash tAIDeviceExpertAttributeHash;
extern const tAttributeHash tAIWiringSubExpertAttributeHash;
extern const tAttributeHash tAOChannelExpertAttributeHash;
extern const tAttributeHash tAOTimingExpertAttributeHash;
extern const tAttributeHash tDeprecatedAODeviceExpertAttributeHash;
extern const tAttributeHash tCDIODeviceExpertDeviceAttributeHash;
extern const tAttributeHash tCDIODeviceExpertTimingAttributeHash;
extern const tAttributeHash tDravikFREQOUTChannelExpertAttributeHash;
extern const tAttributeHash tDravikFREQOUTTimingExpertAttributeHash;
}
