// Comparison of names without regard to letter case: full case folding of Latin letters, so that "straße"
// equals "STRASSE". All other scripts compare exactly.
#pragma once

#include "platform/crt/types.h"

#include <algorithm>
#include <array>

namespace nCaseFolding {
// Every `step`-th unit from first to last folds to itself plus the offset.
struct tRow {
    char16_t first, last, step;
    i32 offset;
};
struct tExpansion {
    char16_t unit;
    char16_t folded[3];
    u32 count;
};

// clang-format off
inline constexpr tRow kRows[] = {
    {0x0041, 0x005A, 1,   32}, {0x00B5, 0x00B5, 1,  775}, {0x00C0, 0x00D6, 1,   32}, {0x00D8, 0x00DE, 1,   32},
    {0x0100, 0x012E, 2,    1}, {0x0132, 0x0136, 2,    1}, {0x0139, 0x0147, 2,    1}, {0x014A, 0x0176, 2,    1},
    {0x0178, 0x0178, 1, -121}, {0x0179, 0x017D, 2,    1}, {0x017F, 0x017F, 1, -268}, {0x0181, 0x0181, 1,  210},
    {0x0182, 0x0184, 2,    1}, {0x0186, 0x0186, 1,  206}, {0x0187, 0x0187, 1,    1}, {0x0189, 0x018A, 1,  205},
    {0x018B, 0x018B, 1,    1}, {0x018E, 0x018E, 1,   79}, {0x018F, 0x018F, 1,  202}, {0x0190, 0x0190, 1,  203},
    {0x0191, 0x0191, 1,    1}, {0x0193, 0x0193, 1,  205}, {0x0194, 0x0194, 1,  207}, {0x0196, 0x0196, 1,  211},
    {0x0197, 0x0197, 1,  209}, {0x0198, 0x0198, 1,    1}, {0x019C, 0x019C, 1,  211}, {0x019D, 0x019D, 1,  213},
    {0x019F, 0x019F, 1,  214}, {0x01A0, 0x01A4, 2,    1}, {0x01A6, 0x01A6, 1,  218}, {0x01A7, 0x01A7, 1,    1},
    {0x01A9, 0x01A9, 1,  218}, {0x01AC, 0x01AC, 1,    1}, {0x01AE, 0x01AE, 1,  218}, {0x01AF, 0x01AF, 1,    1},
    {0x01B1, 0x01B2, 1,  217}, {0x01B3, 0x01B5, 2,    1}, {0x01B7, 0x01B7, 1,  219}, {0x01B8, 0x01B8, 1,    1},
    {0x01BC, 0x01BC, 1,    1}, {0x01C4, 0x01C4, 1,    2}, {0x01C5, 0x01C5, 1,    1}, {0x01C7, 0x01C7, 1,    2},
    {0x01C8, 0x01C8, 1,    1}, {0x01CA, 0x01CA, 1,    2}, {0x01CB, 0x01DB, 2,    1}, {0x01DE, 0x01EE, 2,    1},
    {0x01F1, 0x01F1, 1,    2}, {0x01F2, 0x01F4, 2,    1}, {0x01F6, 0x01F6, 1,  -97}, {0x01F7, 0x01F7, 1,  -56},
    {0x01F8, 0x021E, 2,    1}, {0x0220, 0x0220, 1, -130}, {0x0222, 0x0232, 2,    1},
    {0x1E00, 0x1E94, 2,    1}, {0x1E9B, 0x1E9B, 1,  -58}, // Latin with marks
    {0x2160, 0x216F, 1,   16}, {0x24B6, 0x24CF, 1,   26}, // Roman numerals, circled letters
    {0xFF21, 0xFF3A, 1,   32},                            // full-width letters
};
inline constexpr tExpansion kExpansions[] = {
    {0x00DF, {'s', 's'}, 2},         {0x0130, {'i', 0x0307}, 2},      {0x0149, {0x02BC, 'n'}, 2},
    {0x01F0, {'j', 0x030C}, 2},      {0x1E96, {'h', 0x0331}, 2},      {0x1E97, {'t', 0x0308}, 2},
    {0x1E98, {'w', 0x030A}, 2},      {0x1E99, {'y', 0x030A}, 2},      {0x1E9A, {'a', 0x02BE}, 2},
    {0xFB00, {'f', 'f'}, 2},         {0xFB01, {'f', 'i'}, 2},         {0xFB02, {'f', 'l'}, 2},
    {0xFB03, {'f', 'f', 'i'}, 3},    {0xFB04, {'f', 'f', 'l'}, 3},    {0xFB05, {'s', 't'}, 2},
    {0xFB06, {'s', 't'}, 2},
};
// clang-format on

inline constexpr char16_t kExpands = 0xFFFF; // no character: the unit folds to more than one

constexpr char16_t foldByTable(char16_t unit)
{
    for (const tRow& row : kRows)
        if (unit >= row.first && unit <= row.last && (unit - row.first) % row.step == 0)
            return static_cast<char16_t>(unit + row.offset);
    for (const tExpansion& expansion : kExpansions)
        if (expansion.unit == unit) return kExpands;
    return unit;
}

// The letters of nearly all names, so that they fold without a search.
inline constexpr auto kCommon = [] {
    std::array<char16_t, 0x0233> folded{};
    for (std::size_t unit = 0; unit < folded.size(); ++unit)
        folded[unit] = foldByTable(static_cast<char16_t>(unit));
    return folded;
}();
}

