#include "includes/qvpirk/convertTimeout.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvkwalp/reportKeys.h"

#include <cmath>

u32 convertTimeout(double seconds, tStatus2& status)
{
    constexpr tErrorSource kSource{"includes/qvpirk/convertTimeout"};
    constexpr u32 kForever = 0xFFFFFFFF;
    if (status.code < 0) return 0;
    if (seconds == -1.0 || seconds == HUGE_VAL) return kForever;

    const double milliseconds = std::ceil(seconds * 1000.0);
    if (seconds >= 0.0 && milliseconds < kForever) return static_cast<u32>(milliseconds);

    nQVKWAL100::tStatus2Description description;
    dropped(
        [&](tStatus2& scratch) { description.addReportItem(nQVKWAL100::kSecondsItem, seconds, scratch); });
    kSource.report(status, -200453, 47, description);
    return 0;
}
