#include "platform/crt/library.h"

#include <set>
#include <string_view>

namespace {
using tLibraries = std::map<std::string, nSimulation::tLibrary*, std::less<>>;
tLibraries& getLibraries()
{
    static tLibraries libraries;
    return libraries;
}

std::set<std::string, std::less<>> hidden;
}

namespace nSimulation {
tLibrary::tLibrary(const char* fileName, tEntries entries) : entries(std::move(entries))
{
    getLibraries()[fileName] = this;
}

void hideLibrary(const char* fileName, bool hide)
{
    if (hide)
        hidden.insert(fileName);
    else
        hidden.erase(fileName);
}
}

void* loadLibrary(const char* path)
{
    const std::string_view whole = path;
    const std::string_view fileName =
        whole.substr(whole.rfind('\\') + 1); // the whole path without a backslash
    const auto found = getLibraries().find(fileName);
    return found != getLibraries().end() && !hidden.contains(fileName) ? found->second : nullptr;
}

void* getSymbol(void* library, const char* name)
{
    const auto& entries = static_cast<nSimulation::tLibrary*>(library)->entries;
    const auto found = entries.find(name);
    return found != entries.end() ? found->second : nullptr;
}
