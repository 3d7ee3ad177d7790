// The run-time: creates supervisors by class name and drives them through their life cycle.
#pragma once

#include "platform/qvvoskp/names.h"
#include "platform/qvvoskp/softwareActions.h"
#include "platform/qvvoskp/tControlOperation.h"

namespace nQVDOSK110 {
class iRuntimeSpecificationChangeList {
public:
    void addSpecification(const iPrimitiveSettings&, const std::string& supervisorClass,
                          const tEnvironmentID&, tStatus2&);
    void removeSpecification(u32 runtimeID, const tEnvironmentID&, tStatus2&);
    void updateSpecification(const iPrimitiveSettings&, const tEnvironmentID&, u32 linksChanged, tStatus2&);
    void clear(tStatus2&);
};
struct tRuntimeSpecificationChangeListFactory {
    static iRuntimeSpecificationChangeList* createChangeList(tStatus2&);
    static void destroyChangeList(iRuntimeSpecificationChangeList*&, tStatus2&); // nulls it
};

class iRuntime {
public:
    iPrimitiveSupervisor* getSupervisor(u32 handle, tStatus2&); // null when unknown, no error
    void applyChangeList(iRuntimeSpecificationChangeList*, tStatus2&);
    void initializeRuntime(tStatus2&);
    void deployRuntime(tStatus2&);
    void undeployRuntime(tStatus2&);
    void finalizeRuntime(tStatus2&);
    void control(const tControlOperation&, iControlParameterBlock* in, iControlParameterBlock* out,
                 tStatus2&);
    i32 getState(tStatus2&);
    void settle(tStatus2&); // does nothing
    u32 allocateHandle(tStatus2&);
    void releaseHandle(u32, tStatus2&);
    tSoftwareActionStream& getSoftwareActionStream();
};
struct tRuntimeFactory {
    static iRuntime* createRuntime(const std::string& host, tStatus2&); // any host: in this process
    static void destroyRuntime(iRuntime*&, tStatus2&);                  // brings down what is up, nulls it
};
}
