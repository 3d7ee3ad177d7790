// A device expert that knows what its board can do.
#pragma once

#include "platform/qvbrqp/tObject.h"

struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
class iCapsProvider : public virtual tObject {
public:
    QV_CLASS_ID(iCapsProvider, tObject)
    virtual const tDeviceCapabilityRecord* getCapabilityRecord() const = 0;
};
}
