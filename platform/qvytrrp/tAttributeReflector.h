// Counter attributes that a board publishes: none.
#pragma once

#include "platform/qvbevfp/iDeviceAttributes.h"

namespace nQVYTRR100 {
// Keeps no state, so `getAttribute` answers the same for each product, id and channel, with or
// without `initialize`.
class tAttributeReflector : public nQVHUW100::iDeviceAttributes {
public:
    QV_OBJECT(tAttributeReflector, nQVHUW100::iDeviceAttributes)
    void initialize(u32 productID, tStatus2&);
    void getAttribute(i32 id, const tWString& physicalChannel, nQVBIM100::tValuePtr& value,
                      tStatus2& status) override;
};
}
