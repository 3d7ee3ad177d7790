// Holds one settings object of an expert and keeps the task's copy of it up to date:
//
//     tSettingsManager<nQVUJR100::tAI_ADCSettings> converter;
//     ...
//     setUpSettings(place, {{converter, "AI_ADC", "nQVUJR100::tBaseAI_ADCSupervisor"}}, status);
//     converter.settings.word1 = 1;
//     converter.commit(status);
//     addControlOperations(sequence, {{&fifo, kCommit}, {&converter, kCommit}}, status);
#pragma once

#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvbevfp/tItemList.h"
#include "platform/qvvoskp/resourceIdentifiers.h"

#include <initializer_list>

namespace nQVUJX100 {
using nQVDOSK100::kNoRuntimeID, nQVDOSK100::kUserSide, nQVDOSK100::kKernelSide;
using tControlOperations = iItemAdder<tControlOperation>; // the framework's list of what to do, in order

class tSettingsManagerBase {
public:
    tSettingsManagerBase() = default;
    tSettingsManagerBase(const tSettingsManagerBase&) = delete;
    tSettingsManagerBase& operator=(const tSettingsManagerBase&) = delete;
    virtual ~tSettingsManagerBase(); // gives the run-time id back

    void initialize(iTaskFacade* newRegistry, const tEnvironmentID& where, const std::string& supervisorClass,
                    tStatus2& status);
    void commit(tStatus2& status, u32 linksChanged = 0); // adds the settings to the task, later changes them
    void remove(tStatus2& status);
    void addControlOperation(u32 code, tControlOperations& to, tStatus2& status) const; // only while added

    u32 getRuntimeID() const { return runtimeID; }
    bool isAdded() const { return added; }

    virtual iPrimitiveSettings& getSettings() = 0;
    // Says which resource of the board the supervisor takes. Nothing for settings without an identifier.
    virtual void setIdentifier(const nQVDOSK100::tGeneralIdentifier& identifier, tStatus2& status) = 0;
    virtual std::string getOwnSupervisorClass() const = 0; // of settings that know it, else empty

private:
    iTaskFacade* registry = nullptr;
    tEnvironmentID environment;
    std::string supervisorClass;
    u32 runtimeID = kNoRuntimeID;
    bool added = false;
};

template <class Settings> class tSettingsManager final : public tSettingsManagerBase {
public:
    Settings settings;

    iPrimitiveSettings& getSettings() override { return settings; }
    void setIdentifier(const nQVDOSK100::tGeneralIdentifier& identifier, tStatus2& status) override
    {
        if constexpr (requires { settings.identifier = identifier; })
            allocating(status.code, [&] { settings.identifier = identifier; });
    }
    std::string getOwnSupervisorClass() const override
    {
        if constexpr (requires { settings.getSupervisorClassName(); })
            return settings.getSupervisorClassName();
        else
            return {};
    }
};

// Where the supervisors of an expert run.
struct tSettingsPlace {
    iTaskFacade* task;
    tGUID device;
    tEnvironmentID environment;
};
struct tSettingsRow {
    tSettingsManagerBase& manager;
    const char* resource = nullptr;        // name in the resource pool; null: the settings name none
    const char* supervisorClass = nullptr; // null: the settings know it
    i32 index = 0;
};
void setUpSettings(const tSettingsPlace& place, std::initializer_list<tSettingsRow> rows, tStatus2& status);

struct tControlStep {
    const tSettingsManagerBase* participant; // null: nothing
    u32 code;
};
void addControlOperations(tControlOperations& to, std::initializer_list<tControlStep> steps,
                          tStatus2& status);
}
