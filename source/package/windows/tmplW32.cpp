#include "source/package/windows/tmplW32.h"

#include "includes/qvhavr/impl/tFileDriverParametersDataProvider.h"
#include "includes/qvhavr/tDriverParameterStore.h"
#include "objects/codegen/qvujr/version.h"
#include "platform/qvkwalp/statusCode.h"
#include "platform/qvvunp/process.h"
#include "source/package/windows/classTable.h"

#include <cstdio>
#include <dlfcn.h>
#include <list>

namespace {
enum tPackageEvent : u32 { kLoad = 0, kUnload = 1, kStart = 2, kStop = 3, kThreadStart = 4, kThreadStop = 5 };

// Events that succeeded at load, to be answered at unload.
bool loaded = false;
bool started = false;

// The module's own handler of package events. Nothing in it has to follow them, so each one succeeds.
i32 ssMain(u32)
{
    return 0;
}

void logEvent(tPackageEvent event)
{
    _pkgModulePackageEventLog(event, "qvujrp.dll", kVersionText, "ssMain", ssMain);
}

// On the way up the log hears of an event before the handler, on the way down after it.
bool begin(tPackageEvent event, i32& status)
{
    logEvent(event);
    status = ssMain(event);
    return status >= 0;
}

void end(tPackageEvent event)
{
    ssMain(event);
    logEvent(event);
}

bool reportFailure(const char* reason, u32 line, i32 status)
{
    Dl_info module{};
    const bool known = dladdr(reinterpret_cast<void*>(&DllMain), &module) != 0 && module.dli_fname;
    char location[64];
    std::snprintf(location, sizeof location, ".\\source\\package\\windows\\tmplW32:%u - ", line);
    _vunLogEvent("voror32u", location, 10, "", "DllMain(%s) of %.259s failed with status %d\n", reason,
                 known ? module.dli_fname : "Unknown", status);
    return false;
}

bool attachProcess()
{
    i32 status = 0;
    loaded = begin(kLoad, status);
    started = loaded && begin(kStart, status);
    return started || reportFailure("DLL_PROCESS_ATTACH", 84, status);
}

void detachProcess()
{
    if (started) end(kStop);
    if (loaded) end(kUnload);
}

bool attachThread()
{
    const i32 status = ssMain(kThreadStart);
    return status >= 0 || reportFailure("DLL_THREAD_ATTACH", 94, status);
}
}

bool DllMain(void*, u32 reason, void*)
{
    switch (reason) {
    case kProcessAttach: return attachProcess();
    case kThreadAttach: return attachThread();
    case kThreadDetach: ssMain(kThreadStop); break;
    case kProcessDetach: detachProcess(); break;
    }
    return true;
}

namespace {
constexpr const tClassGroup* kClassGroups[] = {
    &kDriverClasses,
    &kSupervisorClasses,
    &kSettingsClasses,
    &kCalibrationClasses,
    &kExpertClasses,
    &kAnalogInputExpertClasses,
    &kAnalogOutputExpertClasses,
    &kDigitalExpertClasses,
    &kAttributeRangeClasses,
    &kCalibrationProcedureClasses,
};

// What exists from load to unload, in the order of its making. Unload takes it down in reverse. The framework
// gets no answer from here, so a load that runs out of memory is logged, and no class is known.
class tLoadedModule {
public:
    tLoadedModule()
    {
        i32 status = 0;
        if (allocating(status, [&] { registerClasses(); })) {
            DllMain(nullptr, kProcessAttach, nullptr);
        } else {
            classes.clear();
            reportFailure("DLL_PROCESS_ATTACH", 84, status);
        }
    }
    ~tLoadedModule() { DllMain(nullptr, kProcessDetach, nullptr); }

private:
    void registerClasses()
    {
        for (const tClassGroup* group : kClassGroups)
            for (const tClassRow& row : *group)
                classes.emplace_back(row.name, row.factory, row.destroy, row.id);
    }

    std::list<nQVBRQ100::tClassImplementation> classes; // a deque would allocate while it is empty
    nQVHAVR100::tFileDriverParametersDataProvider parameterProvider{"/qvvantrum.ini", "/qv-rt.ini"};
    tDriverParameterStore parameterStore{parameterProvider};
} loadedModule;
}
