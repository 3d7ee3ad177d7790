// Pools of power-up primitives and of shared digital ports.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"
#include "platform/qvvoskp/pools.h"
#include "platform/qvvunp/tSyncAtomicU32.h"

namespace nQVLUD000 {
// Adds no behaviour; it is a separate type, so a pool built on it differs in type from one on the
// plain exclusive strategy.
class tProgPowerupReservationStrategy : public nQVDOSK100::tExclusiveReservationStrategy {};

// One resource under a strategy S. The counter, when there is one, counts the grants that are out.
template <class S, class T> class tGenericResourcePool : public iLeafResourcePool,
                                                         public iReservationStrategy,
                                                         public iTypeSafeResource<T*> {
public:
    // Neither the resource nor the counter is deleted here, and the counter must outlive the pool.
    // A null counter turns counting off.
    explicit tGenericResourcePool(T* resource, tSyncAtomicU32* counter = nullptr)
        : iTypeSafeResource<T*>(resource), counter(counter)
    {
    }
    u32 reserve(const iResourceIdentifier& identifier, tStatus2& status) override
    {
        const u32 granted = strategy.reserve(identifier, status);
        // Counted after the strategy has agreed, so a refused request leaves the number alone.
        if (granted && counter) ++*counter;
        return granted;
    }
    void release(const iResourceIdentifier& identifier, tStatus2& status) override
    {
        merged(status, [&](tStatus2& scratch) {
            strategy.release(identifier, scratch);
            // Goes down only if this release succeeded, judged by the scratch status. A failed
            // release would otherwise make the count lower than the grants still out.
            if (scratch.code >= 0 && counter) --*counter;
        });
    }
    u32 isPartiallyReserved(tStatus2&) override { return 0; }

private:
    S strategy;
    tSyncAtomicU32* const counter;
};

// What the driver enters for a digital port: the port's own pool decides and counts.
class tSharedImmedDigResource : public iLeafResourcePool,
                                public iReservationStrategy,
                                public iTypeSafeResource<nQVFIP100::iImmedDigPrim*> {
public:
    // The cast goes sideways, from one base of the port's object to another, so both pointers
    // refer to the same object. It gives null if the port has no reservation strategy, or is null
    // itself.
    tSharedImmedDigResource(iLeafResourcePool* port, nQVFIP100::iImmedDigPrim* primitive, tStatus2& status)
        : iTypeSafeResource(primitive), port(port), strategy(dynamic_cast<iReservationStrategy*>(port))
    {
        if (status.code >= 0 && !strategy) status.code = -89000;
    }
    u32 reserve(const iResourceIdentifier& lines, tStatus2& status) override
    {
        // No counting here, or each grant would be counted twice. The strategy is used without a
        // test, so the constructor's status must have been checked first.
        return strategy->reserve(lines, status);
    }
    void release(const iResourceIdentifier& lines, tStatus2& status) override
    {
        strategy->release(lines, status);
    }
    u32 isPartiallyReserved(tStatus2& status) override { return port->isPartiallyReserved(status); }

private:
    iLeafResourcePool* const port;
    iReservationStrategy* const strategy;
};
}
