// Defaults of attributes as rows of a table, and the function that writes them:
//
//     constexpr tDefaultRow kBufferDefaults[] = {
//         // attribute, default, allowed values
//         {kInputBufferSize, 0},
//         {kOverwriteMode, kDoNotOverwrite, kOneOf<kOverwrite, kDoNotOverwrite>},
//         {kReadSleepTime, 0.001, kWithin<0.0, 4294967.295>},
//     };
//     applyDefaults(kBufferDefaults, boardClasses, provider, status);
//
// Ranges hold for what the user sets later: a default may lie outside its own.
#pragma once

#include "platform/qvbevfp/attributes.h"
#include "platform/qvbevfp/ranges.h"

#include <algorithm>
#include <limits>
#include <span>
#include <variant>

namespace nQVUJX100 {
using nQVJUV200::iAttributeProvider, nQVJUV200::tContinuousRangeFlyweight, nQVJUV200::tDiscreteRangeFlyweight;

// ----------------------------------------------------------------------------------------- default values

struct tListOfEmptyText {};
inline constexpr tListOfEmptyText kListOfEmptyText; // for lists of texts

struct tObserved { // the attribute's observer hears of the default
    i32 value;
};

using tDefaultValue = std::variant<i32, u32, u64, double, const char16_t*, tListOfEmptyText, tObserved>;

// ----------------------------------------------------------------------------------------- allowed values

// Whole numbers are in use as signed and as unsigned attributes.
struct tNumberList {
    const tDiscreteRangeFlyweight<i32>* asSigned;
    const tDiscreteRangeFlyweight<u32>* asUnsigned;
};
using tDefaultRange =
    std::variant<std::monostate, const tContinuousRangeFlyweight<u32>*,
                 const tContinuousRangeFlyweight<double>*, tNumberList,
                 const tDiscreteRangeFlyweight<double>*, const tDiscreteRangeFlyweight<const char16_t*>*>;

template <class T, T minimum, T maximum>
inline constexpr tContinuousRangeFlyweight<T> kContinuousRange{minimum, maximum, T{}};

template <auto minimum, auto maximum> constexpr tDefaultRange makeContinuousRange()
{
    if constexpr (std::is_floating_point_v<decltype(minimum)>)
        return &kContinuousRange<double, minimum, maximum>;
    else
        return &kContinuousRange<u32, minimum, maximum>;
}

template <class T, T... members> inline constexpr T kMembers[] = {members...};
template <class T, u32 b, u32 c, T... members> inline constexpr tDiscreteRangeFlyweight<T> kDiscreteRange{
    kMembers<T, members...>, sizeof...(members), 0, b, c};

template <auto first, auto... others> constexpr tDefaultRange makeList()
{
    if constexpr (std::is_floating_point_v<decltype(first)>)
        return &kDiscreteRange<double, 0, 0, first, others...>;
    else
        return tNumberList{&kDiscreteRange<i32, 0, 0, first, others...>,
                           &kDiscreteRange<u32, 0, 0, first, others...>};
}

template <std::size_t size> struct tLiteral {
    char16_t text[size];
    constexpr tLiteral(const char16_t (&literal)[size]) { std::copy_n(literal, size, text); }
};
template <tLiteral literal> inline constexpr const char16_t* kLiteral = literal.text;
template <tLiteral literal>
inline constexpr tDiscreteRangeFlyweight<const char16_t*> kLiteralRange{&kLiteral<literal>, 1, 0, 0, 0};

// What the table names.
template <auto minimum, auto maximum>
inline constexpr tDefaultRange kWithin = makeContinuousRange<minimum, maximum>();
template <auto... members> inline constexpr tDefaultRange kOneOf = makeList<members...>();
template <double... members> inline constexpr tDefaultRange kDownToOneOf =
    &kDiscreteRange<double, 1, 2, members...>;
template <double... members> inline constexpr tDefaultRange kUpToOneOf =
    &kDiscreteRange<double, 2, 1, members...>;
template <tLiteral text> inline constexpr tDefaultRange kOnlyText = &kLiteralRange<text>;

inline constexpr double kInfinity = std::numeric_limits<double>::infinity();
inline constexpr double kLargest = std::numeric_limits<double>::max();
inline constexpr tDefaultRange kAnything{};
inline constexpr tDefaultRange kAnyNumber = kWithin<-kLargest, kLargest>;

// ----------------------------------------------------------------------------------------- rows

struct tDefaultRow {
    i32 attribute;
    tDefaultValue value;
    tDefaultRange range = {};
    u32 boards = 0; // the row is for these classes of boards only; 0: for all
};

// Attributes that the provider does not hold are skipped. One that holds values of another type stays as it
// is, and the status becomes -89000; the rows after an error are not applied.
void applyDefaults(std::span<const tDefaultRow> set, u32 boardClasses, iAttributeProvider* provider,
                   tStatus2& status);
}
