/*
 * Answers what the ports and lines of a board can do from its capability record. `initialize`
 * looks the record up by product ID and has to run before the questions are asked; `getRecord` and
 * `findPort` guard the access to it for the others.
 */
#include "source/qvtarvx/dio/tTARVDigDeviceCapabilities.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/dio/tTARVDigDeviceCapabilities"};
}

void tTARVDigDeviceCapabilities::initialize(IholqObjectEZPtr device, tStatus2& status)
{
    tDigDeviceCapabilities::initialize(device, status);
    const u32 productID = device.getU32Property(kHolqProductID, status);
    if (status.code >= 0) record = findRecord(productID, status);
}

const tDeviceCapabilityRecord* tTARVDigDeviceCapabilities::findRecord(u32 productID, tStatus2& status) const
{
    return findCapabilityRecord(productID, status.code);
}

const tDeviceCapabilityRecord* tTARVDigDeviceCapabilities::getRecord(tStatus2& status) const
{
    // An earlier error is not overwritten. Any error, old or new, makes the result null, so
    // callers can test the pointer alone.
    if (status.code >= 0 && !record) kSource.report(status, -50004, 30);
    return status.code < 0 ? nullptr : record;
}

const tDigitalPortCaps* tTARVDigDeviceCapabilities::findPort(u32 subdevice) const
{
    // The order matters: each test makes the next one legal. With two ports, subdevice 1 is found
    // and subdevice 2 gives null.
    const bool isKnown = record && record->digital && subdevice < record->digital->ports.size();
    return isKnown ? &record->digital->ports[subdevice] : nullptr;
}

std::string tTARVDigDeviceCapabilities::getStaticSupervisorName(u32 subdevice, tStatus2& status) const
{
    getRecord(status);
    const tDigitalPortCaps* const port = findPort(subdevice);
    return status.code >= 0 && port ? port->staticClass : "";
}

// The record lets every line drive, but the inputs of some boards are wired so. Lines that it does not know
// are not refused.
bool tTARVDigDeviceCapabilities::canDrive(u32 subdevice, u32 line, tStatus2& status) const
{
    // Also guarantees that `record` is not null in the loop below.
    if (!getRecord(status)) return false;
    const tDigitalPortCaps* const port = findPort(subdevice);
    if (port && port->direction == kInputPort) return false;
    for (const tDigitalChannelCaps& channel : record->terminals->digitalChannels)
        if (channel.subdevice == subdevice && channel.line == line)
            return channel.usageTypes->contains(kDigitalOutput);
    return true;
}

// A missing record or an unknown subdevice counts as no, without an error.
bool tTARVDigDeviceCapabilities::onlyDrives(u32 subdevice) const
{
    const tDigitalPortCaps* const port = findPort(subdevice);
    return port && port->direction == kOutputPort;
}
}
