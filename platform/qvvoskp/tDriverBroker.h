// Loads drivers and reaches them by the GUID of their board.
#pragma once

#include "platform/qvvoskp/driverInterfaces.h"

namespace nQVDOSK120 {
class tDriverProxy { // finds the driver anew for each control code
public:
    tDriverProxy(const tGUID& device, tStatus2&); // host ""
    tDriverProxy(const tGUID& device, const std::string& host, tStatus2&);
    virtual ~tDriverProxy() = default;
    virtual tDriverProxy* getDriver(tStatus2&); // a new proxy, the caller's
    virtual void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2&);
    virtual tGUID getDeviceGUID(tStatus2&);
    virtual std::string getHostName(tStatus2&);

private:
    tGUID device;
    std::string host;
};

class tDriverBroker {
public:
    struct tClasses { // an empty name is skipped
        std::string driver, initializer, finalizer, client;
    };
    static void loadDriver(const tGUID& device, u32 deviceKey, const tClasses&, tStatus2&); // for the host
    static void unloadDriver(const tGUID& device, tStatus2&);
    static void controlDriver(const tGUID& device, u32 code, iControlParameterBlock* in,
                              iControlParameterBlock* out, tStatus2&);
    static void controlDriver(const tGUID& device, const std::string& /*name*/, u32 code,
                              iControlParameterBlock* in, iControlParameterBlock* out, tStatus2&);
    static tObject* createDriverClient(const tGUID& device, const std::string& host, tStatus2&);
    static tObject* createDriverClient(const tGUID& device, tStatus2&); // host ""
    static void destroyDriverClient(tObject*, tStatus2&);
};
}
