// Reservation of digital lines by mask.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"
#include "platform/qvvoskp/pools.h"
#include "platform/qvvoskp/resourceIdentifiers.h"

namespace nQVFAW100 {
class tVORMMaskedIdentifier : public nQVDOSK100::tMaskedIdentifier {
public:
    QV_OBJECT(tVORMMaskedIdentifier, nQVDOSK100::tMaskedIdentifier)
    explicit tVORMMaskedIdentifier(u32 lineMask = 0,
                                   u32 value = 0); // 0 a task's lines, 1 lines lent to another function
    u32 getValue() const;
};
}
namespace nQVFAW110 {
class tDigMaskedReservationStrategy : public iReservationStrategy {
public:
    u32 reservedLines[2] = {}; // by value
};

class tImmedDigResource : public iLeafResourcePool,
                          public iReservationStrategy,
                          public iTypeSafeResource<nQVFIP100::iImmedDigPrim*> {
public:
    explicit tImmedDigResource(nQVFIP100::iImmedDigPrim*); // embedded tDigMaskedReservationStrategy
};
}
namespace nQVFAW120 {
template <class T> class tDigSingularResourcePool : public iLeafResourcePool,
                                                    public iReservationStrategy,
                                                    public iTypeSafeResource<T> {
public:
    explicit tDigSingularResourcePool(T); // embedded tExclusiveReservationStrategy
};
}
