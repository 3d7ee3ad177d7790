/*
 * Answers questions about clocked digital lines from the board's capability record, to which
 * initialize keeps a pointer.
 */
#include "source/qvtarvx/cdio/tCDIODeviceCapabilities.h"

namespace nQVUJX100 {
void tCDIODeviceCapabilities::initialize(IholqObjectEZPtr device, tStatus2& status)
{
    tTARVDigDeviceCapabilities::initialize(device, status);
    if (status.code >= 0) correlated = record->correlatedDigital;
}

double tCDIODeviceCapabilities::getMaximumRate(u32 direction) const
{
    if (!correlated) return 0.0;
    return direction == 0 ? correlated->maximumInputRate : correlated->maximumOutputRate;
}

std::string tCDIODeviceCapabilities::getSupervisorName(const char* tCorrelatedDigitalClasses::*entry) const
{
    // The chosen entry must not be null, because a std::string cannot be built from a null
    // pointer; a null correlated gives the empty name instead.
    return correlated ? correlated->classes->*entry : "";
}

u32 tCDIODeviceCapabilities::isCorrelatedSubdevice(u32 subdevice) const
{
    const tDigitalPortCaps* const port = findPort(subdevice);
    return port ? port->isCorrelated : 0;
}
}
