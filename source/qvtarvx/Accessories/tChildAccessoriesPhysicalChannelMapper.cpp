/*
 * Lists the devices that an analog input passes through, beginning with the board itself.
 * mapPhysicalChannel finds the input in the board's capability record and from it the connector,
 * and addAccessories then enters the catalogued accessories attached there. Each entry names the
 * expert class to create and the configuration object it works from. Channels that are not analog
 * inputs, and internal ones, keep the board's entry alone.
 */
#include "source/qvtarvx/Accessories/tChildAccessoriesPhysicalChannelMapper.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvpellox/caseInsensitive.h"
#include "includes/qvpellox/mxa/nString.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/Accessories/accessoryCatalogue.h"
#include "source/qvtarvx/tReport.h"

#include <algorithm>

namespace nQVUJX100 {
using nQVSOLVCF100::tPhysicalChannelMapping, nQVSOLVCF100::tSOLVConfiguration;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/Accessories/tChildAccessoriesPhysicalChannelMapper"};

void reportChannel(tStatus2& status, u32 line, const tWString& channel)
{
    kSource.report(status, -200170, line, tReport().item(kPhysicalChannelItem, channel));
}

// The connection may say that its sensor is not in use.
bool usesSensor(const IholqObjectEZPtr& connection, tStatus2& status)
{
    constexpr tGUID kSensorClass{{0xF217FAF1, 0x3FD94D84, 0x0ACFE839, 0x83EEA0F3}};
    // The first capability of the sensor's class decides. A connection that has none counts as
    // using its sensor.
    for (const IholqObjectEZPtr& capability : connection.getChildren(kHolqAccessoryCapabilities, status))
        if (capability.isOfClass(kSensorClass, status))
            return capability.getU32Property(kHolqIsUsed, status) != 0;
    return true;
}

void addAccessories(tSOLVConfiguration& configuration, const tGUID& board, const tWString& channel,
                    const tDeviceCapabilityRecord& record, const tWString& connector,
                    std::vector<tPhysicalChannelMapping>& result, tStatus2& status)
{
    nQVSOLVCF100::tDeviceConfiguration& devices = *configuration.getDeviceConfiguration();
    // Parallel lists: connections[i] is the object that joins accessories[i] to the board.
    std::vector<tGUID> accessories, connections;
    devices.getConnectedAccessoriesForDevice(board, accessories, connections, status);
    const IholqObjectEZPtr storage = configuration.getStorage();
    const auto insert = [&](auto place, const tGUID& device, const char* expertClass) {
        tPhysicalChannelMapping& entry = *result.emplace(place);
        entry.device = device;
        entry.channelNames.push_back(channel);
        entry.expertClassName = expertClass;
    };
    // Ends the search after the pass that entered a connection, so there is at most one. The
    // sensor check of that same row still runs.
    bool hasConnection = false;
    for (std::size_t i = 0; i < accessories.size() && !hasConnection && status.code >= 0; ++i) {
        const tAccessory* const row =
            findAccessoryRow(devices.getProductNumber(accessories[i], status), &record);
        if (!row) continue;
        const IholqObjectEZPtr connection = storage.findObject(connections[i], status);
        const u32 number = connection.getU32Property(kHolqConnector, status);
        // An empty connector matches every accessory. Otherwise the names must be equal: an input
        // on "Connector 0" skips an accessory whose connection has number 1.
        if (!connector.empty() && formatWideString(u"Connector %lu", number) != connector.str()) continue;
        if (row->isConnection) {
            // Position 1 is directly behind the board's entry if result was empty on entry, and
            // ahead of sensor accessories found earlier: board, sensor becomes board, connection,
            // sensor. The device is the accessory itself, because tConnectionDeviceExpert reads
            // the product number straight from its configuration.
            insert(result.begin() + 1, accessories[i], "nQVUJX100::tConnectionDeviceExpert");
            hasConnection = true;
        }
        // Here the device is the connection object, since tCJCAccessoryDeviceExpert reads the
        // board, the accessory and the connector from it.
        if (row->hasColdJunctionSensor() && usesSensor(connection, status))
            insert(result.end(), connections[i], "nQVUJX100::tCJCAccessoryDeviceExpert");
    }
}
}

void tChildAccessoriesPhysicalChannelMapper::mapPhysicalChannel(tSOLVConfiguration& configuration,
                                                                const tPhysicalChannelMapping& channel,
                                                                std::vector<tPhysicalChannelMapping>& result,
                                                                tStatus2& status)
{
    if (status.code < 0) return;
    const auto map = [&] {
        // Comes before all checks, so each early return below still leaves the channel mapped to
        // its board. addAccessories also counts on this entry when it inserts at position 1.
        result.push_back(channel);
        if (channel.channelNames.empty()) return;
        const tWString& name = channel.channelNames.front();
        // A negative position means that the text does not occur, as in "ao0".
        if (name.find(u"ai") < 0) return;

        const u32 product = configuration.getDeviceConfiguration()->getProductNumber(channel.device, status);
        const tDeviceCapabilityRecord* const record = findCapabilityRecord(product, status.code);
        if (!record) {
            constexpr i32 kUnknownDevice = -209852;
            // This one code gets the product added to its description; other errors pass as they
            // are.
            if (status.code == kUnknownDevice)
                status.setDescription(tReport().item(kProductItem, std::u16string(u"Vexodoc")));
            return;
        }
        const tTerminalCaps& terminals = *record->terminals;
        const tAIChannelCaps* const input = terminals.findInAnyList(name.str(), status.code);
        // The name looked like an analog input, but the board has none of that name: -200170 with
        // the channel's name.
        if (!input) return reportChannel(status, 179, name);
        if (input->channelClass == kInternalChannel) return;

        tWString connector;
        // A board that lists no pins leaves connector empty, and addAccessories then does not
        // filter by connector. If pins are listed, the input's positive side must be among them.
        if (!terminals.pins.empty()) {
            const tConnectorPin* const pin = findConnectorPin(terminals.pins, input->positiveInput);
            if (!pin) return reportChannel(status, 197, name);
            connector = tWString(std::u16string(pin->connector));
        }
        addAccessories(configuration, channel.device, name, *record, connector, result, status);
    };
    allocating(status.code, map);
}
}
