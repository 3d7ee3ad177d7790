// A board that the framework knows, from the device tree to the configuration store.
#pragma once

#include "platform/board/board.h"
#include "platform/holq/tHolqObject.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <gtest/gtest.h>

using namespace nQVUJR100;
using nQVDOSK120::tDriverBroker;

inline constexpr tGUID kBoard{{1, 2, 3, 4}};

struct tClientBench {
    explicit tClientBench(std::shared_ptr<tEEPROMBytes> content = calibratedEEPROM(kModelQ318))
        : bytes(std::move(content))
    {
        const auto capability = std::make_shared<tHolqObject>();
        capability->classID = {{0xD516205E, 0x38032FE4, 0xEF8B5B11, 0x965D8728}};
        capability->objects[0xE2C00014] = calibration;
        const auto device = std::make_shared<tHolqObject>();
        device->guid = kBoard;
        device->lists[kHolqCapabilities] = {capability};
        nSimulation::getHolqStore()->lists[kHolqMembers] = {device};
        board.logsWrites = false;
    }
    ~tClientBench()
    {
        unload();
        nSimulation::removeBoard(node);
        nSimulation::getHolqStore()->lists.clear();
    }

    i32 load()
    {
        tStatus2 status;
        tDriverBroker::loadDriver(kBoard, 1,
                                  {"nQVUJR100::tDriver", "nQVUJR100::tDriverInitializer",
                                   "nQVUJR100::tDriverFinalizer", "nQVUJR100::tDriverClient"},
                                  status);
        isLoaded = true;
        return status.code;
    }
    void unload()
    {
        tStatus2 status;
        if (std::exchange(isLoaded, false)) tDriverBroker::unloadDriver(kBoard, status);
        EXPECT_EQ(status.code, 0);
    }
    u32 getWord(u32 address) const { return (*bytes)[address] << 8 | (*bytes)[address + 1]; }

    std::shared_ptr<tEEPROMBytes> bytes;
    std::shared_ptr<tHolqObject> calibration = std::make_shared<tHolqObject>(); // what the store has of it
    tSimulatedBoard board{kModelQ318, bytes};
    iDeviceNode* node = nSimulation::addBoard({.key = 1, .productID = kModelQ318.productID, .model = &board});
    bool isLoaded = false;
};
