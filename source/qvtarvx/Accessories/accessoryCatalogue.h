// Terminal blocks and connectors that can be attached to a board: where their ground terminals are, and which
// of their channels measures a cold-junction sensor.
#pragma once

#include "platform/crt/tWString.h"

#include <span>

struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
struct tAccessoryChannel {
    const char16_t* physicalChannel;
    const char* channelRanges;    // class that gives the channel its defaults
    const char16_t* sensorRanges; // the same for the sensor; empty on ordinary channels
};

struct tAccessory {
    u32 productID;
    const char16_t* name;
    u32 connectorVariant; // of the board's capability record; a model that fits several has a row for each
    bool isConnection;    // its channels are the board's, by other names
    std::span<const u8> groundTerminals;         // by number of the analog input
    u32 channelOffset;                           // of the input that measures the sensor
    std::span<const tAccessoryChannel> channels; // empty: no cold-junction sensor

    bool hasColdJunctionSensor() const { return !channels.empty(); }
};

// The first row that fits the board's connectors; any row of the product without a board. Null: none.
const tAccessory* findAccessoryRow(u32 productID, const tDeviceCapabilityRecord* board);
const tAccessoryChannel* findAccessoryChannelEntry(u32 productID, const tWString& physicalChannel,
                                                   const tDeviceCapabilityRecord* board);
}
