// Pool of one counter.
#pragma once

#include "platform/qvvoskp/pools.h"
#include "platform/qvvunp/tSyncAtomicU32.h"
#include "platform/qvytrrp/taps.h"

namespace nQVYTRR100 {
class tYTRCounterResource : public iLeafResourcePool, public iReservationStrategy {
public:
    tYTRCounterResource(tSyncAtomicU32* reservations, u32 counter, nQVYTR100::tYTRCtrHelper*,
                        nQVYTR100::tYTRCtrInterruptDispatcher*, iYTRDMATap*, tStatus2&);
};
}
