// What a driver module implements for the driver broker.
#pragma once

#include "platform/qvvoskp/names.h"

namespace nQVDOSK100 {
class iDriver : public virtual tObject {
public:
    QV_CLASS_ID(iDriver, tObject)
    virtual void initialize(const tGUID& device, u32 deviceKey, tStatus2&) = 0;
    virtual void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2&) = 0;
};
class iDriverInitializer : public virtual tObject {
public:
    QV_CLASS_ID(iDriverInitializer, tObject)
    virtual void initialize(tDriverProxy&, tStatus2&) = 0;
};
class iDriverClientCompatibilityAdapter : public virtual tObject {
public:
    QV_CLASS_ID(iDriverClientCompatibilityAdapter, tObject)
    virtual void suspendDriver(tStatus2&) = 0;
    virtual void resumeDriver(tStatus2&) = 0;
};
// The older client: only its class is asked for.
class iDriverClient : public virtual tObject {
public:
    QV_CLASS_ID(iDriverClient, tObject)
};
}
namespace nQVDOSK120 {
class iDriverFinalizer : public virtual tObject {
public:
    QV_CLASS_ID(iDriverFinalizer, tObject)
    virtual void finalize(tDriverProxy&, tStatus2&) = 0;
};
class iDriverClient : public virtual tObject {
public:
    QV_CLASS_ID(iDriverClient, tObject)
    virtual void initialize(tDriverProxy&, tStatus2&) = 0;
    virtual void initializeDevice(tStatus2&) = 0;
    virtual void rebuildDevice(tStatus2&) = 0;
    virtual tObject* getInterface(const tClass&, tStatus2&) = 0; // the client keeps the object
};
}
