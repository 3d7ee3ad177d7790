// The language in which clients talk to the EEPROM of a board: control codes of the EEPROM supervisor, and
// how their parameter blocks look.
//
// Reads and writes begin with a key (an address, a number of a record, or a calibration item) and the count
// of bytes. Written bytes follow, read ones come back in the output block. "Cached" works on the image of the
// EEPROM, which kFlushCache writes to the chip.
#pragma once

#include "source/qvtarvp/eeprom/iEEPROMContentMap.h"

#include <string_view>

namespace nQVUJR100 {
enum tEEPROMCommand : u32 {
    kSelectSection = 255,
    kGetSection = 256,
    kGetSectionPlace = 257, // length, address
    kGetSectionValues = 258,
    kGetMapOption = 259,
    kSetMapOptions = 260,

    kBeginReadAccess = 261,
    kBeginWriteAccess = 262,
    kEndAccess = 263,

    kWriteBytes = 264,
    kWriteCachedBytes = 265,
    kReadBytes = 266,
    kReadCachedBytes = 267,
    kReadCachedBlocks = 268, // address, size of a block, count of blocks
    kFlushCache = 269,
    kLoadCache = 270,
    kCopySection = 271,

    kWriteItem = 273,
    kWriteCachedItem = 274,
    kReadItem = 275,
    kReadCachedItem = 276,
    kWriteRecord = 277,
    kWriteCachedRecord = 278,
    kReadRecord = 279,
    kReadCachedRecord = 280,
    kWriteText = 281,
    kWriteCachedText = 282,
    kReadText = 283,
    kReadCachedText = 284,

    kLoadContentMapHeader = 285,
    kForwardToContentMap = 286,
};

// Calls visit with the values of a key in the order of the block. They lie there as in memory.
template <class Visit> auto visitKey(u32& addressOrRecord, Visit&& visit)
{
    return visit(addressOrRecord);
}
template <class Visit> auto visitKey(nQVUJP100::tCalibrationItem& key, Visit&& visit)
{
    static_assert(sizeof key == 32);
    auto& [low, high] = key.range;
    return visit(key.item, key.subsystem, key.channel, low.mantissa, low.exponent, low.unit, high.mantissa,
                 high.exponent, high.unit, key.kind);
}

// What the driver writes into a new EEPROM as passwords. They also mark EEPROMs that came from another board.
inline constexpr std::u16string_view kShortMakerTag = u"QV", kLongMakerTag = u"QVUJ";
}
