// A simulated board as the framework presents it: it is in the device tree and in the configuration store,
// and its driver is loaded.
//
//     tSimulatedDevice device(kModelQ318, guid, status);
//     device.board.setInput(0, 2.5);
#pragma once

#include "platform/board/board.h"
#include "platform/holq/tHolqObject.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "platform/qvvunp/iDeviceTree.h"

class tSimulatedDevice {
public:
    tSimulatedDevice(const tModel& model, const tGUID& guid, tStatus2& status)
        : board(model, calibratedEEPROM(model)),
          guid(guid),
          node(nSimulation::addBoard({.key = kKey,
                                      .productID = model.productID,
                                      .dmaChannelCount = model.dmaChannels,
                                      .model = &board}))
    {
        addToStore();
        nQVDOSK120::tDriverBroker::loadDriver(guid, kKey,
                                              {.driver = "nQVUJR100::tDriver",
                                               .initializer = "nQVUJR100::tDriverInitializer",
                                               .finalizer = "nQVUJR100::tDriverFinalizer",
                                               .client = "nQVUJR100::tDriverClient"},
                                              status);
    }
    ~tSimulatedDevice()
    {
        dropped([&](tStatus2& scratch) { nQVDOSK120::tDriverBroker::unloadDriver(guid, scratch); });
        nSimulation::removeBoard(node);
        std::erase(nSimulation::getHolqStore()->lists[kHolqMembers], entry);
    }
    tSimulatedDevice(const tSimulatedDevice&) = delete;
    tSimulatedDevice& operator=(const tSimulatedDevice&) = delete;

    tSimulatedBoard board;

private:
    static constexpr u32 kKey = 1;

    // The driver copies the calibration of the board to where tasks look for it.
    void addToStore()
    {
        const auto calibration = std::make_shared<tHolqObject>();
        calibration->classID = {{0xD516205E, 0x38032FE4, 0xEF8B5B11, 0x965D8728}};
        calibration->objects[0xE2C00014] = std::make_shared<tHolqObject>();
        entry->guid = guid;
        entry->lists[kHolqCapabilities] = {calibration};
        nSimulation::getHolqStore()->lists[kHolqMembers].push_back(entry);
    }

    const tGUID guid;
    iDeviceNode* const node;
    const std::shared_ptr<tHolqObject> entry = std::make_shared<tHolqObject>();
};
