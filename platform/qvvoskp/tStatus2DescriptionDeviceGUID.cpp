#include "platform/qvvoskp/tStatus2DescriptionDeviceGUID.h"

#include "platform/qvkwalp/reportKeys.h"

namespace nQVDOSK110 {
tStatus2DescriptionDeviceGUID::tStatus2DescriptionDeviceGUID(tGUID device, tStatus2& status)
{
    addReportItem(nQVKWAL100::kDeviceItem, device, status);
}
}
