/*
 * Fetches a board's identity and capability record, and passes calls on: timing analysis goes to
 * the child experts, attribute queries and exports go to the device's attribute map.
 */
#include "source/qvtarvx/tAnalogDeviceExpert.h"

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJX100 {
void tAnalogDeviceExpert::identifyBoard(const IholqObjectEZPtr& device, tStatus2& status)
{
    guid = device.getObjectGUID(status);
    isAlternateDevice = device.getU32Property(kHolqIsAlternateDevice, status) != 0;
    const u32 productID = device.getU32Property(kHolqProductID, status);
    capabilities = findRecord(productID, status);
}

// Virtual, so a derived expert can find its record in another way. identifyBoard calls it last,
// after guid and isAlternateDevice are set.
const tDeviceCapabilityRecord* tAnalogDeviceExpert::findRecord(u32 productID, tStatus2& status) const
{
    return findCapabilityRecord(productID, status.code);
}

bool tAnalogDeviceExpert::isReady(tStatus2& status) const
{
    // An error that is already there is kept; -50004 only replaces a status that is no error.
    if (status.code >= 0 && !isComplete) status.code = -50004;
    return status.code >= 0;
}

void tAnalogDeviceExpert::setParentExpert(iDeviceExpert* newParent, tStatus2& status)
{
    if (status.code >= 0) parent = newParent;
}

void tAnalogDeviceExpert::addChildExpert(iDeviceExpert* child, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { children.push_back(child); });
}

void tAnalogDeviceExpert::analyzeTiming(tStatus2& status)
{
    // There is no check between children: after one fails, the others are still called, with the
    // failed status.
    for (iDeviceExpert* child : children) child->analyzeTiming(status);
}

void tAnalogDeviceExpert::exportDeviceAttributes(iObjectWriter& writer, tStatus2& status)
{
    attributes.exportUserDesiredValues(writer, status);
}

iAttribute* tAnalogDeviceExpert::queryDeviceAttributePtr(i32 id, tStatus2& status)
{
    return attributes.getAttributePtr(id, status);
}
}
