// Counted pointers to objects of the configuration store.
#pragma once

#include "platform/holq/tHolqObject.h"
#include "platform/qvkwalp/tStatus2.h"

constexpr i32 kHolqNotFound = static_cast<i32>(0x80040309u);
constexpr i32 kHolqUnspecified = static_cast<i32>(0x80004005u);
constexpr i32 holqResultToStatus(i32 result)
{
    return result == kHolqNotFound ? -50401 : result;
}

class IholqObjectEZPtr { // copyable, counted; by-value arguments release themselves
public:
    IholqObjectEZPtr(std::shared_ptr<tHolqObject> object = nullptr) : object_(std::move(object)) {}
    explicit operator bool() const { return object_ != nullptr; }
    tHolqObject* get() const { return object_.get(); }

    tGUID getObjectGUID(tStatus2& status) const;
    u32 getU32Property(u32 key, tStatus2& status) const;
    IholqObjectEZPtr getProperty(u32 key, tStatus2& status) const;
    std::vector<IholqObjectEZPtr> getChildren(u32 key, tStatus2& status) const;
    bool isOfClass(const tGUID& classID, tStatus2& status) const;
    IholqObjectEZPtr getStorage(tStatus2& status) const;
    IholqObjectEZPtr findObject(const tGUID& guid, tStatus2& status) const;
    void readValue(u32 byteCount, void* buffer, u32& bytesRead, tStatus2& status) const;
    void writeValue(u32 byteCount, const void* bytes, tStatus2& status) const;
    void commit(tStatus2& status) const;

private:
    std::shared_ptr<tHolqObject> object_;
};
