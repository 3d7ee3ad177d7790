// A status description that names the failing device.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVDOSK110 {
class tStatus2DescriptionDeviceGUID : public nQVKWAL100::tStatus2Description {
public:
    tStatus2DescriptionDeviceGUID(tGUID device, tStatus2&);
};
}
