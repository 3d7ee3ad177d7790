// A run-time that the module drives itself, without a task:
//
//     tRuntimeHost runtime;
//     runtime.create(hostName, status);
//     settings.runtimePrimitiveID = runtime->allocateHandle(status);
//     runtime.add(settings, "nQVUJR100::tEEPROMSupervisor", environment, status);
//     runtime.start(status);
//     runtime->control({settings.runtimePrimitiveID, code}, in, out, status);
//     runtime.destroy(status);
//
// After a failed `create` there is none: ask before you use it with another status.
#pragma once

#include "platform/qvvoskp/iRuntime.h"
#include "platform/qvvoskp/tEnvironmentID.h"

namespace nQVUJR100 {
using nQVDOSK100::kUserSide, nQVDOSK100::kKernelSide;

class tRuntimeHost {
public:
    tRuntimeHost() = default;
    ~tRuntimeHost();
    tRuntimeHost(const tRuntimeHost&) = delete;
    tRuntimeHost& operator=(const tRuntimeHost&) = delete;

    void create(const std::string& hostName, tStatus2& status); // in place of the one before
    void destroy(tStatus2& status);                             // brings down what is up, whatever happens
    explicit operator bool() const { return runtime != nullptr; }
    nQVDOSK110::iRuntime* operator->() const { return runtime; }

    // Changes take effect with `start`, which brings up the supervisors that are new.
    void add(const iPrimitiveSettings& settings, const char* supervisorClass,
             const tEnvironmentID& environment, tStatus2& status);
    void update(const iPrimitiveSettings& settings, const tEnvironmentID& environment, tStatus2& status);
    void start(tStatus2& status);
    // Brings up the supervisor of these settings. One that could not be removed after its last use serves
    // again.
    void deploy(const iPrimitiveSettings& settings, const char* supervisorClass,
                const tEnvironmentID& environment, tStatus2& status);
    void applyChanges(tStatus2& status); // all that `start` does where nothing is new
    // Brings everything down, and removes the supervisor with the handle.
    void remove(u32 handle, const tEnvironmentID& environment, tStatus2& status);

private:
    nQVDOSK110::iRuntime* runtime = nullptr;
    nQVDOSK110::iRuntimeSpecificationChangeList* changes = nullptr;
};
}
