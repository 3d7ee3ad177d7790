// Counter attributes that a board publishes: none.
#pragma once

#include "platform/qvbevfp/iDeviceAttributes.h"

namespace nQVYTRR100 {
class tAttributeReflector : public nQVHUW100::iDeviceAttributes {
public:
    QV_OBJECT(tAttributeReflector, nQVHUW100::iDeviceAttributes)
    void initialize(u32 productID, tStatus2&);
};
}
