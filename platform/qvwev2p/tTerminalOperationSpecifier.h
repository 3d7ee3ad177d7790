// Reserves one terminal for a task without driving it.
#pragma once

#include "platform/qvbevfp/names.h"
#include "platform/qvwev2p/iPrimitiveSettingsManager.h"
#include "platform/qvwev2p/tRouteRegistration.h"

namespace nQVWEV230 {
// Call `initialize` first, then set device and terminal, then `compile`; the control operations
// carry a run-time id only once the terminal is registered.
class tTerminalOperationSpecifier {
public:
    void initialize(nQVWEV220::iPrimitiveSettingsManager*, tStatus2&);
    void setDefaultDevice(const tGUID&, tStatus2&);
    void setWhatToDo(u32, tStatus2&) {} // always 0
    void setTerminal(const tWString&, tStatus2&);
    void compile(tStatus2&);
    void release(tStatus2&);
    // 1 while the terminal is registered and the status holds no error, so ask after `compile`.
    u32 expectsCommitControlOperation(tStatus2&);
    u32 expectsUncommitControlOperation(tStatus2&);
    tControlOperation getCommitControlOperation(tStatus2&);
    tControlOperation getUncommitControlOperation(tStatus2&);

private:
    tGUID defaultDevice;
    tWString terminal;
    nQVWEV220::tRouteRegistration registration;
};
}
