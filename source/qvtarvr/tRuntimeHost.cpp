#include "source/qvtarvr/tRuntimeHost.h"

namespace nQVUJR100 {
using namespace nQVDOSK110;

tRuntimeHost::~tRuntimeHost()
{
    dropped([&](tStatus2& scratch) { destroy(scratch); });
}

void tRuntimeHost::create(const std::string& hostName, tStatus2& status)
{
    if (status.code < 0) return;
    destroy(status);
    changes = tRuntimeSpecificationChangeListFactory::createChangeList(status);
    runtime = tRuntimeFactory::createRuntime(hostName, status);
}

void tRuntimeHost::destroy(tStatus2& status)
{
    merged(status, [&](tStatus2& scratch) { tRuntimeFactory::destroyRuntime(runtime, scratch); });
    merged(status, [&](tStatus2& scratch) {
        tRuntimeSpecificationChangeListFactory::destroyChangeList(changes, scratch);
    });
}

void tRuntimeHost::add(const iPrimitiveSettings& settings, const char* supervisorClass,
                       const tEnvironmentID& environment, tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code,
               [&] { changes->addSpecification(settings, supervisorClass, environment, status); });
}

void tRuntimeHost::update(const iPrimitiveSettings& settings, const tEnvironmentID& environment,
                          tStatus2& status)
{
    constexpr u32 kSameLinks = 0;
    if (status.code < 0) return;
    allocating(status.code, [&] { changes->updateSpecification(settings, environment, kSameLinks, status); });
}

void tRuntimeHost::start(tStatus2& status)
{
    applyChanges(status);
    if (status.code < 0) return;
    runtime->initializeRuntime(status);
    runtime->deployRuntime(status);
}

void tRuntimeHost::deploy(const iPrimitiveSettings& settings, const char* supervisorClass,
                          const tEnvironmentID& environment, tStatus2& status)
{
    if (status.code < 0) return;
    if (runtime->getSupervisor(settings.getRuntimePrimitiveID(status), status))
        update(settings, environment, status);
    else
        add(settings, supervisorClass, environment, status);
    start(status);
}

void tRuntimeHost::remove(u32 handle, const tEnvironmentID& environment, tStatus2& status)
{
    merged(status, [&](tStatus2& scratch) { runtime->finalizeRuntime(scratch); });
    merged(status, [&](tStatus2& scratch) {
        changes->removeSpecification(handle, environment, scratch);
        applyChanges(scratch);
    });
}

// A change that failed is not tried again with the next ones.
void tRuntimeHost::applyChanges(tStatus2& status)
{
    if (status.code >= 0) runtime->applyChangeList(changes, status);
    if (changes) dropped([&](tStatus2& scratch) { changes->clear(scratch); });
}
}
