// Objects of the configuration store.
#pragma once

#include "platform/qvbrqp/tGUID.h"

#include <map>
#include <memory>
#include <vector>

struct tHolqObject {
    tGUID guid;    // of the device, accessory or connection
    tGUID classID; // of a capability or child: its CLSID
    std::map<u32, u32> numbers;
    std::map<u32, std::shared_ptr<tHolqObject>> objects;
    std::map<u32, std::vector<std::shared_ptr<tHolqObject>>> lists;
    std::vector<u8> value; // of a property object: its bytes
    i32 failure = 0;       // when negative, every operation on the object answers it
};

enum tHolqKey : u32 {
    kHolqMembers = 1, // list of the store: all devices, accessories, connections

    // Of a device
    kHolqCapabilities = 2, // list
    kHolqProductID = 0x58C00010,
    kHolqIsAvailable = 0x58C00023,
    kHolqIsAlternateDevice = 0x58C00025, // without calibration data
    kHolqDeviceStatus = 0x5AC00024,      // a status code for who uses it

    // Of the connection between a board and an accessory
    kHolqConnectedBoard = 0x20C0001E,
    kHolqConnectedAccessory = 0x20C0001F,
    kHolqConnector = 0x58C00021,             // the board's, by number
    kHolqAccessoryCapabilities = 0xEEC00020, // list

    // Of a capability
    kHolqIsUsed = 0x58C00015,
    kHolqCalibrationData = 0xE2C00014,
};

// The capability that has a board's calibration data.
inline constexpr tGUID kHolqCalibrationClass{{0xD516205E, 0x38032FE4, 0xEF8B5B11, 0x965D8728}};

namespace nSimulation {
std::shared_ptr<tHolqObject> getHolqStore(); // the local machine's store; empty at start
}
