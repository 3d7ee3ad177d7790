#include "includes/qvhavr/tDriverParameterStore.h"

#include "includes/qvhavr/tCriticalSectionLock.h"

bool tDriverParameterStore::getU32Parameter(const std::string& section, const std::u16string& key, u32& value,
                                            tStatus2& status)
{
    if (status.code < 0) return false;
    bool found = false;
    tCriticalSectionLock held(lock);
    allocating(status.code, [&] {
        const std::pair name(section, key);
        if (const auto known = cache.find(name); known != cache.end())
            value = known->second;
        else if (provider.getU32Parameter(section, key, value, status))
            cache.emplace(name, value);
        else
            return;
        found = true;
    });
    return found;
}
