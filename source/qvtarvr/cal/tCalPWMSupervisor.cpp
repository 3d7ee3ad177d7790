/*
 * Serves one control code: the table entry leads to setReferenceValue, which reads a u32 and hands
 * it to the primitive.
 */
#include "source/qvtarvr/cal/tCalPWMSupervisor.h"

namespace nQVUJR100 {
constexpr tErrorSource kSource{"source/qvtarvr/cal/tCalPWMSupervisor"};

const tCalPWMSupervisor::tAction tCalPWMSupervisor::kActions[] = {
    {kSetReferenceValue, up<&tCalPWMSupervisor::setReferenceValue>, kUnchanged},
};

tCalPWMSupervisor::tCalPWMSupervisor()
    : tActionSupervisor({.source = kSource, .noPrimitive = 0, .unsupported = 261}, kActions)
{
}

void tCalPWMSupervisor::setReferenceValue(iControlParameterBlock* in, iControlParameterBlock*,
                                          tStatus2& status)
{
    u32 value;
    if (!in || !primitive) return kSource.report(status, -50004, 245);
    // A block that cannot be read leaves its error in the status, and the primitive is not
    // touched.
    if (readArgs(in, status, value)) primitive->setReferenceValue(value, status);
}
}
