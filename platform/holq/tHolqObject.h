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
inline constexpr u32 kHolqMembers = 1;      // list of the store: all devices, accessories, connections
inline constexpr u32 kHolqCapabilities = 2; // list of a device: its capabilities

namespace nSimulation {
std::shared_ptr<tHolqObject> getHolqStore(); // the local machine's store; empty at start
}
