// The primitive that a supervisor has reserved in the resource pool; used like a pointer:
//
//     tSingularReserver<tExamplePrimitive> primitive;
//     primitive.reserve(settings.identifier, facade, status);
//     if (primitive) primitive->commit(status);
//     primitive.release(status);
//
// It gives back only what it holds, under the identifier that was reserved.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvvoskp/tResourcePool.h"

#include <atomic>

// When the pool lends something else than the primitive that was wanted.
struct tReservationErrors {
    struct tError {
        i32 code;
        u32 line;
    };
    tErrorSource source{"includes/qvhavr/tSingularReserver"};
    tError otherKind{-89000, 107}, nothing{-1, 94};
};

template <class Primitive> class tSingularReserver {
public:
    void reserve(const nQVDOSK100::tGeneralIdentifier& wanted, iRuntimeFacade* runtime, tStatus2& status,
                 const tReservationErrors& errors = {})
    {
        if (status.code < 0) return;
        if (!allocating(status.code, [&] { identifier = wanted; })) return;
        identifier.setNextIdentifier(wanted.getNextIdentifier());
        holder = runtime;

        auto* pool = nQVDOSK100::tResourcePool::instance(status);
        auto* granted = pool ? pool->reserveResource(identifier, holder, status) : nullptr;
        if (status.code < 0) return;
        auto* resource = dynamic_cast<iTypeSafeResource<Primitive*>*>(granted);
        if (!resource)
            errors.source.report(status, errors.otherKind.code, errors.otherKind.line);
        else if (!resource->resource)
            errors.source.report(status, errors.nothing.code, errors.nothing.line);
        else
            primitive = resource->resource;
        if (status.code < 0) dropped([&](tStatus2& scratch) { giveBack(scratch); });
    }

    // Runs whatever the status holds.
    void release(tStatus2& status)
    {
        if (primitive.exchange(nullptr)) merged(status, [&](tStatus2& scratch) { giveBack(scratch); });
    }

    Primitive* get() const { return primitive; } // also asked from other threads
    Primitive* operator->() const { return primitive; }
    Primitive& operator*() const { return *primitive; }
    explicit operator bool() const { return primitive; }

private:
    void giveBack(tStatus2& status)
    {
        if (auto* pool = nQVDOSK100::tResourcePool::instance(status))
            pool->releaseResource(identifier, holder, status);
    }

    nQVDOSK100::tGeneralIdentifier identifier;
    iRuntimeFacade* holder = nullptr;
    std::atomic<Primitive*> primitive = nullptr;
};
