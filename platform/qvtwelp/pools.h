// Pools of power-up primitives and of shared digital ports.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"
#include "platform/qvvoskp/pools.h"
#include "platform/qvvunp/tSyncAtomicU32.h"

namespace nQVLUD000 {
class tProgPowerupReservationStrategy : public nQVDOSK100::tExclusiveReservationStrategy {};
template <class S, class T> class tGenericResourcePool : public iLeafResourcePool,
                                                         public iReservationStrategy,
                                                         public iTypeSafeResource<T*> {
public:
    explicit tGenericResourcePool(T* resource, tSyncAtomicU32* counter = nullptr); // embedded S
};

class tSharedImmedDigResource : public iLeafResourcePool,
                                public iReservationStrategy,
                                public iTypeSafeResource<nQVFIP100::iImmedDigPrim*> {
public:
    tSharedImmedDigResource(iLeafResourcePool* port, nQVFIP100::iImmedDigPrim*, tStatus2&);
};
}
