// A sample clock that is one of the board's own timebases has that timebase's rate.
#pragma once

#include "includes/qvhavr/tolerance.h"
#include "platform/crt/tWString.h"

namespace nQVUJX100 {
// Does the source name a timebase that has another rate?
inline bool contradictsTimebase(const tWString& source, double rate)
{
    struct tRow {
        const char16_t* name;
        double frequency;
    };
    static constexpr tRow kRows[] = {
        {u"100kHzTimebase", 1.0e5}, {u"10MHzRefClock", 1.0e7},  {u"20MHzTimebase", 2.0e7},
        {u"80MHzTimebase", 8.0e7},  {u"100MHzTimebase", 1.0e8},
    };
    for (const tRow& row : kRows)
        if (source.find(row.name) >= 0 && !isNearlyEqual(rate, kTolerance, row.frequency)) return true;
    return false;
}
}
