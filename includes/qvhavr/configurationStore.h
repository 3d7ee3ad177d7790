// The way to the hardware configuration store, whose libraries are looked for once a process:
//
//     initializeConfigurationStore();
//     IholqObjectEZPtr store = getConfigurationStore(flags, nullptr, &result);
#pragma once

#include "platform/holq/IholqObjectEZPtr.h"

i32 initializeConfigurationStore(); // the store's result on the first call, then 0
// Null host: the local machine. Without a store the result is kHolqUnspecified, or the store's own failure.
IholqObjectEZPtr getConfigurationStore(u32 flags, const char16_t* host, i32* result);
