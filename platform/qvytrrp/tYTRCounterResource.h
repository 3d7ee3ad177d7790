// Pool of one counter.
#pragma once

#include "platform/qvvoskp/pools.h"
#include "platform/qvvunp/tSyncAtomicU32.h"
#include "platform/qvytrrp/taps.h"

namespace nQVYTRR100 {
// One holder at a time. Counts itself, so that a reserved counter holds off a power suspend. No counter task
// runs here, so the counter's own objects are not touched.
class tYTRCounterResource : public iLeafResourcePool, public iReservationStrategy {
public:
    tYTRCounterResource(tSyncAtomicU32* reservations, u32 /*counter*/, nQVYTR100::tYTRCtrHelper*,
                        nQVYTR100::tYTRCtrInterruptDispatcher*, iYTRDMATap*, tStatus2&)
        : reservations(reservations)
    {
    }
    u32 reserve(const iResourceIdentifier& identifier, tStatus2& status) override
    {
        const u32 granted = strategy.reserve(identifier, status);
        if (granted) ++*reservations;
        return granted;
    }
    void release(const iResourceIdentifier& identifier, tStatus2& status) override
    {
        if (strategy.holder) --*reservations;
        strategy.release(identifier, status);
    }
    u32 isPartiallyReserved(tStatus2&) override { return strategy.holder; }

private:
    tSyncAtomicU32* const reservations;
    nQVDOSK100::tExclusiveReservationStrategy strategy;
};
}
