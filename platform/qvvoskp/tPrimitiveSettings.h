// Base of all settings: the run-time id under which their supervisor runs.
#pragma once

#include "platform/qvbrqp/iCloneableExternalizable.h"
#include "platform/qvvoskp/names.h"
#include "platform/qvvoskp/tControlOperation.h"

namespace nQVDOSK100 {
class iPrimitiveSettings : public virtual nQVBRQ100::iCloneableExternalizable {
public:
    QV_CLASS_ID(iPrimitiveSettings, nQVBRQ100::iCloneableExternalizable)
    virtual void setRuntimePrimitiveID(u32 id, tStatus2&) = 0;
    virtual u32 getRuntimePrimitiveID(tStatus2&) const = 0;
};

class tPrimitiveSettings : public iPrimitiveSettings {
public:
    QV_OBJECT(tPrimitiveSettings, iPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override;
    void writeExternal(iObjectWriter&, i32& code) const override;
    void readExternal(iObjectReader&, i32& code) override;
    void setRuntimePrimitiveID(u32 id, tStatus2&) override;
    u32 getRuntimePrimitiveID(tStatus2&) const override;

    u32 runtimePrimitiveID = kNoRuntimeID;
};
}
