// An accessory on a connector of the board, in the configuration store.
#pragma once

#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "tests/support/tDrivenBoard.h"

class tConnectedAccessory {
public:
    tConnectedAccessory(u32 productID, u32 connector, bool usesSensor = true)
    {
        std::vector<std::shared_ptr<tHolqObject>>& members = nSimulation::getHolqStore()->lists[kHolqMembers];
        accessory->guid = {9, productID, connector, 1};
        accessory->numbers = {{0x58C00010, productID}};
        connection->guid = {9, productID, connector, 2};
        connection->numbers = {{0x58C00021, connector}};
        for (const auto& member : members)
            if (member->guid == kDevice) connection->objects[0x20C0001E] = member;
        connection->objects[0x20C0001F] = accessory;
        if (!usesSensor) { // a capability of the connection says so
            const auto sensor = std::make_shared<tHolqObject>();
            sensor->classID = {{0xF217FAF1, 0x3FD94D84, 0x0ACFE839, 0x83EEA0F3}};
            sensor->numbers = {{0x58C00015, 0}};
            connection->lists[0xEEC00020] = {sensor};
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
