/*
 * Works out once, in initialize, which board input measures the accessory's cold-junction sensor,
 * and gives that name to each channel it creates. The configuration is a connection object: it
 * refers to the board and to the accessory and carries the connector number. compile then has the
 * channels fetch their input expressions.
 */
#include "source/qvtarvx/Accessories/tCJCAccessoryDeviceExpert.h"

#include "includes/qvpellox/mxa/nString.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/Accessories/accessoryCatalogue.h"
#include "source/qvtarvx/Accessories/tCJCAccessoryChannelExpert.h"

namespace nQVUJX100 {
void tCJCAccessoryDeviceExpert::initialize(iTaskFacade* newTask, IholqObjectEZPtr newConfiguration,
                                           tStatus2& status)
{
    if (status.code < 0) return;
    // The base class stores the configuration, and the lines below read it from the member because
    // newConfiguration has been moved from.
    tAccessoryDeviceExpert::initialize(newTask, std::move(newConfiguration), status);
    const u32 boardID =
        configuration.getProperty(kHolqConnectedBoard, status).getU32Property(kHolqProductID, status);
    capabilities = findCapabilityRecord(boardID, status.code);
    // findSensorChannel reads the record without a check, so a board without one stops here, with
    // productID 0 and no sensor channel.
    if (!capabilities) return;
    productID =
        configuration.getProperty(kHolqConnectedAccessory, status).getU32Property(kHolqProductID, status);
    const u32 connector = configuration.getU32Property(kHolqConnector, status);
    allocating(status.code, [&] { sensorChannel = findSensorChannel(connector); });
}

// The first input of the accessory's connector, and on some accessories a few further.
tWString tCJCAccessoryDeviceExpert::findSensorChannel(u32 connector) const
{
    const std::u16string name = formatWideString(u"Connector %lu", connector);
    u32 input = 0;
    // Counts the pins listed ahead of the connector. With 16 pins on Connector 0 followed by those
    // of Connector 1, connector 1 gives 16, and a channelOffset of 0 makes that "ai16". A first
    // pin without a connector name ends the count at 0.
    for (const tConnectorPin& pin : capabilities->terminals->pins) {
        if (pin.connector.empty() || pin.connector == name) break;
        ++input;
    }
    // No board is passed, so any row of the product may come back; its rows have to agree on
    // channelOffset.
    const tAccessory* const row = findAccessoryRow(productID, nullptr);
    return formatWideString(u"ai%lu", input + (row ? row->channelOffset : 0));
}

std::unique_ptr<tChannelExpert> tCJCAccessoryDeviceExpert::createChannelExpert(
    const tWString& name, iChannelExpert* boardChannel,
    const nQVJUV200::tPhysicalChannelConfiguration& physicalChannel, tStatus2& status)
{
    const std::vector<tWString>& names = physicalChannel.getPhysicalChannelNameVtrRef();
    // A null entry is allowed: applyDefaults then stops after the plain defaults.
    const tAccessoryChannel* const entry =
        names.empty() ? nullptr : findAccessoryChannelEntry(productID, names.front(), capabilities);
    auto channel = std::make_unique<tCJCAccessoryChannelExpert>();
    channel->initialize(name, task, boardChannel, status);
    channel->applyDefaults(entry, sensorChannel, status);
    return channel;
}

void tCJCAccessoryDeviceExpert::compile(tStatus2& status)
{
    if (status.code < 0) return;
    // The cast relies on createChannelExpert above, which puts no other type into channels.
    for (const auto& channel : channels)
        static_cast<tCJCAccessoryChannelExpert&>(*channel).fetchInputExpression(status);
}
}
