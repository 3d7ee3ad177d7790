// A route as part of a task.
#pragma once

#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/tPlainSupervisor.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

#include <vector>

namespace nQVWEV220 {
enum tRoutableRole : u32 {
    kChip,
    kAnalogInput,
    kAnalogOutput,
    kPLL,
    kConnector // the chip once more, on boards whose digital lines have fixed directions
};

struct tRouteWrite {
    u32 role; // tRoutableRole
    u32 key;
    u32 value; // while the route is connected
    u32 idle;  // afterwards
};
class tRouteSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tRouteSettings, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    tGUID device;
    std::string source;
    u32 modifiers = 0;
    std::vector<std::string> destinations; // local names, lower case
    std::vector<tRouteWrite> writes;
};

// "nQVWEV220::tRouteSupervisor": commit connects the route, uncommit disconnects it.
class tRouteSupervisor : public nQVDOSK100::tPlainSupervisor {
public:
    QV_OBJECT(tRouteSupervisor, nQVDOSK100::tPlainSupervisor)
    void deploy(const iPrimitiveSettings&, tStatus2&) override;
    void reserveResource(tStatus2&) override;
    void releaseResource(tStatus2&) override;
    void control(u32 code, iControlParameterBlock*, iControlParameterBlock*, tStatus2&) override;
    void commitCancel(tStatus2&) override;

private:
    void disconnect(tStatus2&);

    tRouteSettings wanted;   // the latest settings
    tRouteSettings reserved; // what the pool knows of this task
    bool isReserved = false, isConnected = false;
};
}
