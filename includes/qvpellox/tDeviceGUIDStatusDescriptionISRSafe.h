// Names the failing device in an error report:
//
//     kSource.report(status, -200324, 211, tDeviceGUIDStatusDescriptionISRSafe(device));
//
// Building it never touches the caller's status.
#pragma once

#include "platform/qvvoskp/tStatus2DescriptionDeviceGUID.h"

namespace nQVUJR100::nQVPELLOX_1_0 {
class tDeviceGUIDStatusDescriptionISRSafe : public nQVDOSK110::tStatus2DescriptionDeviceGUID {
public:
    explicit tDeviceGUIDStatusDescriptionISRSafe(const tGUID& device)
        : tDeviceGUIDStatusDescriptionISRSafe(device, tStatus2())
    {
    }

private:
    tDeviceGUIDStatusDescriptionISRSafe(const tGUID& device, tStatus2&& scratch)
        : tStatus2DescriptionDeviceGUID(device, scratch)
    {
    }
};
}
