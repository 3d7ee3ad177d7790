// The settings of one route in a task's registry: added once, then modified, dropped with this object.
#pragma once

#include "platform/qvbevfp/names.h"
#include "platform/qvvoskp/tControlOperation.h"

#include <memory>

namespace nQVWEV220 {
class iPrimitiveSettingsManager;
class iTerminalUtilities;
class tRouteSettings;

class tRouteRegistration {
public:
    tRouteRegistration();
    ~tRouteRegistration();
    tRouteRegistration(const tRouteRegistration&) = delete;
    tRouteRegistration& operator=(const tRouteRegistration&) = delete;

    void initialize(iPrimitiveSettingsManager*, tStatus2&);
    iTerminalUtilities* getTerminalUtilities(tStatus2&); // null with an error before `initialize`
    void set(tRouteSettings&, tStatus2&);                // gives the settings their run-time id
    void release(tStatus2&);
    bool isSet() const { return isAdded; }
    tControlOperation getOperation(nQVDOSK100::tActionCode code) const { return {runtimeID, code}; }

private:
    iTaskFacade* task = nullptr;
    std::unique_ptr<iTerminalUtilities> terminalUtilities;
    u32 runtimeID = nQVDOSK100::kNoRuntimeID;
    bool isAdded = false;
};
}