// Writes the folding of a unit and answers its length, 1 to 3.
inline u32 foldUTF16Unit(char16_t unit, char16_t (&folded)[3])
{
    using namespace nCaseFolding;
    folded[0] = unit < kCommon.size() ? kCommon[unit] : foldByTable(unit);
    if (folded[0] != kExpands) return 1;
    for (const tExpansion& expansion : kExpansions) {
        if (expansion.unit != unit) continue;
        std::copy_n(expansion.folded, 3, folded);
        return expansion.count;
    }
    return 1;
}

// Reads a text as its folded units.
class tFoldedReader {
public:
    tFoldedReader(const char16_t* begin, const char16_t* end) : next(begin), end(end) {}

    bool atEnd() const { return used == count && next == end; }
    char16_t read()
    {
        if (used == count) {
            count = foldUTF16Unit(*next++, folded);
            used = 0;
        }
        return folded[used++];
    }

private:
    const char16_t* next;
    const char16_t* end;
    char16_t folded[3] = {};
    u32 count = 0, used = 0;
};

// -1, 0 or 1: a stands before b, equals it, or stands after it.
inline i32 compareCaseInsensitiveUTF16(const char16_t* aBegin, const char16_t* aEnd, const char16_t* bBegin,
                                       const char16_t* bEnd)
{
    const auto [aNext, bNext] = std::mismatch(aBegin, aEnd, bBegin, bEnd); // equal units need no folding
    tFoldedReader a(aNext, aEnd), b(bNext, bEnd);
    while (!a.atEnd() && !b.atEnd()) {
        const char16_t unitA = a.read(), unitB = b.read();
        if (unitA != unitB) return unitA < unitB ? -1 : 1;
    }
    return static_cast<i32>(b.atEnd()) - static_cast<i32>(a.atEnd());
}

inline bool startsWithCaseInsensitiveUTF16(const char16_t* aBegin, const char16_t* aEnd,
                                           const char16_t* bBegin, const char16_t* bEnd)
{
    tFoldedReader a(aBegin, aEnd), b(bBegin, bEnd);
    while (!b.atEnd())
        if (a.atEnd() || a.read() != b.read()) return false;
    return true;
}

// Index of the first place at or after start where the text goes on with the needle; -1 when there is none.
// An empty needle is found at a zero unit only.
inline i32 findCaseInsensitiveUTF16(const char16_t* text, std::size_t length, std::size_t start,
                                    const char16_t* needle, std::size_t needleLength)
{
    for (std::size_t at = start; at < length; ++at) {
        if (needleLength == 0
                ? text[at] == 0
                : startsWithCaseInsensitiveUTF16(text + at, text + length, needle, needle + needleLength))
            return static_cast<i32>(at);
    }
    return -1;
}
