// Bases of the object that tells what a board can do.
#pragma once

#include "platform/holq/IholqObjectEZPtr.h"
#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvbrqp/tObject.h"

#include <string>

namespace nQVJUV200 {
// The virtual base gives an object that implements several such interfaces a single tObject. Going
// from that tObject back to an interface needs a dynamic cast, as a static one cannot leave a
// virtual base.
class iDigitalPowerupStatesAccessor : public virtual tObject {
public:
    QV_CLASS_ID(iDigitalPowerupStatesAccessor, tObject)
    virtual void getPowerupExpertClassName(std::string& name, tStatus2&) = 0;
};
}

namespace nQVRUMX000 {
class iRUMXDeviceCapabilities : public virtual tObject {
public:
    QV_CLASS_ID(iRUMXDeviceCapabilities, tObject)
    virtual void initialize(iTaskFacade*, IholqObjectEZPtr device, tStatus2&) = 0;
    virtual u32 getSecondDigitalFlag() = 0;
    virtual u32 getFalseA() = 0;
    // This and the next five getters can report a failure through the status. The others have no
    // such way and must give a usable answer at any time.
    virtual u32 getRefusedA(tStatus2&) = 0;
    virtual u32 getRefusedB(tStatus2&) = 0;
    virtual std::string getRefusedName(tStatus2&) = 0;
    virtual double getRefusedValueA(tStatus2&) = 0;
    virtual double getRefusedValueB(tStatus2&) = 0;
    virtual double getRefusedValueC(tStatus2&) = 0;
    virtual u32 getFirstDigitalFlag() = 0;
    virtual u32 getTrue() = 0;
    virtual u32 getFalseB() = 0;
    virtual u32 getFalseC() = 0;
    virtual u32 getProductID() = 0;
    virtual u32 getChainWord() = 0;
    virtual double getCounterValue() = 0;
};
// Still abstract: only initialize is filled in, and a derived class must supply every getter. One
// that needs the task or the device has to override initialize and keep them itself.
class tBaseDeviceCapabilities : public iRUMXDeviceCapabilities {
public:
    QV_OBJECT(tBaseDeviceCapabilities, iRUMXDeviceCapabilities)
    void initialize(iTaskFacade*, IholqObjectEZPtr, tStatus2&) override {} // keeps nothing
};
}
