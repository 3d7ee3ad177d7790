#include "platform/qvbrqp/tClassImplementation.h"

#include <algorithm>
#include <map>

namespace nQVBRQ100 {
namespace {
using tRegistry = std::map<std::string, const tClassImplementation*, std::less<>>;

// Made by the first registration, whichever library's static initialisation that is.
tRegistry& getRegistry()
{
    static tRegistry registry;
    return registry;
}
}

tClassImplementation::tClassImplementation(const char* fullName, tFactory factory, tDestroy destroy,
                                           tClassID id)
    : factory(factory), destroy(destroy), id(id)
{
    getRegistry().emplace(fullName, this);
}

tClassImplementation::~tClassImplementation()
{
    std::erase_if(getRegistry(), [this](const auto& entry) { return entry.second == this; });
}

tClass tClass::forName(const char* fullName, i32& code)
{
    if (code < 0) return {};
    const auto found = getRegistry().find(std::string_view(fullName));
    if (found != getRegistry().end()) return found->second->id;
    code = -50004;
    return {};
}

const tClassImplementation* tClass::getImplementation(i32& code) const
{
    if (code < 0) return nullptr;
    for (const auto& [name, implementation] : getRegistry())
        if (implementation->id == id_) return implementation;
    code = -50004;
    return nullptr;
}

tObject* tClass::newInstance(i32& code) const
{
    const tClassImplementation* implementation = getImplementation(code);
    return implementation ? implementation->factory(code) : nullptr;
}

void tClass::deleteInstance(tObject* object, i32& code) const
{
    if (!object) return;
    if (const tClassImplementation* implementation = getImplementation(code))
        implementation->destroy(object, code);
}
}

std::vector<std::string> nSimulation::getClassNames()
{
    std::vector<std::string> names;
    for (const auto& [name, implementation] : nQVBRQ100::getRegistry()) names.push_back(name);
    return names;
}
