/*
 * Makes channel experts whose tristate attribute defaults to 0 and takes no other value.
 */
#include "source/qvtarvx/dio/tNonTristatingDigDeviceExpert.h"

#include "includes/qvhavr/createAs.h"

namespace nQVUJX100 {
using nQVFUX100::tDigChannelExpert;

tDigChannelExpert* tNonTristatingDigDeviceExpert::_createChannelExpert(tStatus2& status)
{
    return createAs<tDigChannelExpert>("nQVUJX100::tNonTristatingDigChannelExpert", status).release();
}

void tNonTristatingDigChannelExpert::_setTristateDefaultAndRange(tAttribute<u32>* attribute, tStatus2& status)
{
    static constexpr u32 kNever[] = {0};
    // Static because the attribute is given its address, which must stay valid after the return.
    // The 1 is the number of values in `kNever`.
    static constexpr nQVJUV200::tDiscreteRangeFlyweight<u32> kRange{kNever, 1, 0, 0, 0};
    attribute->setDefaultValue(0, status);
    attribute->setRange(nQVJUV200::tRangeFactory::getRangeInstancePtr(kRange, status), &kRange);
}
}
