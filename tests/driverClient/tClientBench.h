// A board that the framework knows, from the device tree to the configuration store.
#pragma once

#include "host/tStoredDevice.h"
#include "platform/board/board.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <gtest/gtest.h>

using namespace nQVUJR100;
using nQVDOSK120::tDriverBroker;

// A simulated board stands in the device tree, its configuration is stored under this GUID, and
// load() and unload() bring its driver up and down. Bench and board share the EEPROM bytes, so
// getWord() shows the chip's present content. The destructor unloads the driver before it removes
// the node.
inline constexpr tGUID kBoard{{1, 2, 3, 4}};

struct tClientBench {
    explicit tClientBench(std::shared_ptr<tEEPROMBytes> content = calibratedEEPROM(kModelQ318))
        : bytes(std::move(content))
    {
        board.logsWrites = false;
    }
    ~tClientBench()
    {
        unload();
        nSimulation::removeBoard(node);
    }

    i32 load()
    {
        tStatus2 status;
        tDriverBroker::loadDriver(kBoard, 1,
                                  {"nQVUJR100::tDriver", "nQVUJR100::tDriverInitializer",
                                   "nQVUJR100::tDriverFinalizer", "nQVUJR100::tDriverClient"},
                                  status);
        // Set even if loading failed, so that unload() follows every attempt.
        isLoaded = true;
        return status.code;
    }
    void unload()
    {
        tStatus2 status;
        // A second call does nothing, so a test may unload before the destructor does.
        if (std::exchange(isLoaded, false)) tDriverBroker::unloadDriver(kBoard, status);
        EXPECT_EQ(status.code, 0);
    }
    // High byte first: 0x12, 0x34 gives 0x1234.
    u32 getWord(u32 address) const { return (*bytes)[address] << 8 | (*bytes)[address + 1]; }

    std::shared_ptr<tEEPROMBytes> bytes;
    const tStoredDevice stored{kBoard};
    tHolqObject* const calibration = stored.calibration.get(); // what the store has of it
    // Declared after bytes and before node, which need it in that order.
    tSimulatedBoard board{kModelQ318, bytes};
    iDeviceNode* node = nSimulation::addBoard({.key = 1, .productID = kModelQ318.productID, .model = &board});
    bool isLoaded = false;
};
