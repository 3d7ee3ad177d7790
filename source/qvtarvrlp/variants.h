// The building blocks of the product table: what the boards share, by variant A, B, C and so on.
#pragma once

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <algorithm>
#include <array>

extern const std::array<tAICaps, 12> kAIVariants;
extern const std::array<tAOCaps, 10> kAOVariants;
extern const std::array<tTerminalCaps, 21> kTerminalVariants;

// The entry of a letter, null for '-'. A letter that the table does not have does not compile.
template <class Table> consteval auto getVariant(const Table& variants, char letter)
{
    const auto index = static_cast<std::size_t>(letter - 'A');
    if (letter != '-' && index >= std::size(variants)) throw "no such variant";
    return letter == '-' ? nullptr : &variants[index];
}

// Whether the rows of a table carry the letters A, B, C and so on.
template <class Table> consteval bool areInOrder(const Table& rows)
{
    char letter = 'A';
    return std::ranges::all_of(rows, [&](const auto& row) { return row.letter == letter++; });
}

// The AI ranges, all symmetric about zero.
inline constexpr tScaledRange kRange10V{{-10, 0, kVolts}, {10, 0, kVolts}};
inline constexpr tScaledRange kRange5V{{-5, 0, kVolts}, {5, 0, kVolts}};
inline constexpr tScaledRange kRange2V{{-2, 0, kVolts}, {2, 0, kVolts}};
inline constexpr tScaledRange kRange1V{{-1, 0, kVolts}, {1, 0, kVolts}};
inline constexpr tScaledRange kRange500mV{{-500, -3, kVolts}, {500, -3, kVolts}};
inline constexpr tScaledRange kRange200mV{{-200, -3, kVolts}, {200, -3, kVolts}};
inline constexpr tScaledRange kRange100mV{{-100, -3, kVolts}, {100, -3, kVolts}};
inline constexpr tScaledRange kRange20mA{{-20, -3, kAmperes}, {20, -3, kAmperes}};
