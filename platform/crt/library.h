// Run-time libraries by name: the configuration store is reached this way.
#pragma once

#include "platform/crt/types.h"

void* loadLibrary(const char* path);              // null = not found
void* getSymbol(void* library, const char* name); // null = no such entry

namespace nSimulation {                              // tests only
void hideLibrary(const char* fileName, bool hidden); // for example "holqutils.dll"
}
