/*
 * Translates field numbers that are common to both counters into the field IDs of tCtrPair. The
 * compiler expands kFieldRows into two complete tables, one for each way the pair is built in, and
 * the constructor picks one of them. A read or write is then a single lookup, followed by a call
 * to the pair, which does the access and sets the status.
 */
#include "objects/codegen/qvytr/qvytr/tYTRCtrHelper.h"

#include "objects/codegen/qvytr/qvytr/tCtrPair.h"

namespace nQVYTR100 {
namespace {
// Stands for a field that the chosen layout lacks. It is passed on to the pair like any ID, and
// the error comes from there.
constexpr u32 kNoField = 0xFFFFFFFF;

// kBoth marks rows that hold for either layout; the tables are made only for the other two.
enum tLayout { kBoth, kEmbedded, kStandalone };

// One run of consecutive field numbers, first to first + count - 1, for both counters. Two numbers
// may lead to the same field: 12, 13 and 14 repeat 1, 2 and 4.
struct tFieldRow {
    tLayout layout;
    u8 first; // number of the first field
    u8 count;
    std::array<u8, 2> registers; // one for each counter; one for both has the counters' fields side by side
    std::array<u8, 11> fields;
};

// clang-format off
constexpr tFieldRow kFieldRows[] = {
    // layout   fields   registers  numbers in the register
    {kBoth,       0,  1, { 0, 12}, {0}},
    {kBoth,       1, 11, { 1, 13}, {1, 2, 3, 5, 6, 7, 8, 9, 10, 11, 12}},
    {kBoth,      12,  3, { 1, 13}, {1, 2, 5}},
    {kEmbedded,  15,  8, { 3, 15}, {1, 3, 4, 5, 6, 7, 8, 9}},
    {kStandalone,15,  8, { 2, 14}, {1, 3, 4, 5, 6, 8, 9, 10}},
    {kStandalone,23,  3, { 4, 16}, {1, 2, 3}},
    {kBoth,      26,  8, { 5, 17}, {1, 2, 3, 4, 5, 6, 7, 8}},
    {kBoth,      34,  1, { 6, 18}, {0}},
    {kBoth,      35,  1, { 7, 19}, {0}},
    {kBoth,      36, 11, { 8, 20}, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}},
    {kBoth,      47,  3, { 9, 21}, {1, 3, 5}},
    {kBoth,      50,  1, {11, 11}, {2}},
    {kBoth,      51,  4, {23, 25}, {2, 3, 5, 6}},
    {kBoth,      57,  3, {27, 38}, {2, 3, 4}},
    {kBoth,      60,  1, {28, 39}, {1}},
    {kBoth,      61,  1, {29, 40}, {1}},
    {kBoth,      62,  1, {30, 41}, {1}},
    {kBoth,      63,  1, {31, 42}, {1}},
    {kBoth,      64,  1, {32, 43}, {1}},
    {kBoth,      65,  1, {33, 44}, {1}},
    {kBoth,      66,  2, {34, 45}, {2, 3}},
    {kBoth,      68,  2, {35, 35}, {1, 3}},
    {kBoth,      70,  3, {36, 36}, {1, 4, 6}},
    {kBoth,      73,  8, {37, 37}, {1, 3, 5, 7, 9, 11, 13, 15}},
};
// clang-format on

consteval tYTRCtrHelper::tFieldIDs makeFieldIDs(tLayout layout)
{
    tYTRCtrHelper::tFieldIDs ids;
    // What no row fills stays without a field: in the embedded layout these are 23 to 25, 55 and
    // 56.
    for (auto& counter : ids) counter.fill(kNoField);
    for (const tFieldRow& row : kFieldRows) {
        if (row.layout != kBoth && row.layout != layout) continue;
        // In a shared register the field of counter 1 has the next number. Row 68 names register
        // 35 with 1 and 3, so number 69 is field 3 for counter 0 and field 4 for counter 1.
        const bool isShared = row.registers[0] == row.registers[1];
        for (u32 counter = 0; counter < 2; ++counter)
            for (u32 i = 0; i < row.count; ++i)
                ids[counter][row.first + i] =
                    getFieldID(row.registers[counter], row.fields[i] + (isShared ? counter : 0));
    }
    // A row has one list of field numbers for both counters, which cannot express 2 and 4 against
    // 2 and 3.
    if (layout == kStandalone) { // the one place where the counters differ
        ids[0][55] = getFieldID(24, 2), ids[0][56] = getFieldID(24, 4);
        ids[1][55] = getFieldID(26, 2), ids[1][56] = getFieldID(26, 3);
    }
    return ids;
}
constexpr tYTRCtrHelper::tFieldIDs kEmbeddedFields = makeFieldIDs(kEmbedded);
constexpr tYTRCtrHelper::tFieldIDs kStandaloneFields = makeFieldIDs(kStandalone);
}

tYTRCtrHelper::tYTRCtrHelper(bool isEmbedded, tCtrPair& pair)
    : pair(pair), fieldIDs(isEmbedded ? kEmbeddedFields : kStandaloneFields)
{
}

// Takes a counter and a common number, unlike the function of the same name in makeFieldIDs, which
// takes a register and its own field number.
u32 tYTRCtrHelper::getFieldID(u32 counter, u32 field) const
{
    return field < kFieldCount ? fieldIDs[counter & 1][field] : kNoField;
}

void tYTRCtrHelper::writeCounterField(u32 counter, u32 field, u32 value, tStatus2& status, bool force)
{
    pair.writeFieldById(getFieldID(counter, field), value, status, force);
}

u32 tYTRCtrHelper::readCounterField(u32 counter, u32 field, tStatus2& status)
{
    return pair.readFieldById(getFieldID(counter, field), status);
}
}
