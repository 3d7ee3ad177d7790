#include "platform/qvvoskp/tStatus2DescriptionDeviceGUID.h"

namespace nQVDOSK110 {
tStatus2DescriptionDeviceGUID::tStatus2DescriptionDeviceGUID(tGUID device, tStatus2& status)
{
    addReportItem(1, device, status);
}
}
