#include "platform/holq/entries.h"

#include "platform/crt/library.h"
#include "platform/holq/IholqObjectEZPtr.h"

namespace {
i32 initialize(u32)
{
    return 0;
}

// There is only the local machine, and it has no name here.
i32 getConfiguration(const char16_t* host, u32, std::shared_ptr<tHolqObject>* object)
{
    *object = host ? nullptr : nSimulation::getHolqStore();
    return host ? kHolqUnspecified : 0;
}

void neverCalled() {}

template <class F> void* address(F* function)
{
    return reinterpret_cast<void*>(function);
}

const nSimulation::tLibrary holq("holq.dll", {{"holqInitialize", address(initialize)},
                                              {"holqGetConfiguration", address(getConfiguration)},
                                              {"holqGetConfigurationEx", address(neverCalled)},
                                              {"holqFinalize", address(neverCalled)}});
const nSimulation::tLibrary holqUtilities("holqutils.dll", {{"holqU32ToString", address(neverCalled)},
                                                            {"holqGuidFromString", address(neverCalled)},
                                                            {"holqGuidToString", address(neverCalled)},
                                                            {"holqFree", address(neverCalled)}});
}
