#include "includes/qvhavr/configurationStore.h"

#include "includes/qvhavr/tCriticalSectionLock.h"
#include "platform/crt/library.h"
#include "platform/holq/entries.h"

namespace {
tCriticalSection storeLock; // guards all below; nested, so it must be recursive

bool attempted = false;
bool initialised = false;
tHolqInitialize holqInitialize = nullptr;
tHolqGetConfiguration holqGetConfiguration = nullptr;

// A failed attempt is not repeated. The store works only with both of its libraries.
void loadConfigurationStore()
{
    tCriticalSectionLock held(storeLock);
    if (attempted) return;
    attempted = true;
    void* const holq = loadLibrary("c:\\qv-rt\\system\\holq.dll");
    void* const utilities = loadLibrary("c:\\qv-rt\\system\\holqutils.dll");
    if (!holq || !utilities) return;
    holqInitialize = reinterpret_cast<tHolqInitialize>(getSymbol(holq, "holqInitialize"));
    holqGetConfiguration = reinterpret_cast<tHolqGetConfiguration>(getSymbol(holq, "holqGetConfiguration"));
}
}

i32 initializeConfigurationStore()
{
    tCriticalSectionLock held(storeLock);
    if (initialised) return 0;
    initialised = true;
    loadConfigurationStore();
    return holqInitialize ? holqInitialize(0) : 0;
}

IholqObjectEZPtr getConfigurationStore(u32 flags, const char16_t* host, i32* result)
{
    loadConfigurationStore();
    std::shared_ptr<tHolqObject> store;
    i32 outcome = holqGetConfiguration ? holqGetConfiguration(host, flags, &store) : kHolqUnspecified;
    if (!store && outcome >= 0) outcome = kHolqUnspecified;
    if (result) *result = outcome;
    return store;
}
