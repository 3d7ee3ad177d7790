// Run-time libraries by name: the configuration store is reached this way. Looking up needs no memory.
#pragma once

#include "platform/crt/types.h"

#include <map>
#include <string>

void* loadLibrary(const char* path);              // null = not found
void* getSymbol(void* library, const char* name); // null = no such entry

namespace nSimulation {
// A library that loadLibrary finds; one static object each.
class tLibrary {
public:
    using tEntries = std::map<std::string, void*, std::less<>>;
    tLibrary(const char* fileName, tEntries entries);

private:
    friend void* ::getSymbol(void* library, const char* name);
    const tEntries entries;
};

void hideLibrary(const char* fileName, bool hidden); // tests only; for example "holqutils.dll"
}
