// Leaf pools: one resource each, and who may hold it.
#pragma once

#include "platform/qvvoskp/names.h"

namespace nQVDOSK100 {
class iReservationStrategy {
public:
    virtual ~iReservationStrategy() = default;
    virtual u32 reserve(const iResourceIdentifier&, tStatus2&) = 0;  // 1 = granted
    virtual void release(const iResourceIdentifier&, tStatus2&) = 0; // runs whatever the status holds
};

class tExclusiveReservationStrategy : public iReservationStrategy { // one holder at a time
public:
    u32 reserve(const iResourceIdentifier&, tStatus2& status) override
    {
        if (status.code < 0) return 0;
        if (holder) {
            status.code = -50103;
            return 0;
        }
        return holder = 1;
    }
    void release(const iResourceIdentifier&, tStatus2&) override { holder = 0; }

    u32 holder = 0;
};
}

namespace nQVDOSK120 {
template <class T> class iTypeSafeResource { // T is a pointer type
public:
    explicit iTypeSafeResource(T r) : resource(r) {}
    virtual ~iTypeSafeResource() = default;
    T resource;
};
}

namespace nQVDOSK100 {
class iResourcePool {
public:
    virtual ~iResourcePool() = default;
    virtual u32 isPartiallyReserved(tStatus2&) = 0;
};
class iLeafResourcePool : public iResourcePool {};
}
