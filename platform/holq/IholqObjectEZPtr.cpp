#include "platform/holq/IholqObjectEZPtr.h"

#include <algorithm>
#include <cstring>

namespace {
// Always there: pointers to it count nothing, and so need no memory.
std::shared_ptr<tHolqObject> store()
{
    static tHolqObject object;
    return {std::shared_ptr<void>(), &object};
}

// True when an operation on the object may go on.
bool isUsable(const std::shared_ptr<tHolqObject>& object, tStatus2& status)
{
    if (status.code < 0) return false;
    const i32 code = object ? holqResultToStatus(std::min(object->failure, 0)) : -50004;
    status.code = mergeStatusCode(status.code, code);
    return code >= 0;
}

template <class Map> const typename Map::mapped_type& valueOf(const Map& map, u32 key)
{
    static const typename Map::mapped_type kNone{};
    const auto found = map.find(key);
    return found != map.end() ? found->second : kNone;
}
}

std::shared_ptr<tHolqObject> nSimulation::getHolqStore()
{
    return store();
}

tGUID IholqObjectEZPtr::getObjectGUID(tStatus2& status) const
{
    return isUsable(object_, status) ? object_->guid : tGUID();
}

u32 IholqObjectEZPtr::getU32Property(u32 key, tStatus2& status) const
{
    return isUsable(object_, status) ? valueOf(object_->numbers, key) : 0;
}

IholqObjectEZPtr IholqObjectEZPtr::getProperty(u32 key, tStatus2& status) const
{
    return isUsable(object_, status) ? valueOf(object_->objects, key) : nullptr;
}

std::vector<IholqObjectEZPtr> IholqObjectEZPtr::getChildren(u32 key, tStatus2& status) const
{
    std::vector<IholqObjectEZPtr> children;
    if (!isUsable(object_, status)) return children;
    allocating(status.code, [&] {
        for (const auto& child : valueOf(object_->lists, key)) children.emplace_back(child);
    });
    return children;
}

bool IholqObjectEZPtr::isOfClass(const tGUID& classID, tStatus2& status) const
{
    return isUsable(object_, status) && object_->classID == classID;
}

IholqObjectEZPtr IholqObjectEZPtr::getStorage(tStatus2& status) const
{
    return isUsable(object_, status) ? store() : nullptr;
}

IholqObjectEZPtr IholqObjectEZPtr::findObject(const tGUID& guid, tStatus2& status) const
{
    if (!isUsable(object_, status)) return {};
    for (const auto& member : valueOf(store()->lists, kHolqMembers))
        if (member->guid == guid) return member;
    status.code = holqResultToStatus(kHolqNotFound);
    return {};
}

void IholqObjectEZPtr::readValue(u32 byteCount, void* buffer, u32& bytesRead, tStatus2& status) const
{
    bytesRead = 0;
    if (!isUsable(object_, status)) return;
    bytesRead = static_cast<u32>(std::min<std::size_t>(byteCount, object_->value.size()));
    if (bytesRead) std::memcpy(buffer, object_->value.data(), bytesRead);
}

void IholqObjectEZPtr::writeValue(u32 byteCount, const void* bytes, tStatus2& status) const
{
    if (!isUsable(object_, status)) return;
    const u8* first = static_cast<const u8*>(bytes);
    allocating(status.code, [&] { object_->value.assign(first, first + byteCount); });
}

void IholqObjectEZPtr::commit(tStatus2& status) const
{
    isUsable(object_, status); // written values count at once
}
