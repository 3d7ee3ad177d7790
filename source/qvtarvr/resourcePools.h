// Leaf pools: each lends one resource of a board to the tasks, under a strategy that says who gets it.
//
//     tSingularResourcePool<tExample*> pool(&example); // one task at a time
//     tRefCountingResourcePoolWrapper<tSingularResourcePool<tExample*>> counted(reservationCount, &example);
//
// Who has reserved the resource finds it as iTypeSafeResource<tExample*>, whatever the pool.
#pragma once

#include "platform/qvfawp/pools.h"
#include "platform/qvvoskp/pools.h"
#include "platform/qvvunp/tSyncAtomicU32.h"

namespace nQVUJR100 {
// The strategy is the pool's own, or one that several pools share when it is a reference. On top of the
// framework's operations it has isInUse(): whether it keeps the board from being reserved as a whole.
template <class T, class Strategy> class tStrategyResourcePool : public iLeafResourcePool,
                                                                 public iReservationStrategy,
                                                                 public iTypeSafeResource<T> {
public:
    template <class... Shared> explicit tStrategyResourcePool(T resource, Shared&... shared)
        : iTypeSafeResource<T>(resource), strategy(shared...)
    {
    }
    u32 reserve(const iResourceIdentifier& wanted, tStatus2& status) override
    {
        return strategy.reserve(wanted, status);
    }
    void release(const iResourceIdentifier& lent, tStatus2& status) override
    {
        strategy.release(lent, status);
    }
    u32 isPartiallyReserved(tStatus2&) override { return strategy.isInUse(); }

private:
    Strategy strategy;
};

struct tSingularReservationStrategy final : nQVDOSK100::tExclusiveReservationStrategy {
    bool isInUse() const { return holder != 0; }
};
template <class T> using tSingularResourcePool = tStrategyResourcePool<T, tSingularReservationStrategy>;

struct tInfiniteReservationStrategy { // everybody at once
    u32 reserve(const iResourceIdentifier&, tStatus2&) { return 1; }
    void release(const iResourceIdentifier&, tStatus2&) {}
    bool isInUse() const { return false; }
};
template <class T> using tInfiniteResourcePool = tStrategyResourcePool<T, tInfiniteReservationStrategy>;

// Lines of a digital port by mask. The pools of one port share the strategy.
struct tPortReservationStrategy final : nQVFAW110::tDigMaskedReservationStrategy {
    bool isInUse() const { return (reservedLines[0] | reservedLines[1]) != 0; }
};
template <class T> using tGenericResourcePoolExtStrategy =
    tStrategyResourcePool<T, tPortReservationStrategy&>;

// Any pool that also counts what it has lent.
template <class Pool> class tRefCountingResourcePoolWrapper final : public Pool {
public:
    template <class... Arguments>
    explicit tRefCountingResourcePoolWrapper(tSyncAtomicU32& count, Arguments&&... ofPool)
        : Pool(std::forward<Arguments>(ofPool)...), count(count)
    {
    }
    u32 reserve(const iResourceIdentifier& wanted, tStatus2& status) override
    {
        const u32 granted = Pool::reserve(wanted, status);
        if (granted) ++count;
        return granted;
    }
    void release(const iResourceIdentifier& lent, tStatus2& status) override
    {
        merged(status, [&](tStatus2& scratch) {
            Pool::release(lent, scratch);
            if (scratch.code >= 0) --count;
        });
    }

private:
    tSyncAtomicU32& count;
};
}
