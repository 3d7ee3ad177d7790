/*
 * Keeps the records of classes in a chain and creates and destroys objects through them. A record
 * links itself in when constructed and out when destroyed, so it must keep its address in between.
 * A tClass holds only an ID: each creation or deletion walks the chain for the record with that ID
 * and calls its function.
 */
#include "platform/qvbrqp/tClassImplementation.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace nQVBRQ100 {
// All registered classes, as a chain through them.
struct tRegistry {
    // The null is in place before any constructor runs, so records that are static objects in
    // different source files can register in whatever order these are initialised.
    static constinit inline const tClassImplementation* first = nullptr;

    // The first class that meets the condition; null: none.
    template <class Condition> static const tClassImplementation* find(Condition&& isWanted)
    {
        const tClassImplementation* found = first;
        while (found && !isWanted(*found)) found = found->next;
        return found;
    }
    static const tClassImplementation* find(const char* name)
    {
        return find([=](const auto& known) { return std::strcmp(known.fullName, name) == 0; });
    }
    static std::vector<std::string> getNames()
    {
        std::vector<std::string> names;
        for (const auto* known = first; known; known = known->next) names.emplace_back(known->fullName);
        std::ranges::sort(names);
        return names;
    }
};

tClassImplementation::tClassImplementation(const char* fullName, tFactory factory, tDestroy destroy,
                                           tClassID id)
    : fullName(fullName), factory(factory), destroy(destroy), id(id)
{
    // The first record of a name wins; a second is not linked in, and its destructor then finds
    // nothing to remove.
    if (tRegistry::find(fullName)) return;
    next = std::exchange(tRegistry::first, this);
}

tClassImplementation::~tClassImplementation()
{
    // Points to the link rather than the record, so removing the first one needs no case of its
    // own.
    const tClassImplementation** link = &tRegistry::first;
    while (*link && *link != this) link = &(*link)->next;
    if (*link) *link = next;
}

tClass tClass::forName(const char* fullName, i32& code)
{
    if (code < 0) return {};
    if (const tClassImplementation* found = tRegistry::find(fullName)) return found->id;
    code = -50004;
    return {};
}

const tClassImplementation* tClass::getImplementation(i32& code) const
{
    if (code < 0) return nullptr;
    const tClassImplementation* found =
        tRegistry::find([this](const auto& known) { return known.id == id_; });
    if (!found) code = -50004;
    return found;
}

tObject* tClass::newInstance(i32& code) const
{
    const tClassImplementation* implementation = getImplementation(code);
    return implementation ? implementation->factory(code) : nullptr;
}

void tClass::deleteInstance(tObject* object, i32& code) const
{
    // Comes before the lookup, so that null with an unregistered class is no error.
    if (!object) return;
    if (const tClassImplementation* implementation = getImplementation(code))
        implementation->destroy(object, code);
}
}

std::vector<std::string> nSimulation::getClassNames()
{
    return nQVBRQ100::tRegistry::getNames();
}
