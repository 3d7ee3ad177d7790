// Data about a board's routes, shared by all boards of its variant: decompressed for the first user, freed
// after the last.
//
//     auto& components = tComponentTable::of(variant);
//     components.acquire(status);
//     if (status.code >= 0) use(components.get());
//     components.release(status); // once for each acquire without an error
#pragma once

#include "platform/crt/tCriticalSection.h"
#include "platform/qvwev2p/topography.h"
#include "source/qvtarvr/dravik/zevra/zevraVariants.h"

namespace nQVUJR100 {
template <class Item> class tRouteData {
public:
    static tRouteData& of(tZevraVariantID id);

    explicit tRouteData(tZevraVariantID id) : variant(getZevraVariant(id)) {}
    ~tRouteData();
    tRouteData(const tRouteData&) = delete;
    tRouteData& operator=(const tRouteData&) = delete;

    void acquire(tStatus2& status);
    void release(tStatus2& status);
    const Item* get() const { return data; } // null without a user

private:
    const tZevraVariant& variant;
    tCriticalSection lock;
    u64 userCount = 0;
    const Item* data = nullptr;
    void* cookie = nullptr;
};
using tComponentTable = tRouteData<nQVWEV210::tComponentConfigurationNode>; // what its routables can do
using tTopographyData = tRouteData<nQVWEV210::tTopographyInformation>;      // how its terminals are connected
}
