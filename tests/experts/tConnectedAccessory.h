// An accessory on a connector of the board, in the configuration store.
#pragma once

#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "tests/support/tDrivenBoard.h"

// Puts an accessory and its connection to the board into the simulated configuration store for as
// long as the object lives. The constructor fills both objects and appends them to the shared
// member list; the destructor takes out exactly these two, because shared pointers compare by
// address. The guids are built from product and connector, with a last number that tells the two
// objects apart.
class tConnectedAccessory {
public:
    tConnectedAccessory(u32 productID, u32 connector, bool usesSensor = true)
    {
        std::vector<std::shared_ptr<tHolqObject>>& members = nSimulation::getHolqStore()->lists[kHolqMembers];
        accessory->guid = {9, productID, connector, 1};
        accessory->numbers = {{kHolqProductID, productID}};
        connection->guid = {9, productID, connector, 2};
        connection->numbers = {{kHolqConnector, connector}};
        // Links the connection to the board, which must already be in the store: create the
        // tDrivenBoard first, or the link stays unset.
        for (const auto& member : members)
            if (member->guid == kDevice) connection->objects[kHolqConnectedBoard] = member;
        connection->objects[kHolqConnectedAccessory] = accessory;
        if (!usesSensor) { // a capability of the connection says so
            const auto sensor = std::make_shared<tHolqObject>();
            sensor->classID = {{0xF217FAF1, 0x3FD94D84, 0x0ACFE839, 0x83EEA0F3}};
            sensor->numbers = {{kHolqIsUsed, 0}};
            connection->lists[kHolqAccessoryCapabilities] = {sensor};
        }
        members.push_back(accessory);
        members.push_back(connection);
    }
    ~tConnectedAccessory()
    {
        std::erase(nSimulation::getHolqStore()->lists[kHolqMembers], accessory);
        std::erase(nSimulation::getHolqStore()->lists[kHolqMembers], connection);
    }

private:
    std::shared_ptr<tHolqObject> accessory = std::make_shared<tHolqObject>();
    std::shared_ptr<tHolqObject> connection = std::make_shared<tHolqObject>();
};
