/*
 * Holds the cold-junction attributes of one channel and passes the board channel's scaled input
 * expression on to whoever asks for it. applyDefaults fills the attributes from a catalogue entry;
 * queries by id look here first and then at the parent. fetchInputExpression has to run before
 * getScaledInputExpression, which does no more than return what was stored.
 */
#include "source/qvtarvx/Accessories/tCJCAccessoryChannelExpert.h"

#include "includes/qvhavr/createAs.h"
#include "source/qvtarvx/Accessories/accessoryCatalogue.h"

namespace nQVUJX100 {
using nQVFENQ200::iInputProviderExpert;

void tCJCAccessoryChannelExpert::applyDefaults(const tAccessoryChannel* entry, const tWString& sensorChannel,
                                               tStatus2& status)
{
    if (status.code < 0) return;
    // Owners and the three plain defaults are set before the entry is looked at, so a channel that
    // the catalogue does not know has them too.
    for (iAttribute* attribute : attributes) attribute->owner = task;
    attribute12218.setDefaultValue(15952, status);
    attribute12220.setDefaultValue({}, status);
    attribute12219.setDefaultValue({}, status);
    if (!entry) return;

    // The entry names a class, which is created by that name and given this channel to initialize.
    // If it cannot be created, the sensor's channel and ranges stay unset.
    const auto ranges = createAs<nQVJUV200::iAttributeRangeInitializer>(entry->channelRanges, status);
    if (!ranges) return;
    ranges->initialize(this, status);
    if (!sensorChannel.empty()) sensorChannelName.setCoercedValue(sensorChannel, status);
    sensorRanges.setCoercedValue(entry->sensorRanges, status);
}

iAttribute* tCJCAccessoryChannelExpert::getAttributePtr(i32 id, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    for (iAttribute* attribute : attributes)
        if (attribute->id == id) return attribute;
    return nullptr;
}

iAttribute* tCJCAccessoryChannelExpert::queryChannelAttributePtr(i32 id, const tWString& channel,
                                                                 tStatus2& status)
{
    return status.code >= 0 && parent ? parent->queryChannelAttributePtr(id, channel, status) : nullptr;
}

iAttribute* tCJCAccessoryChannelExpert::queryChannelAttributePtr(i32 id, tStatus2& status)
{
    // A null from getAttributePtr means either an earlier error or an id that is not in the list;
    // only the second goes on to the parent.
    iAttribute* const own = getAttributePtr(id, status);
    return own || status.code < 0 || !parent ? own : parent->queryChannelAttributePtr(id, status);
}

void tCJCAccessoryChannelExpert::exportChannelAttributes(iObjectWriter& writer, tStatus2& status)
{
    for (const iAttribute* attribute : attributes) attribute->exportUserDesiredValue(writer, status);
    if (parent) parent->exportChannelAttributes(writer, status);
}

tObject* tCJCAccessoryChannelExpert::queryInterface(const tClass& type, tStatus2& status)
{
    // The one interface offered here is iInputProviderExpert. Other types get null without an
    // error.
    if (status.code < 0 || type != iInputProviderExpert::staticGetClass(status.code)) return nullptr;
    return static_cast<iInputProviderExpert*>(this);
}

void tCJCAccessoryChannelExpert::fetchInputExpression(tStatus2& status)
{
    if (status.code < 0 || !parent) return;
    const tClass wanted = iInputProviderExpert::staticGetClass(status.code);
    // The search starts at the parent, not here, since this channel offers the same interface and
    // would otherwise find itself. If no provider is found, inputExpression keeps its earlier
    // value, null at first.
    tObject* const found = parent->queryChannelExpertInterfaceChainToParent(wanted, status);
    if (auto* const provider = nQVBRQ100::strictCast<iInputProviderExpert>(found, status.code))
        inputExpression = provider->getScaledInputExpression(inputChanged, status);
    addChannelNameToStatus(status);
}

nQVFENQ200::iInputExpression* tCJCAccessoryChannelExpert::getScaledInputExpression(u32& changed,
                                                                                   tStatus2& status)
{
    if (status.code < 0) return nullptr;
    // Both values date from the last fetchInputExpression; the board's channel is not asked again.
    changed = inputChanged;
    return inputExpression;
}
}
