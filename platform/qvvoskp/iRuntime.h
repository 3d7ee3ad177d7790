// The run-time: creates supervisors by class name and drives them through their life cycle.
#pragma once

#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/softwareActions.h"
#include "platform/qvvoskp/tControlOperation.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

#include <vector>

namespace nQVDOSK110 {
// Additions, updates and removals of supervisors, in the order in which they were asked for.
class iRuntimeSpecificationChangeList {
public:
    void addSpecification(const iPrimitiveSettings&, const std::string& supervisorClass,
                          const tEnvironmentID&, tStatus2&);
    void removeSpecification(u32 runtimeID, const tEnvironmentID&, tStatus2&);
    void updateSpecification(const iPrimitiveSettings&, const tEnvironmentID&, u32 linksChanged, tStatus2&);
    void clear(tStatus2&);

private:
    friend class iRuntime;
    enum class tKind { addition, update, removal };
    struct tChange {
        tKind kind;
        u32 runtimeID;
        std::unique_ptr<iPrimitiveSettings> settings; // none in a removal
        std::string supervisorClass;                  // of an addition
    };
    void add(tKind, const iPrimitiveSettings&, const std::string& supervisorClass, tStatus2&);

    std::vector<tChange> changes;
};
struct tRuntimeSpecificationChangeListFactory {
    static iRuntimeSpecificationChangeList* createChangeList(tStatus2&);
    static void destroyChangeList(iRuntimeSpecificationChangeList*&, tStatus2&); // nulls it
};

// Every phase runs over all supervisors, in the order of their addition, before the next begins; tear-down
// runs in reverse and gives each call a fresh status.
class iRuntime {
public:
    ~iRuntime();
    iPrimitiveSupervisor* getSupervisor(u32 handle, tStatus2&); // null when unknown, no error
    void applyChangeList(iRuntimeSpecificationChangeList*, tStatus2&);
    void initializeRuntime(tStatus2&);
    void deployRuntime(tStatus2&);
    void undeployRuntime(tStatus2&);
    void finalizeRuntime(tStatus2&);
    void control(const tControlOperation&, iControlParameterBlock* in, iControlParameterBlock* out,
                 tStatus2&);
    i32 getState(tStatus2&);
    void settle(tStatus2&) {} // nothing is ever on its way
    u32 allocateHandle(tStatus2&);
    void releaseHandle(u32, tStatus2&);
    tSoftwareActionStream& getSoftwareActionStream() { return facade.actions; }

private:
    enum tStep { kInitialized, kLinked, kReserved, kDeployed }; // what a supervisor has reached
    enum tState : i32 { kFailed = -1, kDown = 1, kUp = 2, kRunning = 4 };
    struct tHosted {
        u32 handle;
        nQVDOSK100::tBrokerObject<iPrimitiveSupervisor> supervisor;
        tStep step = kInitialized;
        tStep floor = kInitialized; // tear-down ends here
    };
    class tFacade : public iRuntimeFacade { // its address says who holds a reservation
    public:
        u32 beginWait(tStatus2&) override { return 1; }
        void endWait(tStatus2&) override {}
        tObject* getRuntimeObject(const tClass&, tStatus2&) override;
        tSoftwareActionStream actions;
    };
    class tMap : public nQVDOSK100::iPrimitiveSupervisorMap {
    public:
        explicit tMap(iRuntime& runtime) : runtime(runtime) {}
        tObject* getSupervisor(u32 runtimeID, tStatus2&) override;
        iRuntime& runtime;
    };

    tHosted* find(u32 handle);
    void add(const iPrimitiveSettings&, u32 handle, const std::string& supervisorClass, tStatus2&);
    void remove(u32 handle, tStatus2&);
    void raise(tHosted&, tStep to, tStatus2&);
    void lower(tHosted&, tStatus2&);
    void raiseAll(tStep to, tStatus2&);
    void lowerAllTo(tStep floor, tStatus2&);
    void lowerAllToFloor(tStatus2&);

    tFacade facade;
    tMap map{*this};
    std::vector<tHosted> supervisors;
    i32 state = kDown;
};
struct tRuntimeFactory {
    static iRuntime* createRuntime(const std::string& host, tStatus2&); // any host: in this process
    static void destroyRuntime(iRuntime*&, tStatus2&);                  // brings down what is up, nulls it
};
}
