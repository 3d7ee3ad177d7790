// The settings of a task and the supervisors that they describe, over one run-time.
#pragma once

#include "platform/qvvoskp/iRuntime.h"
#include "platform/qvvoskp/tEnvironmentID.h"

#include <memory>
#include <string>
#include <vector>

namespace nQVTEQ100 {
// Experts add, modify and remove settings at any time, also while the task runs; supervisors follow at the
// next `deploy`.
class tTaskRuntime {
public:
    tTaskRuntime(); // throws when there is no memory
    ~tTaskRuntime();
    tTaskRuntime(const tTaskRuntime&) = delete;
    tTaskRuntime& operator=(const tTaskRuntime&) = delete;

    u32 allocateID(tStatus2& status) { return runtime->allocateHandle(status); }
    void add(const iPrimitiveSettings&, const std::string& supervisorClass, const tEnvironmentID&, tStatus2&);
    void modify(const iPrimitiveSettings&, const tEnvironmentID&, u32 linksChanged, tStatus2&);
    bool drop(u32 id); // false when nothing was added under this id

    void deploy(tStatus2&);   // brings all up anew, with the latest settings
    void takeDown(tStatus2&); // always; cancels first what is still committed
    bool isDeployed() const;
    void requestCancel(); // of the calls that other threads make to the supervisors

    // Nothing happens, without an error, while no supervisor of that id is deployed.
    void control(const tControlOperation&, iControlParameterBlock* in, iControlParameterBlock* out,
                 tStatus2&);
    iPrimitiveSupervisor* getSupervisor(u32 id) const; // null when unknown
    nQVDOSK110::tSoftwareActionStream& getSoftwareActions() { return runtime->getSoftwareActionStream(); }

private:
    struct tEntry {
        u32 id;
        std::unique_ptr<iPrimitiveSettings> settings;
        std::string supervisorClass;
        tEnvironmentID where;
        bool isDropped = false;  // its supervisor may still run
        bool isModified = false; // its supervisor has older settings
    };
    tEntry* find(u32 id);
    void applyChanges(tStatus2&);

    nQVDOSK110::iRuntime* runtime = nullptr;
    std::vector<tEntry> entries; // in order of addition
};
}
