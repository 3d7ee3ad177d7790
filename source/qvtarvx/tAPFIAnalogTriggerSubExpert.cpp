/*
 * Accepts APFI0 or APFI1 of the device as trigger source and keeps the matching selector, 2 or 3;
 * another terminal gives -50150 and leaves the selector as it was.
 */
#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvx/iChipAnalogTriggerSubExpert.h"

namespace nQVUJX100 {
void tAPFIAnalogTriggerSubExpert::verifySource(const tWString& terminal, tStatus2& status)
{
    constexpr tErrorSource kSource{"source/qvtarvx/tAPFIAnalogTriggerSubExpert"};
    if (status.code < 0) return;
    if (terminals->isSameTerminal(terminal, u"APFI0", *device, status))
        selector = 2;
    else if (terminals->isSameTerminal(terminal, u"APFI1", *device, status))
        selector = 3;
    else
        kSource.report(status, -50150, 59);
}
}
