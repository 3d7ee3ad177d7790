/*
 * Binds to the configuration store's two libraries at run time and hands out the store through the
 * function pointers found there. Both public functions first go through loadConfigurationStore(),
 * which fills the entry tables at most once under the lock. A missing library or symbol leaves
 * null entries, which each caller checks before the call.
 */
#include "includes/qvhavr/configurationStore.h"

#include "includes/qvhavr/tCriticalSectionLock.h"
#include "platform/crt/library.h"
#include "platform/holq/entries.h"

#include <algorithm>

namespace {
tCriticalSection storeLock; // guards all below; nested, so it must be recursive

bool attempted = false;
bool initialised = false;

// The values index kEntryNames and entries, so the three must keep the same order.
enum tEntry { kGetConfiguration, kGetConfigurationEx, kInitialize, kFinalize };
constexpr const char* kEntryNames[] = {"holqGetConfiguration", "holqGetConfigurationEx", "holqInitialize",
                                       "holqFinalize"};
constexpr const char* kUtilityNames[] = {"holqU32ToString", "holqGuidFromString", "holqGuidToString",
                                         "holqFree"};
void* entries[std::size(kEntryNames)] = {}; // null: missing
void* utilityEntries[std::size(kUtilityNames)] = {};

// A failed attempt is not repeated. The store works only with both of its libraries.
void loadConfigurationStore()
{
    tCriticalSectionLock held(storeLock);
    if (attempted) return;
    // Set before loading, so a failure counts as the one attempt too.
    attempted = true;
    void* const holq = loadLibrary("c:\\qv-rt\\system\\holq.dll");
    void* const utilities = loadLibrary("c:\\qv-rt\\system\\holqutils.dll");
    if (!holq || !utilities) return;
    const auto resolve = [](void* library) {
        return [library](const char* name) { return getSymbol(library, name); };
    };
    std::ranges::transform(kEntryNames, entries, resolve(holq));
    std::ranges::transform(kUtilityNames, utilityEntries, resolve(utilities));
}
}

i32 initializeConfigurationStore()
{
    tCriticalSectionLock held(storeLock);
    if (initialised) return 0;
    // Set before the call, so a failed initialization is reported once and later calls return 0. A
    // store that is missing also gives 0 here; getConfigurationStore() is where its absence shows.
    initialised = true;
    loadConfigurationStore();
    const auto initialize = reinterpret_cast<tHolqInitialize>(entries[kInitialize]);
    return initialize ? initialize(0) : 0;
}

IholqObjectEZPtr getConfigurationStore(u32 flags, const char16_t* host, i32* result)
{
    loadConfigurationStore();
    std::shared_ptr<tHolqObject> store;
    const auto getConfiguration = reinterpret_cast<tHolqGetConfiguration>(entries[kGetConfiguration]);
    i32 outcome = getConfiguration ? getConfiguration(host, flags, &store) : kHolqUnspecified;
    // Success without an object would mislead the caller, so it becomes an error.
    if (!store && outcome >= 0) outcome = kHolqUnspecified;
    if (result) *result = outcome;
    return store;
}
