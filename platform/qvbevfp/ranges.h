// The allowed values of attributes. A range object holds no data of its own: the attribute hands it the
// descriptor, which lives as long as the module.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvkwalp/tStatus2.h"

namespace nQVJUV200 {
template <class R> class iRange {
public:
    virtual ~iRange() = default;
    // Refuses the value (-200077), or replaces it by the one that the range puts in its place.
    virtual void coerce(R& value, i32 attributeID, const void* coercionWord, tStatus2& status) const = 0;
};

template <class T> struct tContinuousRangeFlyweight {
    T minimum, maximum, third;
};
// (a, b, c): (0, 0, 0) takes members only; (0, 2, 1) rounds up to the next member and (0, 1, 2) down. What
// lies beyond the last member then passes unchanged: the expert reports it with the list.
template <class T> struct tDiscreteRangeFlyweight {
    const T* values;
    u32 count, a, b, c;
};

// The instances are never freed.
struct tRangeFactory {
    static iRange<u32>* getRangeInstancePtr(const tContinuousRangeFlyweight<u32>&, tStatus2&);
    static iRange<double>* getRangeInstancePtr(const tContinuousRangeFlyweight<double>&, tStatus2&);
    static iRange<i32>* getRangeInstancePtr(const tDiscreteRangeFlyweight<i32>&, tStatus2&);
    static iRange<u32>* getRangeInstancePtr(const tDiscreteRangeFlyweight<u32>&, tStatus2&);
    static iRange<double>* getRangeInstancePtr(const tDiscreteRangeFlyweight<double>&, tStatus2&);
    static iRange<tWString>* getRangeInstancePtr(const tDiscreteRangeFlyweight<const char16_t*>&, tStatus2&);
};
}
