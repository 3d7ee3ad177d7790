// Attributes that a board publishes.
#pragma once

#include "platform/qvbevfp/tValue.h"
#include "platform/qvbrqp/tObject.h"

namespace nQVHUW100 {
class iDeviceAttributes : public virtual tObject {
public:
    QV_CLASS_ID(iDeviceAttributes, tObject)
    virtual void getAttribute(i32 id, const tWString& physicalChannel, nQVBIM100::tValuePtr& value,
                              tStatus2& status) = 0;
};
// Adds no method: reading is the getAttribute of the base. It exists as a class identity of its
// own, apart from the writeable one.
class iReadableDeviceAttributes : public virtual iDeviceAttributes {
public:
    QV_CLASS_ID(iReadableDeviceAttributes, iDeviceAttributes)
};
// The virtual base matters for an object that is both readable and writeable: it then holds one
// iDeviceAttributes, and converting to that base stays unambiguous.
class iWriteableDeviceAttributes : public virtual iDeviceAttributes {
public:
    QV_CLASS_ID(iWriteableDeviceAttributes, iDeviceAttributes)
    virtual void setAttribute(i32 id, const tWString& physicalChannel, const nQVBIM100::iValue& value,
                              tStatus2& status) = 0;
    virtual void setAttribute(i32 id, const nQVBIM100::iValue& value, tStatus2& status) = 0;
};
}
