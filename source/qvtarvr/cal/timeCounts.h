// Times as whole numbers of a unit:
//
//     const i64 seconds = toCount(time, kCountSeconds, kHalfToEven, status);
//     const tSSTimeAbsolute time = fromCount(seconds, kCountSeconds, status);
//
// An unknown unit or rounding is -50003, a count out of range -50175; then the answer is 0.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "platform/qvvunp/tSSTimeAbsolute.h"

namespace nQVUJR100 {
enum tCountUnit : u32 {
    kCountAttoseconds = 919263159,
    kCountFemtoseconds = 919263162,
    kCountPicoseconds = 919263165,
    kCountNanoseconds = 919263168,
    kCount100Nanoseconds = 919263170,
    kCountMicroseconds = 919263171,
    kCountMilliseconds = 919263174,
    kCountSeconds = 919263177,
    kCountMinutes = 919263179,
    kCountHours = 919263181,
    kCountDays = 919263183,
};
enum tCountRounding : u32 { kHalfToEven = 1, kTowardZero = 2, kUpwards = 3, kDownwards = 4 };

i64 toCount(const tSSTimeAbsolute& time, u32 unit, u32 rounding, tStatus2& status);
tSSTimeAbsolute fromCount(i64 count, u32 unit, tStatus2& status);
}
