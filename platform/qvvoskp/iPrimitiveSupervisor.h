// Supervisors, and what a run-time offers them.
#pragma once

#include "platform/qvvoskp/names.h"

namespace nQVDOSK100 {
class iRuntimeFacade {
public:
    virtual ~iRuntimeFacade() = default;
    virtual u32 beginWait(tStatus2&) = 0; // 1 = a blocking wait may go ahead
    virtual void endWait(tStatus2&) = 0;
    virtual tObject* getRuntimeObject(const tClass&, tStatus2&) = 0;
};
class iPrimitiveSupervisorMap {
public:
    virtual ~iPrimitiveSupervisorMap() = default;
    virtual tObject* getSupervisor(u32 runtimeID, tStatus2&) = 0;
};

class iPrimitiveSupervisor : public virtual tObject {
public:
    QV_CLASS_ID(iPrimitiveSupervisor, tObject)
    virtual void initialize(const iPrimitiveSettings&, iRuntimeFacade*, tStatus2&) = 0;
    virtual void deploy(const iPrimitiveSettings&, tStatus2&) = 0;
    virtual void link(iPrimitiveSupervisorMap*, tStatus2&) = 0;
    virtual void reserveResource(tStatus2&) = 0;
    virtual void linkResource(tStatus2&) = 0;
    virtual void unlinkResource(tStatus2&) = 0;
    virtual void releaseResource(tStatus2&) = 0;
    virtual void unlink(tStatus2&) = 0;
    virtual void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2&) = 0;
    virtual void requestCancel(tStatus2&) = 0;
    virtual void commitCancel(tStatus2&) = 0;
};
}
