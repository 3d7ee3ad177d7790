// Interfaces of objects that can be copied and streamed.
#pragma once

#include "platform/qvbrqp/iObjectStream.h"
#include "platform/qvbrqp/tObject.h"

namespace nQVBRQ100 {
class iCloneable : public virtual tObject {
public:
    QV_CLASS_ID(iCloneable, tObject)
    virtual iCloneable* clone(i32& code) const = 0; // caller owns it; null on an error
};
class iExternalizable : public virtual tObject {
public:
    QV_CLASS_ID(iExternalizable, tObject)
    virtual void writeExternal(iObjectWriter& writer, i32& code) const = 0;
    virtual void readExternal(iObjectReader& reader, i32& code) = 0;
};
class iCloneableExternalizable : public virtual iCloneable, public virtual iExternalizable {
public:
    QV_CLASS_ID(iCloneableExternalizable, iCloneable, iExternalizable)
};
}
