// A task that only writes down what experts ask of it.
#pragma once

#include "platform/qvbevfp/iTaskFacade.h"

#include <string>
#include <vector>

// Stands in for a task and turns the calls it gets into lines of text in log, such as "add
// tSupervisor 7" or "modify 1 7". A test hands it to the code it checks and compares log
// afterwards. Allocating an id, asking for the state and control leave no line.
class tRecordingFacade final : public iTaskFacade {
public:
    QV_OBJECT(tRecordingFacade, iTaskFacade)

    std::vector<std::string> log;
    // Handed out without being counted up, so each allocation gets the same id until a test
    // changes it.
    u32 nextID = 7;
    // Answers both isRunning and isDeployed.
    u32 running = 0;

    u32 allocateRuntimeID(tStatus2&) override { return nextID; }
    void releaseRuntimeID(u32 id, tStatus2&) override { note("release", id); }
    void add(const iPrimitiveSettings& settings, const std::string& supervisorClass, const tEnvironmentID&,
             tStatus2& status) override
    {
        note("add " + supervisorClass, settings.getRuntimePrimitiveID(status));
    }
    void remove(u32 id, const tEnvironmentID&, tStatus2&) override { note("remove", id); }
    void modify(const iPrimitiveSettings& settings, const tEnvironmentID&, u32 linksChanged,
                tStatus2& status) override
    {
        note("modify " + std::to_string(linksChanged), settings.getRuntimePrimitiveID(status));
    }
    u32 isRunning(tStatus2&) override { return running; }
    u32 isDeployed(tStatus2&) override { return running; }
    void control(const tControlOperation&, iControlParameterBlock*, iControlParameterBlock*,
                 tStatus2&) override
    {
    }

private:
    void note(const std::string& what, u32 id) { log.push_back(what + " " + std::to_string(id)); }
};
