/*
 * Passes timing queries and the export on to the attribute manager; before initialize there is
 * none, so getAttribute gives null and the export writes nothing.
 */
#include "source/qvtarvx/dravik/ctr/tDravikFREQOUTTimingExpert.h"

#include "source/qvtarvx/dravik/ctr/tDravikCtrAttributeManager.h"

namespace nQVUJX100 {
iAttribute* tDravikFREQOUTTimingExpert::getAttribute(i32 id, tStatus2& status)
{
    return manager ? manager->timingAttributes.getAttributePtr(id, status) : nullptr;
}

void tDravikFREQOUTTimingExpert::exportUserDesiredValues(iObjectWriter& writer, tStatus2& status)
{
    if (manager) manager->timingAttributes.exportUserDesiredValues(writer, status);
}
}
