// A task as the framework runs it: supervisors by class name, driven by control operations.
//
//     tTask task;
//     const u32 dac = task.add(settings, "nQVUJR100::tBaseAO_DACSupervisor");
//     task.deploy();
//     task.control({{dac, kCommit}});
//     EXPECT_EQ(task.status.code, 0);
//
// Its end brings down what is still up.
#pragma once

#include "platform/qvvoskp/iRuntime.h"
#include "platform/qvvoskp/tEnvironmentID.h"

class tTask {
public:
    tTask() : runtime(nQVDOSK110::tRuntimeFactory::createRuntime("", status)) {}
    ~tTask() { end(); }
    tTask(const tTask&) = delete;
    tTask& operator=(const tTask&) = delete;

    // Creates the supervisor; answers the id under which it runs, which the settings get, too.
    u32 add(iPrimitiveSettings& settings, const std::string& supervisorClass)
    {
        settings.setRuntimePrimitiveID(runtime->allocateHandle(status), status);
        change([&](auto& changes) { changes.addSpecification(settings, supervisorClass, {}, status); });
        return settings.getRuntimePrimitiveID(status);
    }
    void update(const iPrimitiveSettings& settings)
    {
        change([&](auto& changes) { changes.updateSpecification(settings, {}, 0, status); });
    }

    void deploy()
    {
        runtime->initializeRuntime(status);
        runtime->deployRuntime(status);
    }
    void control(std::initializer_list<tControlOperation> operations)
    {
        for (const tControlOperation& operation : operations)
            runtime->control(operation, nullptr, nullptr, status);
    }
    void end()
    {
        if (runtime) nQVDOSK110::tRuntimeFactory::destroyRuntime(runtime, status);
    }

    template <class T> T& find(u32 id)
    {
        tStatus2 ofSearch; // also after an error
        return *nQVBRQ100::cast<T>(runtime->getSupervisor(id, ofSearch));
    }
    nQVDOSK110::tSoftwareActionStream& getActions() { return runtime->getSoftwareActionStream(); }

    tStatus2 status; // of all that has happened
    nQVDOSK110::iRuntime* runtime;

private:
    void change(auto&& work)
    {
        using tFactory = nQVDOSK110::tRuntimeSpecificationChangeListFactory;
        auto* changes = tFactory::createChangeList(status);
        work(*changes);
        runtime->applyChangeList(changes, status);
        tFactory::destroyChangeList(changes, status);
    }
};
