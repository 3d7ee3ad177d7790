// Reservation of digital lines by mask.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/pools.h"
#include "platform/qvvoskp/resourceIdentifiers.h"

namespace nQVFAW100 {
// Lines of a port by mask. Value 0: a task's own; value 1: lent to another function.
class tVORMMaskedIdentifier : public nQVDOSK100::tMaskedIdentifier {
public:
    QV_OBJECT(tVORMMaskedIdentifier, nQVDOSK100::tMaskedIdentifier)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    // Anything but 0 becomes 1, because the value is used as an index into the two entries of
    // reservedLines.
    explicit tVORMMaskedIdentifier(u32 lineMask = 0, u32 value = 0)
        : tMaskedIdentifier(lineMask), value(value ? 1 : 0)
    {
    }
    u32 getValue() const { return value; }

private:
    u32 value;
};
}

namespace nQVFAW110 {
// Lends lines that nobody holds under either value. An identifier without a mask means all lines.
class tDigMaskedReservationStrategy : public iReservationStrategy {
public:
    // All or nothing: a single line already held refuses the whole mask with -50103 and changes no
    // bit. Returns 1 when the lines are reserved, 0 otherwise.
    u32 reserve(const iResourceIdentifier&, tStatus2&) override;
    // Does not look at the status, so lines can be given back after an error. Bits are cleared
    // without a check of who set them: release only what was reserved.
    void release(const iResourceIdentifier&, tStatus2&) override;

    u32 reservedLines[2] = {}; // by value
};

// One primitive whose lines are lent separately. Several reservations can hold it at once as long
// as their masks have no line in common.
class tImmedDigResource : public iLeafResourcePool,
                          public iReservationStrategy,
                          public iTypeSafeResource<nQVFIP100::iImmedDigPrim*> {
public:
    explicit tImmedDigResource(nQVFIP100::iImmedDigPrim* primitive) : iTypeSafeResource(primitive) {}
    u32 reserve(const iResourceIdentifier& lines, tStatus2& status) override
    {
        return strategy.reserve(lines, status);
    }
    void release(const iResourceIdentifier& lines, tStatus2& status) override
    {
        strategy.release(lines, status);
    }
    u32 isPartiallyReserved(tStatus2&) override
    {
        return (strategy.reservedLines[0] | strategy.reservedLines[1]) != 0;
    }

private:
    tDigMaskedReservationStrategy strategy;
};
}

namespace nQVFAW120 {
// For a resource that is lent as a whole: the exclusive strategy decides, and no line mask is
// evaluated here.
template <class T> class tDigSingularResourcePool : public iLeafResourcePool,
                                                    public iReservationStrategy,
                                                    public iTypeSafeResource<T> {
public:
    explicit tDigSingularResourcePool(T resource) : iTypeSafeResource<T>(resource) {}
    u32 reserve(const iResourceIdentifier& identifier, tStatus2& status) override
    {
        return strategy.reserve(identifier, status);
    }
    void release(const iResourceIdentifier& identifier, tStatus2& status) override
    {
        strategy.release(identifier, status);
    }
    u32 isPartiallyReserved(tStatus2&) override { return strategy.holder; }

private:
    nQVDOSK100::tExclusiveReservationStrategy strategy;
};
}
